/*
 * Fetches a card's design record and turns its fields into the numbers and words that the player
 * reads. RecordOf comes first, since the other functions take its result and expect the upgrades
 * inside it. Numbers and texts have separate functions, so a caller can add an upgrade to a number
 * before it is formatted. Nothing is kept between calls.
 */
#include "cards/rules/StatTexts.h"

#include <cmath>

#include "battle/units/Spearman.h"
#include "cards/rules/TalentChoice.h"
#include "design/SoldierData.h"
#include "design/Structures.h"
#include "design/UnitNames.h"
#include "engine/core/Text.h"
#include "foundation/LocalizeService.h"
#include "foundation/TextOf.h"
#include "foundation/VellUtil.h"

namespace StatTexts {
namespace {

constexpr float SHOWN_PER_WORLD_UNIT = 10;

// Puts the text in place of the "#t" in a colour template.
std::string Painted(std::string_view colorString, std::string_view text) {
    return VellUtil::Replace(std::string(colorString), "#t", text);
}

// Each limit belongs to the slower word, and the first that fits wins, so the limits have to rise
// from one line to the next.
std::string_view SpeedWord(float speed) {
    if (speed <= DesignHelper::GetDesignSpeedVerySlowData()) return "Veryslow";
    if (speed <= DesignHelper::GetDesignSpeedSlowData()) return "Slow";
    if (speed <= DesignHelper::GetDesignSpeedNormalData()) return "Normal";
    if (speed <= DesignHelper::GetDesignSpeedFastData()) return "Fast";
    return "Veryfast";
}

// Units that summon nothing give no record, which the callers turn into 0 or an empty text.
std::optional<Ser_Soldier> MinionOf(const Ser_Soldier& unit) {
    switch (unit.JobClass) {
        case SOLDIER_CLASS::Treant: return DesignHelper::GetDesignSoldierClassTreantMinion(1, unit);
        case SOLDIER_CLASS::Necromancer: return DesignHelper::GetDesignSoldierClassNecromancerMinion(1, unit);
        case SOLDIER_CLASS::BombShip: return DesignHelper::GetDesignSoldierClassBombShipMinion(1);
        default: return std::nullopt;
    }
}

}  // namespace

Ser_Soldier RecordOf(const CharacterSoldierKind& card, int kingdomLevel) {
    // An entry that was reset must not reach the design tables as if it were a talent, and a
    // negative card level is raised to 0.
    const TalentBranchIndices tree = TalentChoice::WithoutResets(card.TalentBranchSelectedIndices);
    Ser_Soldier unit =
        DesignHelper::GetDesignSoldierData(card.SoldierRace, card.SoldierClass, kingdomLevel,
                                           std::max(0, card.CardUpgradeLevel), tree[0], tree[1], tree[2], true, -1);
    // These two strike an area with their plain damage: what the tables add to area damage never reaches a battle.
    if (unit.JobClass == SOLDIER_CLASS::Axe || unit.JobClass == SOLDIER_CLASS::Bazooka)
        unit.CardUpgradeData.AddAreaDamage = unit.CardUpgradeData.AddDamage;
    return unit;
}

std::string White(std::string_view text) {
    return VellUtil::CreateRichTextColorString(text, Color{1, 1, 1});
}

std::string Green(std::string_view text) {
    return VellUtil::CreateRichTextColorString(text, Color{0, 1, 0});
}

std::string Money(int value) {
    return VellUtil::ConvertMoney(value, ',', true);
}

// "10", "12", "15" and a bonus of "3" read as 10/12/15/3. The bonus is compared as text: only "0"
// leaves it out, while an empty one would still add its separator.
std::string GetRichTextFormatStates(std::string_view stateLevel1, std::string_view stateLevel2,
                                    std::string_view stateLevel3, std::string_view stateBonus,
                                    std::string_view beforeBonus) {
    std::string text = Painted(VellUtil::WhiteColorString, stateLevel1);
    if (!stateLevel2.empty()) text += '/';
    text += Painted(VellUtil::GreenColorString, stateLevel2);
    if (!stateLevel3.empty()) text += '/' + Painted(VellUtil::YellowColorString, stateLevel3);
    if (stateBonus != "0") text.append(beforeBonus) += Painted(VellUtil::GreenColorString, stateBonus);
    return text;
}

std::string GetRichTextFormatStatesGreen(std::string_view stateLevel1, std::string_view stateLevel2,
                                         std::string_view stateLevel3, std::string_view stateBonus) {
    // A bonus needs its own colours, so the work goes to the function above. Without one, "5", "7"
    // and "9" become a single green "+5/7/9".
    if (stateBonus != "0") return GetRichTextFormatStates(stateLevel1, stateLevel2, stateLevel3, stateBonus, " ");
    if (stateLevel1.empty() && stateLevel2.empty() && stateLevel3.empty()) return "";
    std::string text = "+" + std::string(stateLevel1);
    for (const std::string_view state : {stateLevel2, stateLevel3})
        if (!state.empty()) text.append("/").append(state);
    return Green(text);
}

// The class checks come before the radius, as they hold whatever the area fields say. With a
// radius, 40 damage and no area damage of its own the unit gives 0 and 40; with an area damage of
// 15 it gives 40 and 15.
DamageSplit CheckRangeOrSingleDam(const Ser_Soldier& designData) {
    const int damage = designData.MaxDamage;
    if (designData.JobClass == SOLDIER_CLASS::Balloon) return {damage, damage};
    // Whoever stands beside their target gets less, and not more with the card's level.
    if (designData.JobClass == SOLDIER_CLASS::BombShip || designData.JobClass == SOLDIER_CLASS::Dragon)
        return {damage, 0};
    if (designData.Area_Attack_Radius <= 0) return {damage, 0};
    return designData.Area_Damage < 1 ? DamageSplit{0, damage} : DamageSplit{damage, designData.Area_Damage};
}

bool IsBomber(SOLDIER_CLASS soldierClass) {
    using enum SOLDIER_CLASS;
    return soldierClass == Balloon;
}

// A range of 3.5 in the world is told as 35.
float GetRangeinfoNumber(const Ser_Soldier& designData) {
    if (!ServerSoldier::IsRangerType(designData.Race, designData.JobClass)) return 0;
    return designData.Range * SHOWN_PER_WORLD_UNIT;
}

std::string GetRangeinfo(const Ser_Soldier& designData) {
    if (!ServerSoldier::IsRangerType(designData.Race, designData.JobClass)) return TextOf("info_text_melee");
    return Text::Of(GetRangeinfoNumber(designData));
}

std::string getRangeBack(float value) {
    return Text::Of(value * SHOWN_PER_WORLD_UNIT);
}

bool PushesBack(const Ser_Soldier& designData) {
    return designData.JobClass == SOLDIER_CLASS::DefendingWave;
}

// The reduction shortens the pause and not the animation. A pause of 1.0 less 0.2, with 0.4 for
// the animation and 0.6 until the hit, makes 1.4 seconds.
float SecondsPerAttack(const Ser_Soldier& designData) {
    if (designData.JobClass == SOLDIER_CLASS::Spearman) return Spearman::SecondsPerThrow(designData);
    return designData.Attack_Speed - designData.CardUpgradeData.ReduceAtkSpeed +
           std::max(designData.AttackFrames, designData.AttackDealDamageFrameIndex);
}

// Without the small addition 1.0499999 would be cut to 1.04.
float ShownSeconds(float seconds) {
    constexpr float NOISE = 0.0001f;  // 0.05 + 1 is a little less than 1.05
    return VellUtil::RoundFloatTo2Digit(seconds + NOISE);
}

std::string InSeconds(float seconds) {
    return Text::Fill(TextOf("time_seconds"), {Text::Of(seconds)});
}

// The speed is raised before its word is chosen, so a bonus shows only if it crosses a limit. The
// word in lower case completes the text's key, as in "info_text_veryslow".
std::string GetSpeedInfoCustomAdd(const Ser_Soldier& designData, float addSpeed) {
    return TextOf("info_text_" + Text::Lower(GetSpeedInfo(designData, addSpeed)));
}

std::string GetSpeedInfo(const Ser_Soldier& designData) {
    return GetSpeedInfoCustomAdd(designData, 0);
}

std::string GetSpeedInfo(const Ser_Soldier& designData, float addSpeed) {
    return std::string(SpeedWord(designData.Speed + addSpeed));
}

// A BombShip names its number in its own record, so it is answered before the minion is looked up;
// the others take the size of the minion's record.
int GetSummmonNumberInt(const Ser_Soldier& designData) {
    if (designData.JobClass == SOLDIER_CLASS::BombShip) return designData.SubSize;
    const std::optional<Ser_Soldier> minion = MinionOf(designData);
    return minion ? minion->Size : 0;
}

std::string GetSummmonNumber(const Ser_Soldier& designData) {
    return std::to_string(GetSummmonNumberInt(designData));
}

std::string GetSummmonNameTxt(const Ser_Soldier& designData) {
    const std::optional<Ser_Soldier> minion = MinionOf(designData);
    return minion ? TextOf("unit_text_" + std::string(minion->SoldierNameTxtID)) : "";
}

// The text grows from the left, one word at a time, with a slash before each word but the first.
// No target types give an empty text.
std::string GetTargetTypeInfo(const Ser_Soldier& designData) {
    std::string text;
    for (const std::string_view word : DesignHelper::GetSoldierStringFromType(designData.Target_Types))
        text = text.empty() ? TextOf(word) : LocalizeService::Instance->Join({text, "/", TextOf(word)});
    return text;
}

// Both the percentage and the damage take in their upgrades before the share is worked out.
int GetBuildingDamage(const Ser_Soldier& designData) {
    const CharacterCardUpgradeData& up = designData.CardUpgradeData;
    return GetBuildingDamage(designData.SpecialDamge + up.AddSpecialDamge, designData.MinDamage + up.AddDamage);
}

// Dividing as float keeps a percentage below 100 from becoming 0. The result is cut, not rounded:
// 35 percent of 90 is 31.5 and gives 31.
int GetBuildingDamage(int percent, int damage) {
    return int(float(percent) / 100 * float(damage));
}

bool shouldShowBuildingDamage(const CharacterSoldierKind& card) {
    return card.SoldierRace == SOLDIER_RACE::Spell && !shouldShowInstantKill(card);
}

bool shouldShowInstantKill(const CharacterSoldierKind& card) {
    return card.SoldierClass == SOLDIER_CLASS::TheDeath;
}

}  // namespace StatTexts
