// Chests: their contents, and which one a victory brings.
#pragma once

#include <optional>
#include <string_view>
#include <vector>

#include "save/userdata.pb.h"

// One chest, rolled: it says how many pieces of which rarity it gives, never of which card.
struct ChestDesignInfo {
    int _id = -1;  // "treasure_4" is 3
    int _land_id = -1;
    int _chest_type_id = -1;  // its look: a row of chest_list
    float _unlock_hours = -1;
    std::vector<userdata::RewardItem> _reward_item_list;

    int Coins() const;
};

namespace DesignHelper {

// Empty when there is no such chest.
ChestDesignInfo GetDesignChestInfo(int id, int land_id);
int ConvertChestNameToId(std::string_view chestName);  // -1: no such name
int GetDesignGetChestFastOpenPriceRatio();             // minutes of waiting that a gem buys

// Victories bring the chests of a cycle one after another.
int GetDesignWinningCycleId(int trophyExp);  // -1: none
int GetDesignMaxWinningChestInCycle(int cycleId);
int GetDesignWinningChestId(int currentCycleId, int currentCount);

// Which chest the tutorial has in store at this step: 0 to 4. Nothing once it is over.
std::optional<int> GetDesignTutorialChestIndex(int tutorialStep);
ChestDesignInfo GetDesignTutorialChest(int index, int land_id);

// The chest for stars.
ChestDesignInfo GetDesignBreakWallChestRewardChestID(int land_id);
int GetDesignBreakWallMaxStep();

}  // namespace DesignHelper
