// One card of a player, as the game handles it. Its stored form is userdata::CharacterSoldierKind.
#pragma once

#include <array>

#include "foundation/Enums.h"
#include "foundation/GameSetting.h"

// The branch chosen at each talent level: 0 none, 1 left, 2 right. Talent level 1 has no branches.
using TalentBranchIndices = std::array<int, GAME_SETTING::MAX_LEVEL>;

struct CharacterSoldierKind {
    SOLDIER_RACE SoldierRace{};
    SOLDIER_CLASS SoldierClass{};
    SOLDIER_SKIN_TYPE SoldierSkinType{};
    TalentBranchIndices TalentBranchSelectedIndices{};
    int CurrentOwnedCardPieces = 0;
    int CardUpgradeLevel = 1;

    bool IsSameCard(const CharacterSoldierKind& other) const {
        return SoldierRace == other.SoldierRace && SoldierClass == other.SoldierClass;
    }
    bool operator==(const CharacterSoldierKind&) const = default;
};
