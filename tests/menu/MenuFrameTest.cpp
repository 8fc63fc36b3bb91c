/*
 * Drives the menu with taps, strokes, back keys and times in the background, or acts straight on
 * its singletons and the player's record, then checks tabs, dialogs, labels and saved values. But
 * for the test of reward pieces, the tests share a fixture that starts a new game in the menu for
 * each of them. Waits between an action and its check are part of the tests: tab changes, notices
 * and count-ups take game time, and some checks look at a moment in the middle of them.
 */
#include <gtest/gtest.h>

#include "MenuTour.h"
#include "app/loading/LoadingController.h"
#include "dialogs/DialogController.h"
#include "engine/core/Random.h"
#include "engine/core/World.h"
#include "engine/core/WorldState.h"
#include "foundation/LocalizeService.h"
#include "foundation/NativeDialog.h"
#include "foundation/StoredSettings.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/rules/MenuEntry.h"
#include "menu/top/MenuTopPanelController.h"
#include "menu/top/RewardFlight.h"
#include "online/FirebaseModuleManagerController.h"
#include "online/RemoteConfigController.h"
#include "profile/ChangeProfile.h"
#include "quests/rules/DailyQuestController.h"

namespace {
using DropType = MenuTopPanelController::DropType;

struct MenuFrame : testing::Test {
    MenuFrame() { MenuTour::StartInMenu(game); }
    static userdata::SavedPlayerData& Player() { return ChangeProfile(); }
    static MenuTopPanelController& Top() { return *MenuGUI().TopGUIPanel_GC; }
    // The pause comes first because TabShop of the menu that is being left could still be found
    // and end the wait too early.
    void WaitForMenu() {
        game.Wait(0.5f);
        game.WaitFor("TabShop");
    }
    Driver game;
};

TEST_F(MenuFrame, TapsAndQuickSwipesChangeTheTab) {
    game.Tap("TabTournament");
    game.Wait(0.5f);
    struct Case {
        const char* name;
        Vec2 from, to;
        float seconds;
        int tab;
    };
    // Each stroke starts on the tab where the last one ended. The first four must leave tab 0
    // open, the last must reach tab 1: 400 units in 0.1 seconds are enough, the same way in 0.4 is
    // too slow, and 180 units are too short.
    constexpr Case CASES[] = {
        {"before the first", {270, 700}, {270, 300}, 0.1f, 0},
        {"slow", {270, 300}, {270, 700}, 0.4f, 0},
        {"short", {270, 300}, {270, 480}, 0.1f, 0},
        {"from the bar", {100, 100}, {270, 700}, 0.1f, 0},
        {"upwards", {270, 300}, {270, 700}, 0.1f, 1},
    };
    for (const Case& c : CASES) {
        game.Press(c.from);
        game.MoveTo(c.to, c.seconds);
        game.Release();
        game.Wait(0.5f);
        EXPECT_EQ(MenuGUI().SelectedIndex(), c.tab) << c.name;
        for (int i = 0; i < 4; ++i) EXPECT_EQ(MenuGUI().TabGUIContents[size_t(i)]->IsActive, i == c.tab) << c.name;
    }
}

TEST_F(MenuFrame, BackKeyLeavesDialogThenTabThenAsksToQuitAndSaves) {
    game.Tap("TabCard");
    MenuTour::ShowDialog(DIALOG_MENU_GUI::CONFIRM_DIALOG);
    game.Wait(0.5f);
    game.Back();
    EXPECT_FALSE(MenuGUI().DialogPnl->IsDialogActive());
    EXPECT_TRUE(MenuGUI().CheckActiveTab(TAB_GUI::CARDS));
    game.Back();
    EXPECT_TRUE(MenuGUI().CheckActiveTab(TAB_GUI::START_BATTLE));
    game.Wait(0.5f);
    game.Back();
    ASSERT_TRUE(NativeDialog::IsOpen());
    // The coins change after the question has opened, so finding 4321 after the restart shows that
    // the save was made later than that.
    Player().set_coin(4321);
    game.WaitFor("NativeDialog/Yes");
    game.Tap("NativeDialog/Yes");
    EXPECT_FALSE(game.IsRunning());
    game.Restart();
    EXPECT_EQ(Player().coin(), 4321);
}

TEST_F(MenuFrame, LackingGemsLeadsToTheShop) {
    MenuTour::ShowDialog(DIALOG_MENU_GUI::CONFIRM_DIALOG);
    game.WaitFor("ConfirmYes");
    game.Tap("ConfirmYes");
    game.Wait(0.5f);
    EXPECT_TRUE(MenuGUI().CheckActiveTab(TAB_GUI::SHOP));
}

TEST_F(MenuFrame, NoOrderOfTapsLocksIt) {
    std::vector<Vec2> places = {{1700, 100}};
    MenuTour::ShowDialog(DIALOG_MENU_GUI::CONFIRM_DIALOG);
    game.Wait(0.5f);
    for (const char* name : {"ConfirmYes", "ConfirmNo"}) places.push_back(game.Place(name));
    Random random(7);
    for (int i = 0; i < 400; ++i) {
        // Of the values 0 to 5, 0 and 1 show the dialog, even over an open one, 2 presses the back
        // key, 3 taps near the left edge, and 4 and 5 tap a place. The back key is kept for an
        // open dialog, as without one it would lead towards quitting.
        const int what = random.Int(0, 6);
        const bool isAsking = MenuGUI().DialogPnl->IsDialogActive();
        if (what < 2) MenuTour::ShowDialog(DIALOG_MENU_GUI::CONFIRM_DIALOG);
        if (what == 2 && isAsking) game.Back();
        if (what == 3) game.TapAt({80, random.Real(260, 920)});
        if (what > 3 && isAsking) game.TapAt(places[size_t(random.Int(0, 3))]);
        game.Step(random.Int(0, 12));
    }
    game.Wait(0.5f);
    if (MenuGUI().DialogPnl->IsDialogActive()) game.Tap("ConfirmNo");
    game.Wait(0.5f);
    EXPECT_FALSE(MenuGUI().DialogPnl->IsActive);
    EXPECT_TRUE(game.CanTap("TabShop") || game.CanTap("TabCard"));
}

TEST_F(MenuFrame, AQuestNoticeGivesWayToWhatOpensAndComesAgainUnlessItWasRead) {
    DailyQuestController& quests = *DailyQuestController::Instance;
    const auto isInSight = [&] { return game.Find("QuestNotice") != nullptr; };
    game.Wait(4);  // the day's first one
    for (const char* opener : {"SettingBtn", "BattleLogBtn"}) {
        // One notice replaces whatever waits. Hidden by a dialog it must stay in the list, so size
        // 1 is checked while it is out of sight; the list empties after it has been shown again
        // for long enough.
        quests.listNotifyQuest.assign(1, {.value = 0, .target = 1, .maxValue = 2, .id = 1});
        game.Wait(0.2f);
        EXPECT_TRUE(isInSight()) << opener;
        game.Tap(opener);
        game.Wait(0.5f);
        EXPECT_FALSE(isInSight()) << opener;
        EXPECT_EQ(quests.listNotifyQuest.size(), 1u) << opener;
        game.Back();
        game.Wait(1);
        EXPECT_TRUE(isInSight()) << opener;
        game.Wait(3);
        EXPECT_TRUE(quests.listNotifyQuest.empty()) << opener;
    }
}

TEST_F(MenuFrame, AnotherTabDropsTheQuestNoticesThatWait) {
    DailyQuestController& quests = *DailyQuestController::Instance;
    quests.listNotifyQuest.resize(4, {.value = 0, .target = 1, .maxValue = 2, .id = 1});
    quests.needShowNotifyQuest = true;
    game.Wait(0.2f);
    game.Tap("TabCard");
    EXPECT_TRUE(quests.listNotifyQuest.empty());
    game.Wait(3);
}

TEST_F(MenuFrame, TheServersFreeCardsTakeThePlacesOfTheLastOnes) {
    using enum SOLDIER_CLASS;
    const auto heroesAfter = [](const char* first, const char* second) {
        FirebaseModuleManagerController::Instance->RemoteConfig_GC->Activate(
            {{"HeroRotation1", first}, {"HeroRotation3", second}});
        MenuController::Instance->UpdateRotationUnitsFromServer();
        std::vector<SOLDIER_CLASS> heroes;
        for (const auto& card : Player().rotationheroes()) heroes.push_back(SOLDIER_CLASS(card.soldierclass()));
        return heroes;
    };
    for (int i = 0; i < 3; ++i) Player().add_rotationheroes()->set_soldierclass(userdata::SOLDIER_CLASS(Priest));
    // Unknown names and NONE leave the old cards alone. Spaces and case do not count, and the
    // names close up: those of rotation 1 and 3 become the first and second card, and the third
    // place, so far Priest, becomes NoneClass.
    EXPECT_EQ(heroesAfter("NONE", "no such card"), (std::vector{Priest, Priest, Priest}));
    EXPECT_EQ(heroesAfter(" Giant ", "centaur"), (std::vector{Giant, Centaurus, NoneClass}));
    EXPECT_EQ(heroesAfter("centaur", "NONE"), (std::vector{Giant, Centaurus, NoneClass})) << "nothing new";
    game.Wait(0.2f);
    EXPECT_FALSE(MenuGUI().DialogPnl->IsDialogActive());
}

TEST_F(MenuFrame, FifteenMinutesAwayStartAnew) {
    // The reference does not keep the menu alive, it turns false once that is gone; so it tells a
    // menu that went on from one that was built anew. 899 seconds are just short of the fifteen
    // minutes, 900 reach them.
    const Ref<MenuController> menu = MenuController::Instance;
    game.Background(899);
    game.Wait(1);
    EXPECT_TRUE(menu);
    Player().set_coin(77);
    game.Background(900);
    WaitForMenu();
    EXPECT_FALSE(menu);
    game.ExpectText("CoinBtn", "77");
}

TEST_F(MenuFrame, CoinsCountUpWhenTheFirstPieceIsAboutToLand) {
    Player().set_coin(1200);
    Top().AnimateIconToTopPnl({960, 400}, 500, DropType::Coin, MenuTopPanelController::ApproximateLevel::Approximate);
    // The 500 are part of the 1200 already, so the label starts from 700. It still says so after
    // 0.65 seconds, has a 9 in it after 1.05 and shows 1,200 after 1.5, while the sync is asked
    // for between 1.5 and 1.75.
    Top().ProcessGainCoin(500, MenuTopPanelController::ALREADY_ADDED);
    MenuGUI().RefreshTopGUI();
    game.Wait(0.65f);
    game.ExpectText("CoinBtn", "700");
    game.Wait(0.4f);
    game.ExpectText("CoinBtn", "9");
    game.Wait(0.45f);
    game.ExpectText("CoinBtn", "1,200");
    EXPECT_FALSE(MenuGUI().IsNeedSynData);
    game.Wait(0.25f);
    EXPECT_TRUE(MenuGUI().IsNeedSynData);
}

TEST_F(MenuFrame, CountUpsWithoutPiecesStillEnd) {
    // Puts up the panel that a count-up has to take down at its end, here with no flying pieces to
    // time it.
    MenuGUI().DisplayDeActiveDialog(true);
    MenuGUI().ProcessGainGem(5);
    game.Wait(1.2f);
    EXPECT_FALSE(MenuGUI().DeActivePnl->IsActive());
    MenuGUI().DisplayDeActiveDialog(true);
    MenuGUI().ProcessGainXP(false, 1, 0, 4, 4, true);
    game.Wait(1.4f);
    EXPECT_FALSE(MenuGUI().DeActivePnl->IsActive());
}

TEST(RewardFlight, PiecesGrowWithTheAmount) {
    struct Case {
        DropType type;
        int amount, pieces;
    };
    constexpr Case CASES[] = {{DropType::Coin, 10000, 10}, {DropType::Coin, 10001, 20}, {DropType::Coin, 100000, 30},
                              {DropType::Gem, 500, 10},    {DropType::Gem, 2499, 20},   {DropType::Exp, 100, 30}};
    for (const Case& c : CASES) EXPECT_EQ(RewardFlight::PiecesFor(c.amount, c.type), c.pieces) << c.amount;
}

TEST_F(MenuFrame, RatingIsAskedForAfterEveryTenthBattleThatWentWell) {
    struct Case {
        int battles, stars, remoteRate;
        bool isRated, asks;
    };
    // A remote rate of 0 stands for the usual ten battles, 4 for every fourth, hence 12. Zero
    // battles do not count although 0 divides evenly, one star is too few, and who has rated is
    // not asked again.
    constexpr Case CASES[] = {{10, 2, 0, false, true}, {11, 2, 0, false, false}, {10, 1, 0, false, false},
                              {0, 3, 0, false, false}, {10, 3, 0, true, false},  {12, 2, 4, false, true}};
    for (const Case& c : CASES) {
        Player().set_totalwin(c.battles);
        Player().set_bonuswallbreaks(c.stars);
        Player().set_isratedgame(c.isRated);
        EXPECT_EQ(MenuEntry::TakeRatingTurn(c.remoteRate), c.asks) << c.battles << " battles, " << c.stars << " stars";
    }
    Player().set_isratedgame(true);
    PlayerData::Instance->SavePlayerData(true);
    // The record must have reached the disk first; after that, a change made by the call would
    // show as IsOnDisk being false.
    PlayerData::Instance->WaitForDisk();
    MenuEntry::TakeRatingTurn(CASES[5].remoteRate);
    EXPECT_TRUE(PlayerData::Instance->IsOnDisk()) << "who only comes into the menu changes nothing";
}

TEST_F(MenuFrame, BattlesAndLanguagesLeaveNothingBehind) {
    const char* const asked = std::getenv("MENU_ROUNDS");
    const auto round = [&](const char* language) {
        LoadingController::Instance->LoadingScene(SCENE_NAME::GAMEPLAY);
        game.Wait(1);
        LoadingController::Instance->LoadingScene(SCENE_NAME::MENU);
        WaitForMenu();
        LocalizeService::Instance->ChangeLanguage(language, LocalizeService::LanguageSelectType::CUSTOM);
        WaitForMenu();
        game.Wait(2);
        return std::tuple(World::ObjectCount(), CountTweens(), Scenes::Loaded.Count(),
                          LocalizeService::Instance->LanguageChosen.Count(),
                          PlayerData::Instance->ArenaChanged.Count());
    };
    // The first round is the measure, not the state before it, so what is created once and kept
    // does not look like a leftover. The last round is in the same language, as the number of
    // objects may depend on it.
    const auto first = round("en");
    constexpr const char* LANGUAGES[] = {"fa", "de", "kr", "fr", "ru"};
    for (int i = 0; i < (asked ? std::atoi(asked) : 5); ++i) round(LANGUAGES[i % 5]);
    EXPECT_EQ(round("en"), first);
}
}  // namespace
