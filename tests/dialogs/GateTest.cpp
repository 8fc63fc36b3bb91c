// The gate, by the table of what may come when.
#include <gtest/gtest.h>

#include "Script.h"
#include "cards/detail/LevelUpgradeNewDialog.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "dialogs/system/LostConnectionDialog.h"
#include "dialogs/system/ServerMsgDialog.h"
#include "foundation/NativeDialog.h"
#include "foundation/TimeService.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/MenuWithServer.h"
#include "online/ServerNotices.h"
#include "online/VertifyFirebaseController.h"
#include "profile/ChangeProfile.h"

namespace {
using Gate = DialogQueueManagerController;
using enum DIALOG_MENU_GUI;
using enum Gate::Moment;

struct ScreenGate : testing::Test {
    ScreenGate() { Play("menu"); }
    void Play(const std::string& steps) { Script::Run(game, steps); }
    static bool IsInFront(DIALOG_MENU_GUI id) { return DialogController::Instance->CheckIDialogActive(id); }
    static void Ban() {
        ServerNotices::Instance->IsBanned = true;
        ChangeProfile().set_isbanned(true);
        ChangeProfile().set_timefreefromban(TimeService::GetCurrentTimeStampUTC() + 3600);
    }
    static void AddNews() {
        Gate::Instance->Add(RATING_DIALOG, [] { DialogController::Instance->ShowRatingGameDialog(true); });
        Gate::Instance->Add(DAILY_REWARD_DIALOG, [] {});
        Gate::Instance->Add(RANK_UP, [] { DialogController::Instance->ShowRankUpDialog(true); });
    }
    Driver game;
};

TEST_F(ScreenGate, NewsTakesTurnsInItsOrderAndWaitsForWhatThePlayerHasOpened) {
    Play("tap AvatarBtn; wait 0.5");
    AddNews();
    Play("wait 1");
    EXPECT_TRUE(IsInFront(PROFILE_DIALOG));
    for (const DIALOG_MENU_GUI id : {RANK_UP, RATING_DIALOG}) {
        Play("back; wait 1");
        EXPECT_TRUE(IsInFront(id));
    }
}

TEST_F(ScreenGate, NewsIsNotClosedByWhatWasMeantForThePage) {
    AddNews();
    game.WaitUntil([] { return IsInFront(RANK_UP); }, "the rank");
    game.TapAt({1700, 120});
    game.Back();
    EXPECT_TRUE(IsInFront(RANK_UP));
    Play("wait 0.7; tap 1700,120");
    EXPECT_FALSE(IsInFront(RANK_UP));
}

TEST_F(ScreenGate, TheLessonWaitsUntilThePlayerHasWrittenToSupport) {
    Play("lesson 0; quit; start; wait SupportButton 20; tap SupportButton; wait 10");
    EXPECT_EQ(Gate::Now(), Loading);
    Play("back; wait 2");
    EXPECT_EQ(Gate::Now(), Battle);
}

TEST_F(ScreenGate, NewsWaitsThroughASearchAndItsBattle) {
    Play("tap FightBtn");
    AddNews();
    Play("wait 1");
    EXPECT_TRUE(IsInFront(SEARCH_BATTLE_DIALOG));
    Play("decide win; wait Buttons/Continue; tap Buttons/Continue; wait 3");
    game.WaitUntil([] { return DialogController::Instance && IsInFront(RANK_UP); }, "the news", 10);
    EXPECT_EQ(Gate::Now(), Menu);
}

TEST(ScreenGateOnline, ALineThatIsSoonMadeAnewCoversNothing) {
    MenuWithServer menu;
    menu.game.Wait(3);
    menu.route->Break();
    menu.game.Wait(0.1f);
    ServerConnection::route = menu.route;
    VertifyFirebaseController::Instance->StartVertify();  // fails
    ServerConnection::route = nullptr;
    for (int i = 0; i < 20; ++i, menu.game.Wait(0.1f)) ASSERT_FALSE(menu.game.Find("RetryButton")) << i;
}

TEST_F(ScreenGate, ABanEndsASearchAndAnOutageDoesNot) {
    Play("tap FightBtn; wait 0.5; offline 1");
    EXPECT_FALSE(LostConnectionDialog::Instance->isOpenning());
    EXPECT_EQ(Gate::Now(), Search);
    Ban();
    Play("wait 8");
    EXPECT_TRUE(ServerMsgDialog::Instance->IsShowing());
    EXPECT_EQ(Gate::Now(), Menu) << "no battle begins under the notice";
}

TEST_F(ScreenGate, ABanWaitsForTheEndOfABattle) {
    Play("tap TrainingBtn");
    Ban();
    Play("decide win; wait Buttons/Continue");
    EXPECT_FALSE(ServerMsgDialog::Instance->IsShowing());
    Play("tap Buttons/Continue; wait ServerMessageOk");
}

TEST_F(ScreenGate, TheBackKeyEndsASearchFromItsFirstFrameAndSleepsBehindALoadingScreen) {
    Play("tap FightBtn; back; wait 8");
    EXPECT_EQ(Gate::Now(), Menu);
    EXPECT_FALSE(NativeDialog::IsOpen());
    EXPECT_TRUE(game.CanTap("FightBtn"));
    Play("tap TrainingBtn; back; decide win; wait Buttons/Continue");
    EXPECT_FALSE(NativeDialog::IsOpen());
}

TEST_F(ScreenGate, NothingOpensBesideASearchThatIsAboutToShow) {
    for (const char* button : {"AvatarBtn", "SettingBtn", "ChestDayBtn"}) {
        const Vec2 place = game.Place(button);
        game.Tap("FightBtn");
        game.TapAt(place);
        game.Wait(0.6f);
        EXPECT_TRUE(IsInFront(SEARCH_BATTLE_DIALOG)) << button;
        Play("tap CancelSearchBtn; wait 0.6");
        EXPECT_FALSE(DialogController::Instance->IsDialogActive()) << button;
    }
}

TEST_F(ScreenGate, ALevelThatABattleCutsOffIsCelebratedAfterwards) {
    MenuGUI().ProcessGainXP(true, 1, 0, 4, 4, true);
    PlayerData::Instance->AddNews(userdata::News::LEVEL_UP).set_level(2);
    Play("wait 0.2; tap TrainingBtn; decide win; wait Buttons/Continue; tap Buttons/Continue; wait 3");
    game.WaitUntil([] { return DialogController::Instance && IsInFront(LEVEL_UP_DIALOG); }, "the level", 10);
}

TEST_F(ScreenGate, ALevelOutlivesARestartDuringTheUpgradeThatBroughtIt) {
    Play("purse 1000 9000; upgradable Swordman 8 410; tab cards; detail Swordman; wait 1; tap InstantBuyBtn; wait 1");
    Play("away 20m; wait 1");
    for (const int level : {2, 3}) {
        game.WaitUntil([] { return DialogController::Instance && IsInFront(LEVEL_UP_DIALOG); }, "the level", 20);
        EXPECT_EQ(DialogController::Instance->GetDialog<LevelUpgradeNewDialog>(LEVEL_UP_DIALOG)->LevelUp, level);
        Play("wait 0.7; back; wait 1");
    }
}

TEST_F(ScreenGate, ARankThatIsPaidOutOnTheWayIntoABattleIsCelebratedAfterwards) {
    Play("veteran 290; restart; wait 6; tap AvatarBtn; wait 0.5; spoils 90 30 2; wait 2; back; wait 0.2; tap FightBtn");
    Play("decide win; wait Buttons/Continue; tap Buttons/Continue; wait 3");
    game.WaitUntil([] { return DialogController::Instance && IsInFront(RANK_UP); }, "the rank", 10);
}

// Each is granted, and the game is killed before the player has read it to the end.
TEST_F(ScreenGate, WhatAKillCutsOffIsToldAtTheNextStartAndOnlyThere) {
    const struct {
        const char *name, *cause;
        DIALOG_MENU_GUI dialog;
    } cases[] = {
        {"rank", "spoils 90 30 2; wait 2", RANK_UP},
        {"level", "purse 1000 9000; upgradable Swordman 8 410; tab cards; detail Swordman; wait 1; tap InstantBuyBtn",
         LEVEL_UP_DIALOG},
        {"pack", "order cf_promo_exp_1; tap StorePay; wait 0.4", CLAIM_REWARD_DIALOG},
        {"half opened chest", "order cf_promo_exp_2; tap StorePay; wait 4", CLAIM_REWARD_DIALOG},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.name);
        Play("veteran 290; restart; wait 6");
        Play(c.cause + std::string("; kill; restart"));
        ASSERT_NO_THROW(game.WaitUntil([&] { return DialogController::Instance && IsInFront(c.dialog); }, "it", 20));
        while (PlayerData::Instance->PlayerDataFile->waitingnews_size() > 0) {
            if (IsInFront(CLAIM_REWARD_DIALOG))
                game.TapAt({960, 540});
            else if (DialogController::Instance->IsDialogActive())
                game.Back();
            game.Wait(0.5f);
        }
        Play("kill; restart; wait 3");
        EXPECT_FALSE(DialogController::Instance->IsDialogActive());
    }
}

