// How a kingdom rises, for the match and for the views alike.
#include "battle/sim/KingdomGrowth.h"

#include <gtest/gtest.h>

#include "design/DesignHelper.h"

// Hands back by value a kingdom on which Begin has already run, so a test changes its own copy;
// the lesson flag is the one thing the callers vary.
static KingdomGrowth Begun(bool isLesson) {
    KingdomGrowth kingdom;
    kingdom.Begin("1", 5, isLesson);
    return kingdom;
}

TEST(KingdomGrowth, PointsCarryOverOrAreOwedAndTheThirdLevelIsTheLast) {
    KingdomGrowth kingdom = Begun(false);
    const UpgradeObject& points = kingdom.UpgradeManager;
    // Both costs are copied before the first Rise, because Rise overwrites PointUpgrade: from
    // level 2 on it holds second.
    const int first = points.PointUpgrade, second = DesignHelper::GetDesignOverall(2).PointToNextUpgrade;
    kingdom.UpgradeManager.AddUpgradePoint(first + 2);
    struct Case {
        bool hasRisen;
        int level, points;
    };
    // The balance starts at first + 2. The first Rise takes first and leaves 2; the next takes
    // second, and below zero the balance is a debt. The third returns false and the level stays 3,
    // yet second is subtracted once more: 2 - 2 * second.
    for (const Case& c : {Case{true, 2, 2}, {true, 3, 2 - second}, {false, 3, 2 - 2 * second}}) {
        EXPECT_EQ(kingdom.Rise(), c.hasRisen);
        EXPECT_EQ(kingdom.Level, c.level);
        EXPECT_EQ(points.CurrentPointUpgrade, c.points) << c.level;
        EXPECT_EQ(points.PointUpgrade, second) << c.level;
        EXPECT_EQ(kingdom.StaminaManager.GetMaxStamina(), DesignHelper::GetDesignOverall(c.level).MaxStamina);
        EXPECT_TRUE(points.ReadyToUpgradeOnlyCooldown());
    }
    EXPECT_FALSE(kingdom.RiseInLesson());
}

TEST(KingdomGrowth, ALessonAsksForThreePointsAndThenForPatience) {
    KingdomGrowth kingdom = Begun(true);
    EXPECT_EQ(kingdom.UpgradeManager.PointUpgrade, 3);
    // Two more than the 3 asked for; in a lesson the surplus is dropped, so the balance ends at 0
    // and not at 2.
    kingdom.UpgradeManager.AddUpgradePoint(5);
    ASSERT_TRUE(kingdom.RiseInLesson());
    EXPECT_EQ(kingdom.UpgradeManager.CurrentPointUpgrade, 0);
    kingdom.UpgradeManager.StartRunning();
    // The two updates add up to 15.1 seconds, so the wait must end after 14.9 and no later than
    // that.
    kingdom.UpgradeManager.UpdateUpgradeObject(14.9f);
    EXPECT_FALSE(kingdom.UpgradeManager.ReadyToUpgradeOnlyCooldown());
    kingdom.UpgradeManager.UpdateUpgradeObject(0.2f);
    EXPECT_TRUE(kingdom.UpgradeManager.ReadyToUpgradeOnlyCooldown());
}
