/*
 * Plays the quest, achievement and calendar pages in a running game and checks what the profile
 * holds afterwards. Open starts the game in the menu and hands its script to Run; the tests then
 * mix further scripts with reads of the rules' state through Player and At. Some scripts kill the
 * game right after a tap, so what the tap earned has to be stored by then and not when its effect
 * ends.
 */
#include <gtest/gtest.h>

#include "../../app/audio/Heard.h"
#include "MenuTour.h"
#include "Script.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "engine/ui/UiRect.h"
#include "menu/MenuController.h"
#include "online/RemoteConfigController.h"
#include "profile/ChangeProfile.h"
#include "profile/ProfileTimers.h"
#include "quests/pages/ItemController.h"
#include "quests/rules/AchievementManagerController.h"
#include "quests/rules/DailyQuestController.h"

namespace {

using Quest = DailyQuestController::Quest;
using Chest = DailyQuestController::Chest;

struct QuestPages : testing::Test {
    void Open(const std::string& script) {
        MenuTour::StartInMenu(game);
        Run(script);
    }
    void Run(const std::string& script) { Script::Run(game, script); }
    // Asked for anew at each use, so no test holds a reference across a restart; amounts to
    // compare with are copied into plain numbers first.
    static userdata::SavedPlayerData& Player() { return ChangeProfile(); }
    static const Quest& At(int place) { return DailyQuestController::QuestAt(place); }

