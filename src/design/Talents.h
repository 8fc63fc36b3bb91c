// A card's talents: at each of the talent levels 2 and 3 the player chooses one of two branches, which changes the
// unit.
#pragma once

#include <array>
#include <optional>
#include <span>

#include "design/Ser_Soldier.h"
#include "foundation/CharacterSoldierKind.h"

// What a talent changes. The number is also the row of its texts.
NAMED_ENUM(SIMPLE_TALENT_ID, REDUCE_ATK_SPEED = 0, ADD_MOVE_SPEED = 1, ADD_RANGE = 2, REDUCE_DEPLOY = 3,
           REDUCE_STAMINA = 4, ADD_COUNT = 5, ADD_SUMMON = 6, ADD_AREA_DAMAGE = 7, HEALTH = 8, DAMAGE = 9);

struct SimpleTalentDesign {
    SIMPLE_TALENT_ID TalentKind{};
    float Value = 0;  // distances and speeds in design pixels
};

struct SimpleSoldierTalentBranchDesign {
    std::span<const SimpleTalentDesign> Talents;
};

struct SimpleSoldierTalentDesign {
    CharacterSoldierKind SoldierKind;  // the card, with the branches that are chosen
    std::array<SimpleSoldierTalentBranchDesign, 2> TalentBranchesAtLevel_2;  // left, right
    std::array<SimpleSoldierTalentBranchDesign, 2> TalentBranchesAtLevel_3;
};

struct TalentPrices {
    int unlockLevel2 = 0, unlockLevel3 = 0, reset = 0;
};

namespace DesignHelper {

// None for spells, titans and summoned units.
std::optional<SimpleSoldierTalentDesign> GetDesignSoldierTalent(const CharacterSoldierKind& kind);

// Changes the record by the branches that its TalentDesign says are chosen.
void ApplyAllTalent(Ser_Soldier& soldierData);
void ApplyTalent(Ser_Soldier& soldierData, const SimpleTalentDesign& talentDesign);

std::optional<TalentPrices> GetDesignSoldierTalentUnlockPrice(const CharacterSoldierKind& kind);

// What the player of this machine has chosen for a card. The profile answers; without one nothing is chosen.
inline TalentBranchIndices (*GetTalentSelectedBranchIndices)(SOLDIER_RACE, SOLDIER_CLASS) =
    [](SOLDIER_RACE, SOLDIER_CLASS) { return TalentBranchIndices{}; };

}  // namespace DesignHelper
