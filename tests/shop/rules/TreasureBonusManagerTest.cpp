/*
 * Checks the index picked for a roll: the first threshold strictly below it, otherwise the last
 * index.
 */
#include "shop/rules/TreasureBonusManager.h"

#include <gtest/gtest.h>

TEST(Treasure, IsTheLargestThresholdBelowTheRoll) {
    constexpr int THRESHOLDS[] = {35, 24, 20, 12, 9};
    for (const auto& [roll, index] : {std::pair{36, 0}, {35, 1}, {25, 1}, {24, 2}, {13, 3}, {12, 4}, {1, 4}})
        EXPECT_EQ(TreasureBonusManager::GetItemInArrayBasedOnPercentage(THRESHOLDS, roll), index) << roll;
}
