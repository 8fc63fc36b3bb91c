// A unit's numbers as the player reads them. What the stat table, its bonus column and the upgrade's reveal share.
#pragma once

#include <array>
#include <string>

#include "design/Ser_Soldier.h"
#include "foundation/CharacterSoldierKind.h"
#include "foundation/NamedEnum.h"

NAMED_ENUM(Stat, HitPoints = 0, SingleDamage = 1, AreaDamage = 2, Range = 3, AtkSpeed = 4, SummonNumber = 5,
           DeployTime = 6, Count = 7, MoveSpeed = 8, BuildingDamage = 9, InstantKill = 10, Rangback = 11, Target = 12);

struct StatRow {
    bool isShown = false;
    std::string value;
    bool isBonusShown = false;
    std::string bonus = {};

    void ShowBonus(std::string text) {
        isBonusShown = true;
        bonus = std::move(text);
    }
};

// All that a table of stats says, in rich text.
struct StatSheet {
    std::array<StatRow, EnumNames<Stat>::All().size()> rows;
    std::string minionName;

    StatRow& operator[](Stat stat) { return rows[size_t(stat)]; }
    const StatRow& operator[](Stat stat) const { return rows[size_t(stat)]; }
};

namespace StatTexts {

// The unit of a card at a level of the kingdom, with its talents; one that was reset counts as none.
Ser_Soldier RecordOf(const CharacterSoldierKind& card, int kingdomLevel = 1);

std::string White(std::string_view text);
std::string Green(std::string_view text);
std::string Money(int value);  // shortened from ten thousand on

// The values at the kingdom's three levels in white, green and yellow; then a bonus, unless it is "0".
std::string GetRichTextFormatStates(std::string_view stateLevel1, std::string_view stateLevel2 = "",
                                    std::string_view stateLevel3 = "", std::string_view stateBonus = "0",
                                    std::string_view beforeBonus = "/");
// What is added at each level, all in green; with a bonus the same as above, and a blank before it.
std::string GetRichTextFormatStatesGreen(std::string_view stateLevel1, std::string_view stateLevel2 = "",
                                         std::string_view stateLevel3 = "", std::string_view stateBonus = "0");

struct DamageSplit {
    int single = 0, area = 0;
};
DamageSplit CheckRangeOrSingleDam(const Ser_Soldier& designData);
bool IsBomber(SOLDIER_CLASS soldierClass);  // its own damage is told as area damage

float GetRangeinfoNumber(const Ser_Soldier& designData);  // 0 for melee
std::string GetRangeinfo(const Ser_Soldier& designData);
std::string getRangeBack(float value);
bool PushesBack(const Ser_Soldier& designData);

// Seconds from one hit to the next, with what the card's upgrades take off. Some hit later than their animation ends.
float SecondsPerAttack(const Ser_Soldier& designData);
float ShownSeconds(float seconds);     // two digits, the rest is cut off
std::string InSeconds(float seconds);  // "1.05s"

std::string GetSpeedInfoCustomAdd(const Ser_Soldier& designData, float addSpeed);
std::string GetSpeedInfo(const Ser_Soldier& designData);
std::string GetSpeedInfo(const Ser_Soldier& designData, float addSpeed);  // the English word: "Veryslow"

int GetSummmonNumberInt(const Ser_Soldier& designData);
std::string GetSummmonNumber(const Ser_Soldier& designData);
std::string GetSummmonNameTxt(const Ser_Soldier& designData);
std::string GetTargetTypeInfo(const Ser_Soldier& designData);
int GetBuildingDamage(const Ser_Soldier& designData);  // of a spell: a share of its plain damage, as the battle has it
int GetBuildingDamage(int percent, int damage);

bool shouldShowBuildingDamage(const CharacterSoldierKind& card);
bool shouldShowInstantKill(const CharacterSoldierKind& card);

}  // namespace StatTexts
