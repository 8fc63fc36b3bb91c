/*
 * Checks what a player's score, level and record lead to, and how achievements and daily quests
 * are drawn from their tables. Most cases sit on a border, where a lookup either keeps to the
 * nearest row, returns an empty optional or gives a neutral value such as -1 or an empty text.
 * Which of these applies differs from function to function, so callers can't treat them alike.
 */
#include "design/Progression.h"

#include <gtest/gtest.h>

#include "design/Quests.h"
#include "design/Ranks.h"

using namespace DesignHelper;

TEST(Progression, AScoreHasItsRankAndLand) {
    using enum MINI_MAP;
    // Trophies, then the expected rank, level in the rank and land. 299 is still the top level of
    // rank 0 and 300 opens rank 1. Scores below zero count as the lowest rank, and those past
    // 10,000,000 stay at the highest.
    const std::tuple<int, int, int, MINI_MAP> cases[] = {
        {-5, 0, 0, HOLLY},     {299, 0, 2, HOLLY},          {300, 1, 0, ICE},           {700, 1, 2, MARSH},
        {1400, 2, 1, VOLCANO}, {10'000'000, 8, 2, VOLCANO}, {10'000'001, 8, 2, VOLCANO}};
    for (const auto& [trophies, rank, level, land] : cases) {
        EXPECT_EQ(GetDesignRankInfoFromTrophyExp(trophies).rankId, rank) << trophies;
        EXPECT_EQ(GetDesignRankInfoFromTrophyExp(trophies).rankLevel, level) << trophies;
        EXPECT_EQ(GetCurrentMapBaseOnTrophyExp(trophies), land) << trophies;
    }
}

TEST(Progression, TheEndsOfTheTablesHold) {
    EXPECT_EQ(GetDesignPlayerData(13, 9).nextlevelexppoint(), 80000);
    EXPECT_EQ(GetDesignPlayerData(13, 9).maxranktrophyxp(), 10'000'000);
    EXPECT_EQ(GetDesignMaxStaminaAtLevel(40), 40);
    EXPECT_EQ(GetDesignWallBonusAtLevel(13).value().hpBonus, 162);
    // The castle's bonuses begin at level 1 and end at 13, so both neighbours give an empty
    // optional and not the nearest bonus.
    EXPECT_FALSE(GetDesignCastleBonusAtLevel(0));
    EXPECT_FALSE(GetDesignCastleBonusAtLevel(14));
    EXPECT_EQ(GetDesignMapName(MINI_MAP(5)), "");
    EXPECT_EQ(GetTroyphyExpUnlockToMap(4), -1);
    EXPECT_EQ(GetDesignBattleRewardData(3).LevelLosingCoin_2, 9);
    EXPECT_EQ(GetDesignBattleRewardData(4).LevelWinningCoin_1, 5);
}

TEST(Progression, RankStepsFollowLevelAndRecord) {
    // Level, wins, losses, steps up, steps down. At level 4 an even record of 5 to 5 drops after 1
    // step, and one win more makes it 2.
    const std::array<int, 5> cases[] = {{4, 5, 5, 3, 1}, {4, 6, 5, 3, 2}, {5, 0, 0, 2, 2}, {15, 9, 0, 1, 3}};
    for (const auto& [level, wins, losses, up, down] : cases) {
        const RankSteps steps = GetDesignNeedUpDropRank(level, uint32_t(wins), uint32_t(losses)).value();
        EXPECT_EQ(std::pair(steps.needUpRank, steps.needDropRank), std::pair(up, down)) << level << " " << wins;
    }
    EXPECT_FALSE(GetDesignNeedUpDropRank(16, 1, 1));
}

TEST(Quests, AnAchievementAtEachStar) {
    // Star 3 is past the last target, so it is complete and has neither target nor reward. Star -1
    // has none either but doesn't count as complete.
    const std::tuple<int, int, int, bool> cases[] = {
        {0, 4500, 1, false}, {2, 10000, 4, false}, {3, 0, 0, true}, {-1, 0, 0, false}};
    for (const auto& [star, target, gems, isComplete] : cases) {
        const Achievement a = GetDesignAchievementData(31, star);
        EXPECT_EQ(std::tie(a.StarLevel, a.MaxRequireProcess, a.GemeReward, a.GotReward),
                  std::tie(star, target, gems, isComplete));
    }
    Achievement last = GetDesignAchievementData(31, 2);
    // Moving an achievement on to star 3 completes it but leaves the last target of 10000 in
    // place, unlike one fetched at star 3, whose target is 0.
    UpdateDesignDataAchievement(last, 3);
    EXPECT_TRUE(last.GotReward);
    EXPECT_EQ(last.MaxRequireProcess, 10000);
    EXPECT_EQ(GetDesignAchievementData(55, 1).StarLevel, 0);
}

TEST(Quests, TheDrawGetsThemByDifficulty) {
    const std::vector<DailyQuests> groups = GetDesignAllDailyQuestDataFollowDifficulty();
    ASSERT_EQ(groups.size(), 4u);
    ASSERT_EQ(groups[0].size(), 1u) << "the daily code pays nothing";
    EXPECT_EQ(groups[0][0].requestvalue(), 1);
    EXPECT_EQ(groups[3][0].desc(), "Fight {0} battles");
    // The full list has one quest more than the four groups together: group 0 holds one, yet 2 are
    // added here. The quest left out is the one that the message above speaks of.
    EXPECT_EQ(groups[1].size() + groups[2].size() + groups[3].size() + 2, GetDesignAllDailyQuestData().size());
}
