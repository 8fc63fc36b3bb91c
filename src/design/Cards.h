// A card's place in the economy: its rarity, the land and the player level that bring it, and what its upgrades cost.
#pragma once

#include <vector>

#include "foundation/CharacterSoldierKind.h"

struct DesignSoldierCardUpgradeInfo {
    int _max_level = 0;  // of the card's rarity
    // The next upgrade. All zero at the highest level.
    int _piece_require_next_level = 0;
    int _unlock_price = 0;
    int _unlock_bonus_xp = 0;

    bool operator==(const DesignSoldierCardUpgradeInfo&) const = default;
};

using Cards = std::vector<CharacterSoldierKind>;

constexpr int SOLDIER_ENERGY_HIGH = 5;  // a dear card costs more

namespace DesignHelper {

int GetDesignSoldierRarityType(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass);  // -1: the race has no such card
int GetDesignSoldierLandId(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass);      // 0 for unknown cards
int GetSoldierLandIdFromName(std::string_view landName);
std::string_view GetSoldierLandNameFromId(int id);

DesignSoldierCardUpgradeInfo GetDesignSoldierUpgradeInfo(const CharacterSoldierKind& kind);
int GetDesignSoldierMaxLevelCardUpgrade(const CharacterSoldierKind& kind);
int GetDesignSoldierMaxCardPieces(const CharacterSoldierKind& kind);  // that the next upgrade takes

// The cards of the unlock pools. Each pool is followed by three empty cards: a deck is filled from its front.
Cards GetDesignAllUnlockCharacterByLevel(int characterLevel);
Cards GetDesignUnlockNewCharacterByLevel(int characterLevel);
int GetDesignRequireLevelOfCharacter(SOLDIER_RACE race, SOLDIER_CLASS sClass);

// What a level-up may give: every card of the pools up to the level, how many of them, and the level's own card.
Cards GetDesignBonusCharacterByLevel(int level);
int GetDesignNumberBonusCharacterToReward();
CharacterSoldierKind GetDesignConstBonusCharacterByLevel(int level);

Cards GetDesignOriginalTeam();  // a new player's deck

}  // namespace DesignHelper

struct ALL_AVAILABLE_CHARACTER_CARDS {
    static const Cards CHARACTERS;                        // those that can be collected
    static const Cards DEFAULT_UNLOCK_GOLDEN_CHARACTERS;  // whose golden skin everybody owns

    static Cards GetAllCommonCharacter();
    static Cards GetAllRareCharacter();
    static Cards GetAllEpicCharacter();
    static Cards GetAllImmotalCharacter();
    static Cards GetAllCharacterAtLand(int landId);
    static Cards GetAllCharacterAtLandNotInArray(const Cards& checkList, int landId, bool includeHighEnergyCard);
};
