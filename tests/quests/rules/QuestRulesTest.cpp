/*
 * Checks the rules of daily quests, achievements and the login calendar without a menu or a
 * battle. The fixture sets a clock by hand, makes a fresh profile and puts both controllers on top
 * of it; tests then move the clock with Pass, replace the day's quests with Give and call the
 * reporters directly. Quests and achievements share the one profile, so a single change of gems,
 * trophies or cards can show up in several counts. Claims are mostly tried twice, because a reward
 * may be paid only once.
 */
#include <gtest/gtest.h>

#include <set>

#include "../../profile/FreshProfile.h"
#include "design/BorrowedTables.h"
#include "design/Cards.h"
#include "design/EditedTables.h"
#include "engine/core/HandClock.h"
#include "foundation/TimeService.h"
#include "foundation/TutorialSteps.h"
#include "menu/rules/BattleEntry.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/CardCondition.h"
#include "quests/rules/DailyQuestController.h"
#include "quests/rules/LoginCalendar.h"

namespace {

using A = ACHIEVEMENT;
using Quest = DailyQuestController::Quest;
using Chest = DailyQuestController::Chest;
using enum DailyQuestController::DailyQuestType;
using enum SOLDIER_CLASS;

// Ten hours past a multiple of DAY, which leaves room to move within a day before the next one
// begins.
constexpr int64_t A_MORNING = 1799056800;
constexpr int HOUR = 3600, DAY = 24 * HOUR;

struct QuestRules : testing::Test {
    // The lessons are marked as completed before the controllers start, since quest progress
    // doesn't count during a tutorial battle.
    QuestRules() {
        player->set_currenttutorialstep(TUTORIAL_MAIN_STEP::COMPLETED);
        quests.Initialize();
        achievements.Initialize();
    }
    // In place of today's quests.
    void Give(std::initializer_list<DailyQuestController::DailyQuestType> types, int target) {
        // All places are cleared first, so that no drawn quest moves along with the given ones.
        // The given quests take the places from 0 on, all with the same target; 50 points are
        // enough for the first chest of the bar.
        for (Quest& quest : *player->mutable_currentdailyquestitemdata()) quest.Clear();
        for (int i = 0; const auto type : types) {
            Quest& quest = *player->mutable_currentdailyquestitemdata(i++);
            quest.set_type(int(type));
            quest.set_requestvalue(target);
            quest.set_actpointgain(50);
            quest.set_coingain(7);
            quest.set_state(Quest::RUNNING);
        }
    }
    void Pass(int seconds) { clock.Set(World::Now() + seconds); }
    int Progress(int id) { return achievements.GetAchievement(id).ProcessCount; }
    void EndBattle(bool isWin) { achievements.ReportCompleteBattle(1, 1, isWin, false, {}, {}); }

