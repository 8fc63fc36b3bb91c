#include "design/Chests.h"

#include <map>

#include <gtest/gtest.h>

using userdata::RewardItem;

TEST(Chests, PartsAddUpToWhatTheTableGives) {
    struct Case {
        const char* chest;
        int land;
        std::map<int, int> pieces;
        size_t mostRewards;
    };
    const Case cases[] = {
        {"treasure_1", 0, {{RewardItem::CHARACTER_PIECE_COMMON, 4}}, 2},
        {"treasure_2", 2, {{RewardItem::CHARACTER_PIECE_COMMON, 9}, {RewardItem::CHARACTER_PIECE_RARE, 1}}, 5},
        {"treasure_8",
         4,
         {{RewardItem::CHARACTER_PIECE_COMMON, 394},
          {RewardItem::CHARACTER_PIECE_RARE, 65},
          {RewardItem::CHARACTER_PIECE_EPIC, 11}},
         9},
        {"treasure_10", 1, {{RewardItem::CHARACTER_PIECE_IMMOTAL, 1}}, 1},
    };
    for (const Case& c : cases)
        for (int roll = 0; roll < 200; ++roll) {
            const ChestDesignInfo chest =
                DesignHelper::GetDesignChestInfo(DesignHelper::ConvertChestNameToId(c.chest), c.land);
            std::map<int, int> pieces;
            for (const RewardItem& reward : chest._reward_item_list) {
                EXPECT_GT(reward.value(), 0) << c.chest;
                if (reward.id() != RewardItem::COIN) pieces[reward.id()] += reward.value();
            }
            ASSERT_EQ(pieces, c.pieces) << c.chest;
            ASSERT_LE(chest._reward_item_list.size(), c.mostRewards) << c.chest;
        }
    EXPECT_TRUE(DesignHelper::GetDesignChestInfo(14, 0)._reward_item_list.empty());
}

TEST(Chests, VictoriesFollowTheCycleOfTheScore) {
    EXPECT_EQ(DesignHelper::GetDesignWinningCycleId(399), 0);
    EXPECT_EQ(DesignHelper::GetDesignWinningCycleId(400), 1);
    EXPECT_EQ(DesignHelper::GetDesignWinningChestId(0, 2), 2);
    EXPECT_EQ(DesignHelper::GetDesignWinningChestId(1, 90), 7) << "fifth row, eleventh chest";
    EXPECT_EQ(DesignHelper::GetDesignWinningChestId(0, 240), -1);
}
