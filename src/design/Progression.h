// What the player's level, trophies and land are worth.
#pragma once

#include "foundation/Enums.h"
#include "save/userdata.pb.h"

// What a battle in a land brings. The first of each pair counts for the side that had fewer trophies.
struct BattleRewardDesignData {
    int LevelWinningCoin_1 = 5, LevelLosingCoin_1 = 0, LevelWinningCoin_2 = 5, LevelLosingCoin_2 = 0;
    int LevelWinningTrophy_1 = 25, LevelLosingTrophy_1 = 20, LevelWinningTrophy_2 = 25, LevelLosingTrophy_2 = 20;
};

namespace DesignHelper {

BattleRewardDesignData GetDesignBattleRewardData(int currentLandId);

// The numbers that the profile keeps of its level and rank.
userdata::Ser_PlayerDesignData GetDesignPlayerData(int level, int rankId);

int GetDesignMapIdFromName(std::string_view mapName);  // -1: unknown
MINI_MAP GetCurrentMapBaseOnTrophyExp(int trophyExp);

// Stamina for entering battles.
int GetDesignMaxStaminaAtLevel(int level);
int GetDesignStaminaRefillMinutes();

}  // namespace DesignHelper