    // Members are built in this order: the clock has to stand before the profile is made, and the
    // profile before the controllers that work on it.
    HandClock clock{A_MORNING};
    FreshProfile player;
    DailyQuestController& quests = *Object::Create("quests")->Add<DailyQuestController>();
    AchievementManagerController& achievements = *Object::Create("achievements")->Add<AchievementManagerController>();
};

TEST_F(QuestRules, ADrawFillsTheDayFromWhatThePlayerOwns) {
    // The draw is random, so one day proves little. Initialize has drawn the first day already,
    // and BeginDay at the end of each round draws the next.
    for (int day = 0; day < 100; ++day) {
        std::vector<int> difficulties;
        std::set<int> groups;
        for (const Quest& quest : player->currentdailyquestitemdata()) {
            difficulties.push_back(quest.difficulty());
            groups.insert(quest.group());
            ASSERT_EQ(quest.state(), Quest::RUNNING);
            for (const char* unowned :
                 {"Balloon", "Orc's", "Undead", "Sorceress", "Wind Rider", "Crusader", "Centaur", "Bone Archer"})
                ASSERT_EQ(quest.name().find(unowned), std::string::npos) << quest.name();
        }
        // The 13 places have fixed difficulties in rising order: one of 0, four of 1, five of 2
        // and three of 3. As 13 different groups are asked for too, no two quests of a day may
        // share one.
        ASSERT_EQ(difficulties, (std::vector{0, 1, 1, 1, 1, 2, 2, 2, 2, 2, 3, 3, 3}));
        ASSERT_EQ(groups.size(), 13u);
        quests.BeginDay();
    }
    EXPECT_EQ(quests.ChestAt(4).realrequestactpoint(), 200);
}

TEST_F(QuestRules, ACardBringsItsQuest) {
    PlayerData::Instance->UnlockCharacterCardPiece({SOLDIER_RACE::Human, Priest}, 1);
    const auto isDrawn = [this] {
        return std::ranges::count(player->currentdailyquestitemdata(), int(WIN_ONLINE_WITH_PRIEST), &Quest::type) > 0;
    };
    int day = 0;
    // The quest may come up on any day, so days are drawn until it does. Only if it never comes
    // does day reach 1000 and fail the check.
    for (; day < 1000 && !isDrawn(); ++day) quests.BeginDay();
    EXPECT_LT(day, 1000);
}

TEST_F(QuestRules, TheDayTurnsAtMidnightOnly) {
    const int untilMidnight = int(player->dailyquestsecondstoend());
    const struct {
        int moved;
        // The moves add up. The clock goes three days back, then to one second before midnight,
        // then onto midnight, where the new day is drawn. An hour later nothing happens, and five
        // days later there is a draw again.
        bool draws;
    } steps[] = {{-3 * DAY, false}, {3 * DAY + untilMidnight - 1, false}, {1, true}, {HOUR, false}, {5 * DAY, true}};
    for (const auto& step : steps) {
        // The 10 points are a mark: a draw sets them to 0, and without one they stay.
        player->set_currentdailyquestactpoint(10);
        Pass(step.moved);
        quests.CheckRefreshDailyQuestItem();
        EXPECT_EQ(quests.ActPoints(), step.draws ? 0 : 10) << step.moved;
    }
}

TEST_F(QuestRules, ANewDayWaitsForTheEndOfAReplayWithOlderTables) {
    // While older tables are borrowed no day may be drawn from them. The check made in that time
    // isn't lost: the first one after reset finds the day over and draws.
    auto older = design::BorrowedTables::Take(ShippedWith({{"iap", 1, "value", "7"}}));
    player->set_currentdailyquestactpoint(10);
    Pass(2 * DAY);
    quests.CheckRefreshDailyQuestItem();
    EXPECT_EQ(quests.ActPoints(), 10);
    older.reset();
    quests.CheckRefreshDailyQuestItem();
    EXPECT_EQ(quests.ActPoints(), 0);
}

TEST_F(QuestRules, ProgressStopsAtTheTargetAndWaitsForTheLessons) {
    Give({COLLECT_STAR, COLLECT_STAR}, 5);
    player->set_currenttutorialstep(TUTORIAL_MAIN_STEP::BATTLE_3);
    quests.ReportDailyQuestCollectStar(2);
    EXPECT_TRUE(quests.listNotifyQuest.empty());

    player->set_currenttutorialstep(TUTORIAL_MAIN_STEP::MENU_3);
    // 7 stars for a target of 5: the value stops at 5, and the 2 left over don't pass to the
    // second quest of the same type.
    quests.ReportDailyQuestCollectStar(7);
    EXPECT_EQ(quests.QuestAt(0).currentvalue(), 5);
    EXPECT_EQ(quests.QuestAt(0).state(), Quest::FINISH);
    EXPECT_EQ(quests.QuestAt(1).currentvalue(), 0) << "only the first one";
    ASSERT_EQ(quests.listNotifyQuest.size(), 1u);
    // The notice holds the value from before the report. A 0 here also proves that the 2 stars of
    // the tutorial battle were dropped, for otherwise it would be 2.
    EXPECT_EQ(quests.listNotifyQuest[0].value, 0);
    EXPECT_EQ(quests.listNotifyQuest[0].target, 5);
}

TEST_F(QuestRules, AChestCountsByItsType) {
    // Type 9 counts as a plain chest, 10 as a star chest and 5 as both. Give starts each round
    // from zero, so the counts don't add up over the rounds.
    for (const auto [type, plain, star] : {std::array{9, 1, 0}, {5, 1, 1}, {10, 0, 1}}) {
        Give({OPEN_CHEST, OPEN_STAR_CHEST}, 5);
        quests.ReportDailyQuestOpenChest(type, 1);
        EXPECT_EQ(quests.QuestAt(0).currentvalue(), plain) << type;
        EXPECT_EQ(quests.QuestAt(1).currentvalue(), star) << type;
    }
}

TEST_F(QuestRules, AClaimPaysOnceAndReadiesItsChestAtOnce) {
    Give({COLLECT_STAR, COLLECT_DAILY_QUEST}, 1);
    const int coins = player->coin();
    EXPECT_FALSE(quests.ClaimQuest(0));
    EXPECT_FALSE(quests.OpenChest(0));
    quests.ReportDailyQuestCollectStar(1);
    // This one claim pays the 7 coins, brings the 50 points that ready the first chest, and
    // finishes the quest for quests, whose target is 1 as well.
    EXPECT_TRUE(quests.ClaimQuest(0));
    EXPECT_FALSE(quests.ClaimQuest(0));
    EXPECT_EQ(player->coin(), coins + 7);
    EXPECT_EQ(quests.GetAllDailyQuestReadyItems(), 2) << "the first chest, and the quest for quests";
    EXPECT_TRUE(quests.OpenChest(0));
    EXPECT_FALSE(quests.OpenChest(0));
    EXPECT_FALSE(quests.OpenChest(1));
}

TEST_F(QuestRules, TwoUnitsNeedTwoCards) {
    const CardCondition both{Gladiator, Necromancer};
    // The second card is an empty one. The Gladiator meets his half of the condition but must not
    // stand in for the Necromancer.
    std::vector<CharacterSoldierKind> cards = {{SOLDIER_RACE::Human, Gladiator}, {}};
    EXPECT_FALSE(both.IsMetBy(cards));
    cards.push_back({SOLDIER_RACE::Undead, Necromancer});
    EXPECT_TRUE(both.IsMetBy(cards));
}

TEST_F(QuestRules, AnAchievementPaysEachStarOnce) {
    const int gems = player->money();
    // Each star counts from zero again. For the first, 5 heads are too few; 9 more would make 14,
    // but the count stops at 6. What is beyond the target isn't carried over, or 34 would be
    // enough for the second star.
    for (const int target : {6, 35, 300}) {
        achievements.ReportAchievement(A::HEAD_HUNTER, target - 1);
        EXPECT_FALSE(achievements.Claim(A::HEAD_HUNTER));
        achievements.ReportAchievement(A::HEAD_HUNTER, 9);
        EXPECT_EQ(Progress(A::HEAD_HUNTER), target);
        EXPECT_TRUE(achievements.Claim(A::HEAD_HUNTER));
        EXPECT_FALSE(achievements.Claim(A::HEAD_HUNTER));
    }
    achievements.ReportAchievement(A::HEAD_HUNTER, 1);
    // All three stars are claimed, so nothing is counted any more.
    EXPECT_EQ(Progress(A::HEAD_HUNTER), 0);
    EXPECT_EQ(player->money(), gems + 2 + 3 + 5);
}

TEST_F(QuestRules, WhatIsOwnedAndSpentMovesTheRunningTotals) {
    PlayerData& profile = *PlayerData::Instance;
    Give({COLLECT_TROPHY}, 100);
    profile.AddTrophyExp(25, false);
    EXPECT_EQ(quests.QuestAt(0).currentvalue(), 25);

    profile.AddGems(30);
    profile.AddGems(-40);
    // The highest sum held counts, not the present one. With 100 gems at the start it would be
    // 130, then 90 after spending 40, and 90 + 40 gives the 130 again.
    EXPECT_EQ(Progress(A::THE_WEALTHY), player->money() + 40);
    EXPECT_EQ(Progress(A::PRECIOUS_TREASURE), 40);

    // Unlike quest progress, owned cards count during a tutorial battle too.
    player->set_currenttutorialstep(TUTORIAL_MAIN_STEP::BATTLE_1);
    for (const auto& card : {CharacterSoldierKind{SOLDIER_RACE::Orc, Axe},
                             {SOLDIER_RACE::Undead, Dragon},
                             {SOLDIER_RACE::Undead, Fletcher},
                             {SOLDIER_RACE::Spell, FrozenField}})
        profile.UnlockCharacterCardPiece(card, 1);
    // Dragon and Fletcher are the two of SKELETAL_REIGN. GREAT_LORD's 8 is the sum of the others,
    // 4 + 1 + 1 + 2, so the Spell card adds nothing to it.
    for (const auto& [id, owned] : {std::pair{A::CALL_OF_DUTY, 4},
                                    {A::UNDER_THE_MOON, 1},
                                    {A::FOR_THE_HORDE, 1},
                                    {A::SKELETAL_REIGN, 2},
                                    {A::GREAT_LORD, 8}})
        EXPECT_EQ(Progress(id), owned) << id;
    EXPECT_TRUE(achievements.Claim(A::SKELETAL_REIGN));
    EXPECT_TRUE(achievements.Claim(A::SKELETAL_REIGN)) << "two are enough for the second star as well";
    EXPECT_FALSE(achievements.Claim(A::SKELETAL_REIGN));
}

TEST_F(QuestRules, ABattleJustAfterMidnightCountsForTheNewDay) {
    const int end = quests.EndOfDay();
    // Lands 12 seconds after the end of the day. The day isn't refreshed here, so CountBattle has
    // to see to that itself.
    Pass(end - TimeService::GetCurrentTimeStamp() + 12);
    BattleEntry::CountBattle();
    EXPECT_GT(quests.EndOfDay(), end) << "the new day's are drawn before it is counted";
}

TEST_F(QuestRules, AReachedStarStaysUntilItIsClaimed) {
    PlayerData& profile = *PlayerData::Instance;
    // Brings the gems to exactly 210, whatever the profile began with; then they fall to 60 and
    // rise to 65. The star reached at 210 can still be claimed, and the next one starts from 65.
    profile.AddGems(210 - player->money());
    profile.AddGems(-150);
    profile.AddGems(5);
    EXPECT_TRUE(achievements.Claim(A::THE_WEALTHY));
    EXPECT_EQ(Progress(A::THE_WEALTHY), player->money()) << "the next star asks for what he holds now";
    EXPECT_FALSE(achievements.Claim(A::THE_WEALTHY));

    // The best streak is three wins, and a loss comes after it. The reached star outlives that
    // loss, and only the claim sets the count back to 0.
    for (const bool isWin : {true, true, false, true, true, true, false}) EndBattle(isWin);
    EXPECT_TRUE(achievements.Claim(A::UNSTOPPABLE));
    EXPECT_EQ(Progress(A::UNSTOPPABLE), 0);
}

TEST_F(QuestRules, OneFirstWinADayAndALossEndsTheStreak) {
    // Higher stars ask for more, so none is reached below. A reached star would keep its count,
    // and the loss at the end could not bring it to 0.
    for (const int id : {A::GOOD_MORE_NICE, A::UNSTOPPABLE})
        ChangePart(achievements.PlayerAchievements()[id]).set_currentlevel(2);
    // From ten in the morning the wins fall at 10:00, at 23:00 of the same day, at 1:00 of the
    // next and a week later. The second is no first win, which leaves three; the streak counts all
    // four.
    for (const auto& [hoursLater, firstWins] : {std::pair{0, 1}, {13, 1}, {2, 2}, {7 * 24, 3}}) {
        Pass(hoursLater * HOUR);
        EndBattle(true);
        EXPECT_EQ(Progress(A::GOOD_MORE_NICE), firstWins) << hoursLater;
    }
    EXPECT_EQ(Progress(A::UNSTOPPABLE), 4);
    EndBattle(false);
    EXPECT_EQ(Progress(A::UNSTOPPABLE), 0);
}

TEST_F(QuestRules, TheCalendarPaysARowADayAndBeginsAgain) {
    const int coins = player->coin(), gems = player->money();
    for (int day = 0; day < 28; ++day) {
        // Even rounds skip two days and odd ones none, yet each moves on by one row: missed days
        // cost the player nothing. The row after today's is refused, even on the last day, when
        // day + 1 is 28 and past the end.
        Pass(day % 2 ? DAY : 3 * DAY);
        ASSERT_FALSE(LoginCalendar::Claim(day + 1));
        ASSERT_TRUE(LoginCalendar::Claim(day));
        ASSERT_FALSE(LoginCalendar::Claim(LoginCalendar::TodayIndex()));
    }
    EXPECT_EQ(LoginCalendar::TodayIndex(), 0);
    EXPECT_EQ(player->coin() - coins, 160);
    EXPECT_EQ(player->money() - gems, 20);
}

}  // namespace