TEST_F(ScreenGate, AChestThatWasSeenToItsEndIsNotRevealedAgain) {
    Play("order cf_promo_exp_1; tap StorePay; wait TapToOpen");
    while (!game.Find("RewardedTitle")) Play("tap 960,540; wait 0.3");
    Play("kill; restart; wait 4");
    EXPECT_FALSE(DialogController::Instance->IsDialogActive());
}

TEST_F(ScreenGate, ACalendarThatIsOpenAtMidnightDoesNotComeBack) {
    game.options.skipsCalendar = false;
    Play("restart; wait ClaimDay 10; tap ClaimDay; wait LeaveCalendar; calendar 1d; wait ClaimDay; tap ClaimDay");
    Play("wait LeaveCalendar; tap LeaveCalendar; wait 3");
    EXPECT_FALSE(DialogController::Instance->IsDialogActive());
}

TEST_F(ScreenGate, TheCalendarShowsItselfOnceADay) {
    game.options.skipsCalendar = false;
    Play("restart; wait ClaimDay 10; tap 30,540; wait 1; tap ClaimDay; wait LeaveCalendar; tap LeaveCalendar");
    Play("load Menu; wait 8");
    EXPECT_FALSE(DialogController::Instance->IsDialogActive());
    Play("calendar 1d; wait ClaimDay 10");
}

TEST_F(ScreenGate, TheCalendarComesBackAfterAStartThatCutItOff) {
    game.options.skipsCalendar = false;
    Play("restart; wait ClaimDay 10; away 20m; wait 2; wait ClaimDay 30");
}

TEST_F(ScreenGate, WhoClosedTheGameInABattleReadsWhatItCost) {
    game.options.skipsCalendar = false;
    Play("veteran 110; tap FightBtn; wait HandCard 60; wait 8; restart");
    const char* const line = "text:You left your last battle. Trophies lost: 20";
    game.WaitFor(line, 5);
    Play("wait 1");
    EXPECT_FALSE(DialogController::Instance->IsDialogActive()) << "the day's gift would lie under it";
    Play("wait ClaimDay 5; kill; restart");
    EXPECT_THROW(game.WaitFor(line, 5), Driver::Failure) << "once is enough";
}

TEST_F(ScreenGate, TheSettingsLeaveTheTopPanelWithinReach) {
    Play("tap SettingBtn; wait 0.6; tap GemBtn; wait 0.6");
    EXPECT_TRUE(MenuGUI().CheckActiveTab(TAB_GUI::SHOP));
    EXPECT_FALSE(DialogController::Instance->IsDialogActive());
}
}  // namespace