    Driver game;
};

TEST_F(QuestPages, AClaimSurvivesAKillWhole) {
    Open("quest 1 4 12; quest 2 19 0; tab quests; tap ShowDailyQuests; wait Quest1/Claim");
    const int coins = Player().coin();
    Run("tap Quest1/Claim; kill; restart");
    EXPECT_EQ(Player().coin(), coins + 7);
    EXPECT_EQ(At(1).state(), Quest::REWARDED);
    EXPECT_GT(At(2).currentvalue(), 0) << "the quest for quests";
    EXPECT_EQ(DailyQuestController::ActPoints(), 50);
    // The page counts its chests from one and the rules from zero: Chest1 is ChestAt(0). Quests
    // have the same number in both, so Quest1 is At(1).
    EXPECT_EQ(DailyQuestController::ChestAt(0).state(), Chest::READY);
}

TEST_F(QuestPages, AChestOfTheBarPaysOnceWhateverIsStopped) {
    Open("quest 1 4 12; tap DailyQuestBtn; wait Quest1/Claim; tap Quest1/Claim; wait 2");
    // Read after the first claim, so that the quest's own coins are not taken for the chest's.
    const int coins = Player().coin(), gems = Player().money();
    Run("tap Chest1/OpenChest; kill; restart");
    EXPECT_EQ(Player().coin(), coins + 10);
    EXPECT_EQ(Player().money(), gems + 1);
    EXPECT_EQ(DailyQuestController::ChestAt(0).state(), Chest::OPENED);
}

TEST_F(QuestPages, MidnightReplacesTheRowsThatAreOpen) {
    Open("quest 1 4 12; tab quests; tap ShowDailyQuests; wait Quest1/Claim; calendar 1d; wait 0.1");
    EXPECT_FALSE(game.Find("Quest1/Claim"));
    // The finished quest was never claimed, and its reward goes with the old day.
    EXPECT_EQ(At(1).state(), Quest::RUNNING);
    EXPECT_EQ(At(0).state(), Quest::FINISH) << "he is in the game";
}

TEST_F(QuestPages, AClaimedRowKeepsItsPlaceWhileItsRewardsRise) {
    Open("quest 1 4 12");
    // The claim below would move the quest for quests too. Without its type that quest stays
    // still, and only the claimed row has a reason to change its place.
    for (Quest& quest : *Player().mutable_currentdailyquestitemdata())
        if (quest.type() == int(DailyQuestController::DailyQuestType::COLLECT_DAILY_QUEST)) quest.set_type(0);
    Run("tab quests; tap ShowDailyQuests; wait Quest1/Claim");
    const Ref<Object> row = game.Find("Quest1");
    const size_t place = row->SiblingIndex();
    Run("tap Quest1/Claim; wait 0.8");
    EXPECT_EQ(row->SiblingIndex(), place);
    EXPECT_TRUE(game.CanTap("Chest1/OpenChest"));
    EXPECT_FALSE(game.Find("Chest2/OpenChest"));
    game.Wait(1);
    // Places count from zero, so 12 is the last of the day's 13 rows: the row sinks to the end
    // once its rewards have risen.
    EXPECT_EQ(row->SiblingIndex(), 12u);
}

TEST_F(QuestPages, OnlyTheCodeOfTheDayFinishesItsQuest) {
    Open("quest 0 1 0; tab quests; tap ShowDailyQuests; wait 1; scroll CodeInput; tap CodeInput; type no; enter");
    EXPECT_EQ(At(0).state(), Quest::RUNNING);
    // Erasing 2 removes the "no" that the first try left in the field.
    Run("tap CodeInput; erase 2; type " + RemoteConfigController::GetDailyQuestCode() + "; enter");
    EXPECT_EQ(At(0).state(), Quest::FINISH);
}

TEST_F(QuestPages, NoticesFollowEachOtherAndEnd) {
    // The first quest starts at 10 of 40, and the 30 trophies finish it without touching the
    // second, which then gets the 5. The notices therefore read 10/40, 40/40 and 5/80: a notice
    // shows the old value first and then the new one.
    Open("wait 3; quest 1 85 10; quest 2 86 0");
    PlayerData::Instance->AddTrophyExp(30, false);
    PlayerData::Instance->AddTrophyExp(5, false);
    Run("wait 0.2; expect QuestNotice 10/40");
    EXPECT_TRUE(IsHeard(&AudioClipDefines::EFFECT_COMPLETE_ACHIEVEMENT));
    Run("wait 1; expect QuestNotice 40/40; wait 2; expect QuestNotice 5/80; wait 2");
    EXPECT_TRUE(DailyQuestController::Instance->listNotifyQuest.empty());
}

TEST_F(QuestPages, AnAchievementsEffectMayBeCutShort) {
    Open("achieve 7 0 15; tab quests; wait Achievement7/Claim");
    const int gems = Player().money();
    // The tab is left 0.2 after the first claim, in the middle of the effect. The claim must hold
    // all the same, and the second star must be on offer on return; together they pay 2 and 3
    // gems.
    Run("tap Achievement7/Claim; wait 0.2; tab shop; wait 0.1; tab quests; wait Achievement7/Claim");
    Run("tap Achievement7/Claim; kill; restart");
    EXPECT_EQ(Player().money(), gems + 2 + 3);
    EXPECT_EQ(AchievementManagerController::GetAchievementData(7).currentlevel(), 2);
}

TEST_F(QuestPages, TheTabOpensWhereItsBadgeLeads) {
    // The scripted steps are the check. Neither script taps ShowDailyQuests, so each Claim can be
    // reached only if the tab opened the right page by itself.
    Open("wait 1; expect TabTournament 1; tab quests; wait ShowDailyQuests; tap Quest0/Claim; wait 2");
    Run("achieve 7 0 15; tab shop; wait 1; tab quests; wait Achievement7/Claim");
}

TEST_F(QuestPages, ABonusOfGemsLosesItsSign) {
    Open("");
    ItemController& bonus =
        *Instantiate(Template::Find("BonusAmount"), game.Find("FightBtn").get())->Get<ItemController>();
    bonus.value = 25;
    // One object serves both types in turn, so the second round also shows that the label of the
    // first is switched off again.
    for (const auto type : {ItemController::ItemType::ITEM_TYPE_GEM, ItemController::ItemType::ITEM_TYPE_COIN}) {
        const bool isGem = type == ItemController::ItemType::ITEM_TYPE_GEM;
        bonus.itemType = type;
        bonus.Initialized(bonus);
        bonus.Refresh();
        EXPECT_NE(bonus.valueText->IsActive(), bonus.valueOutlineText->IsActive());
        EXPECT_EQ((bonus.valueText->IsActive() ? bonus.valueText : bonus.valueOutlineText)->Text(),
                  isGem ? "25" : "+25");
    }
}

TEST_F(QuestPages, WhatNothingInPlayOpensWorks) {
    Open("achieve 0 0 15");
    const int gems = Player().money();
    Run("achievement_dialog; wait 1; tap Achievement0/Claim; wait 1; tap AchievementDialog/Close; wait 1");
    // Both the rest time and the option must be cleared before the countdown starts, or the
    // calendar would not come up.
    PlayerData::Instance->calendarRestsUntil = 0;
    game.options.skipsCalendar = false;
    MenuController::Instance->DailyCountdownManager_GO->StartCountDown();
    Run("wait 1");
    EXPECT_FALSE(game.Find("CalendarDialog/Close"));
    Run("tap Day1; wait LeaveCalendar; calendar 1d; wait ClaimDay; tap ClaimDay; wait 1");
    // 2 gems for the achievement's star and 1 for each of the two calendar days.
    EXPECT_EQ(Player().money(), gems + 2 + 1 + 1);

    Run("treasure; wait 0.5; expect Congratulations");
    int books = 0;
    // Summed over all entries, so it doesn't matter which kind of book the treasure held.
    for (const auto& book : Player().playertrophytomebookremain()) books += book.number();
    EXPECT_EQ(books, 1);
}

}  // namespace
