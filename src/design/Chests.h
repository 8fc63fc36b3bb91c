// Chests: their contents, their names, and which one a victory brings.
//
// A chest has two numbers. Its id decides what it holds: "treasure_4" is 3. Its type is its look and name: a row of
// chest_list.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Random.h"
#include "save/userdata.pb.h"

using RewardItems = std::vector<userdata::RewardItem>;

// One chest, rolled: it says how many pieces of which rarity it gives, never of which card (see RewardCards.h).
// What was asked for and does not exist is the empty chest: these values.
struct ChestDesignInfo {
    int _id = -1;
    int _land_id = -1;
    int _chest_type_id = -1;
    float _unlock_hours = -1;
    RewardItems _reward_item_list;

    int Coins() const;
};

namespace DesignHelper {

constexpr int CHEST_COUNT = 14;
constexpr int HIGHEST_CHEST_LAND = 3;  // later lands have its chests

userdata::RewardItem NewReward(int rewardId, int value);  // with the empty card

// What is added to a chest ("treasure_2") where it has any of that kind. The remote settings answer.
struct ChestBonus {
    int coins = 0, common = 0, rare = 0;
};
inline ChestBonus (*GetChestBonus)(std::string_view chestName) = [](std::string_view) { return ChestBonus{}; };

ChestDesignInfo GetDesignChestInfo(int id, int land_id, Random& chance);
// Cuts pieces into at most numItem parts of different sizes, which add up: each will go to a card of its own.
void SplitCard(int numCard, int numItem, int itemId, ChestDesignInfo& chestInfo, Random& chance);
int ConvertChestNameToId(std::string_view chestName);  // -1: no number in it
std::string ConvertChestIdToChestName(int id);
int GetDesignGetChestFastOpenPriceRatio();  // minutes of waiting that a gem buys

// By type; empty when there is no such type.
std::string GetRewardChestNameFromID(int id);  // in the player's language
std::string_view GetRewardUnlocalizeChestNameFromID(int id);
std::string_view GetRewardChestSubNameFromID(int id);

// Victories bring the chests of a cycle one after another.
int ConvertWinningCycleNameToId(std::string_view chestName);  // of a cycle, or of a chest in one
std::string ConvertWinningCycleIdToChestName(int id);
int GetDesignWinningCycleId(int trophyExp);  // -1: none
int GetDesignMaxWinningChestInCycle(int cycleId);
int GetDesignWinningChestId(int currentCycleId, int currentCount);  // -1: none
std::string_view GetDesignWinningChestCycle1NameIdAtColumn(int row, int column);
std::string_view GetDesignWinningChestCycle2NameIdAtColumn(int row, int column);

// The chest for stars.
ChestDesignInfo GetDesignBreakWallChestRewardChestID(int land_id, Random& chance);
int GetDesignBreakWallMaxStep();

int GetDesignLevelUpChestID(int levelUpRewardId);  // a type
RewardItems GetDesignLevelUpChestRewardItems(int levelUpRewardId);

// Chances in percent: of each level of a tome book, and of what an achievement's treasure holds.
using TomeChances = std::array<int, 5>;
TomeChances GetDesignShopXpTreasureBookItems();
TomeChances GetDesignShopTrophyTreasureBookItems();
float GetDesignAchievementTreasureTomeBundlePercent();
float GetDesignAchievementTreasureAvatarBundlePercent();
float GetDesignAchievementTreasureTomeOfXpPercent();
float GetDesignAchievementTreasureTomeOfTrophyPercent();

}  // namespace DesignHelper
