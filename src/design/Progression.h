// What the player's level, trophies and land are worth.
#pragma once

#include <optional>
#include <string_view>

#include "foundation/Enums.h"
#include "save/userdata.pb.h"

// What a battle in a land brings. The first of each pair counts for the side that had fewer trophies.
struct BattleRewardDesignData {
    int LevelWinningCoin_1 = 5, LevelLosingCoin_1 = 0, LevelWinningCoin_2 = 5, LevelLosingCoin_2 = 0;
    int LevelWinningTrophy_1 = 25, LevelLosingTrophy_1 = 20, LevelWinningTrophy_2 = 25, LevelLosingTrophy_2 = 20;
};

namespace DesignHelper {

BattleRewardDesignData GetDesignBattleRewardData(int currentLandId);
int GetDesignTrainningBattleRewardCoin(bool isWin);

// The numbers that the profile keeps of its level and rank.
userdata::Ser_PlayerDesignData GetDesignPlayerData(int level, int rankId);

// What reaching this level adds. Nothing for a level that no player has.
struct LevelBonus {
    int hpBonus = 0, damageBonus = 0;
};
std::optional<LevelBonus> GetDesignCastleBonusAtLevel(int level);
std::optional<LevelBonus> GetDesignWallBonusAtLevel(int level);
constexpr int GetDesignBonusMoneyLevelUp(int level) {
    return 0;
}
constexpr int GetDesignBonusXPLevelUp(int level) {
    return 0;
}

// Lands.
int GetDesignMapOrderID(MINI_MAP mapID);            // -1: no land
std::string_view GetDesignMapName(MINI_MAP mapID);  // English
int GetDesignMapMoney(MINI_MAP mapID);              // gems
int GetDesignTotalMiniMap();
int GetTroyphyExpUnlockToMap(int mapId);               // -1: no score reaches it
int GetDesignMapIdFromName(std::string_view mapName);  // -1: unknown
MINI_MAP GetCurrentMapBaseOnTrophyExp(int trophyExp);

// Stamina for entering battles.
int GetDesignMaxStaminaAtLevel(int level);
int GetDesignStaminaRefillMinutes();
int GetDesignStaminaRefillPrice();
int GetDesignStaminaCostPerBattle();

// Tome books, by their level from 0.
int GetTrophyTomeBookBonus(int level);  // trophies
float GetXpTomeBookBonus(int level);    // a factor

}  // namespace DesignHelper
