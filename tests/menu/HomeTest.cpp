/*
 * Plays the menu's home page through a driven game and checks what the profile, the dialogs and
 * the texts on screen show: searches, payouts, chests, side panels, arenas and books. A test
 * starts in the menu, lays its case into the profile, taps and waits, then looks. For a payout,
 * LeavePending writes the winnings and StartUpdateCoroutine has the page pay them in stages, so
 * the waited seconds pick the stage that is looked at; a change of pace there moves many of these
 * checks. The helpers look up their singletons at each call, so they stay usable after a restart.
 */
#include <gtest/gtest.h>

#include <set>

#include "../app/audio/Heard.h"
#include "MenuTour.h"
#include "app/loading/LoadingController.h"
#include "battle/client/GameManagerController.h"
#include "battle/hud/BattleLesson.h"
#include "cards/rules/Decks.h"
#include "dialogs/DialogController.h"
#include "dialogs/DialogQueueManagerController.h"
#include "engine/core/Random.h"
#include "engine/draw/Group.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TimeService.h"
#include "foundation/TutorialSteps.h"
#include "menu/Matchmaking.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/home/MapContentManager.h"
#include "menu/home/MapContentSlot.h"
#include "menu/home/StarChestPanel.h"
#include "menu/home/StartBattleTabGUINew.h"
#include "menu/rules/DailyChests.h"
#include "menu/rules/Payout.h"
#include "menu/rules/WinningChest.h"
#include "profile/ChangeProfile.h"

namespace {
using enum DIALOG_MENU_GUI;

struct HomePage : testing::Test {
    HomePage() { MenuTour::StartInMenu(game); }
    static userdata::SavedPlayerData& Player() { return ChangeProfile(); }
    static StartBattleTabGUINew& Page() { return *StartBattleTabGUINew::Instance; }
    static bool IsInFront(DIALOG_MENU_GUI id) { return DialogController::Instance->CheckIDialogActive(id); }
    static bool IsLoading() { return LoadingController::Instance->IsOverlayActive(); }
    static int Chests() {
        return int(std::ranges::count_if(Player().currentwinningchestitems(), [](auto& c) { return c.state() != 0; }));
    }
    // The highest count of a single card, not the sum: a battle that is counted once gives 1, one
    // that is counted twice gives 2, whatever the size of the deck.
    static int Picks() {
        int picks = 0;
        for (const auto& card : PlayerData::Instance->GetMostPickSoldiers())
            picks = std::max(picks, int(card.totalpicktobattle()));
        return picks;
    }
    // Overwrites what was pending and asks for a winning chest as well, which is why tests find
    // one more chest after the payout though no argument names it.
    static void LeavePending(int trophies, int coins, int stars) {
        Player().set_bonustrophy(trophies);
        Player().set_bonuscoin(coins);
        Player().set_bonuswallbreaks(stars);
        PlayerData::Instance->CheckWinningChestReward();
    }
    static void FillChestSlots() {
        // Each turn makes a chest pending and places it. The loop ends only when the slots report
        // that they are full, so PlaceChest has to fill them bit by bit.
        while (!PlayerData::Instance->IsCurrentWinningChestSlotsFull()) {
            PlayerData::Instance->CheckWinningChestReward();
            Payout::PlaceChest();
        }
    }
    // The wait lets dialogs open or close. Tests that look at the middle of a change pass a
    // shorter one.
    void Tap(const std::string& target, float seconds = 0.6f) {
        game.Tap(target);
        game.Wait(seconds);
    }
    void Back() {
        game.Back();
        game.Wait(0.6f);
    }
    Driver game;
};

TEST_F(HomePage, AClockThatGoesBackLengthensNoChest) {
    FillChestSlots();
    game.Quit();
    game.Restart();
    game.Wait(3);
    const WinningChest chest(0, Random::Shared());
    const int price = chest.Price();
    game.MoveCalendar(-TimeService::DAY_SECONDS);
    game.Step();
    // With the clock a day back, a plain difference of times would add 24 hours to the wait. It
    // may not exceed the chest's full time, nor may the price rise by more than 1.
    EXPECT_LE(chest.GetRemainTime(-1), chest.GetTimeWating());
    EXPECT_LE(chest.Price(), price + 1);
}

// ---- into a battle ----

TEST_F(HomePage, ADeckThatNoBattleTakesIsToldAndNothingIsSearched) {
    // A handle on the deck's first place, not a copy: writing to it below changes the deck itself.
    // The card must therefore be read out first, to be put back later.
    const auto slot = EQUIPPMENT_SLOTS::SOLDIER_RACES[Decks::ActiveIndex()][0];
    const SOLDIER_RACE race = slot;
    slot = SOLDIER_RACE(7);
    game.Tap("FightBtn");
    game.WaitFor("NativeDialog/Yes");
    game.ExpectText("NativeDialog", "cannot fight");
    EXPECT_FALSE(IsLoading());
    game.Tap("NativeDialog/Yes");
    slot = race;
    game.Wait(1);
    game.Tap("FightBtn");
    game.WaitUntil([] { return bool(GameManagerController::Instance); }, "the battle");
}

TEST_F(HomePage, ASearchThatFindsNobodyEndsAgainstAnAIAndCountsOnce) {
    // Taken before the first tap, because the second must land on the same place even when the
    // dialog already covers the button.
    const Vec2 button = game.Place("FightBtn");
    game.TapAt(button);
    game.TapAt(button);
    game.Wait(0.6f);
    Tap("CancelSearchBtn");
    EXPECT_FALSE(DialogController::Instance->IsDialogActive()) << "a double tap opens it once";
    Tap("FightBtn");
    game.WaitUntil(IsLoading, "the battle's loading screen", 6);
    EXPECT_EQ(Picks(), 1);
    game.WaitUntil([] { return bool(GameManagerController::Instance); }, "the battle");
    EXPECT_EQ(GAME_SETTING::GAME_MODE, GAME_MODE::OFFLINE);
    EXPECT_FALSE(PLAYER_SCENE_DATA::IS_PLAY_WITHOUT_REWARD);
}

TEST_F(HomePage, ButtonAndBackKeyEndEitherKindOfSearch) {
    for (const bool isOnline : {false, true})
        for (const bool byKey : {false, true}) {
            game.Tap("FightBtn");
            isOnline ? Matchmaking::Instance->ConnectToServer()
                     : Matchmaking::Instance->ConnectToServerToPlayOffline(3, 3);
            game.Wait(0.6f);
            ASSERT_TRUE(IsInFront(SEARCH_BATTLE_DIALOG));
            byKey ? Back() : Tap("CancelSearchBtn");
            // Longer than the 6 seconds in which a search that nobody ends must reach the loading
            // screen, so one that merely looked cancelled would show itself here.
            game.Wait(7);
            ASSERT_FALSE(IsLoading() || !MenuController::Instance) << isOnline << byKey;
            EXPECT_TRUE(DialogQueueManagerController::IsFree());
        }
}

TEST_F(HomePage, AMatchThatIsFoundCannotBeCancelledAndAnAIStandsInForAHostWhoNeverLeads) {
    game.Tap("FightBtn");
    Matchmaking::Instance->ConnectToServer();
    game.Wait(0.6f);
    Matchmaking::Instance->CancelFindingOnlineMatch();  // nobody is there to answer
    // The match arrives while the wish to cancel is still unanswered, and it wins: from here on
    // the back key has no effect.
    Matchmaking::Instance->OnMatchFound(true);
    Back();
    EXPECT_TRUE(IsInFront(SEARCH_BATTLE_DIALOG));
    game.WaitUntil(IsLoading, "the battle's loading screen", 10);
    EXPECT_TRUE(GAME_SETTING::IS_FAKE_ONLINE);
    EXPECT_EQ(Picks(), 1);
}

TEST_F(HomePage, WhoSearchesCanReadThatAnOpponentWasFound) {
    Tap("FightBtn");
    Matchmaking::Instance->CancelFindingOnlineMatch();
    Matchmaking::Instance->PlayOfflineMode(true);
    // The words stay about half a second: they are still there after 0.45 s, and 0.1 s later the
    // loading screen has come.
    game.Wait(0.45f);
    EXPECT_TRUE(game.Find("MatchFound"));
    EXPECT_FALSE(IsLoading());
    game.Wait(0.1f);
    EXPECT_TRUE(IsLoading());
}

TEST_F(HomePage, TheMenuIsNotSeenBetweenANewRankAndANewArena) {
    LeavePending(320, 0, 0);
    Page().StartUpdateCoroutine();
    game.WaitFor("SkipBtn");
    game.Wait(1);
    game.Tap("SkipBtn");
    for (int frame = 0; frame < 60; ++frame, game.Step()) {
        // The share of the menu that shines through both dialogs. With both at alpha 0.8 it is 0.2
        // * 0.2 = 0.04 and passes; one alone at 0.9 leaves 0.1 and fails. A dialog that is
        // inactive hides nothing.
        float seen = 1;
        for (const DIALOG_MENU_GUI id : {RANK_UP, ARENA_INFO})
            if (const auto hall = DialogController::Instance->GetDialogByID(id); hall->object().IsActive())
                seen *= 1 - hall->CanvasGroupComponent->alpha;
        ASSERT_LT(seen, 0.05f) << "frame " << frame;
    }
    EXPECT_TRUE(IsInFront(ARENA_INFO));
}

TEST_F(HomePage, EachWarningComesOnce) {
    FillChestSlots();
    Player().set_currentwinningchestrewardthisday(20);
    // The order matters: the day's limit is told first, the full slots at the next tap. A no is
    // enough to have been warned, so the third tap searches.
    for (const char* warning : {"Enough for today", "Chests full"}) {
        Tap("FightBtn");
        game.ExpectText("ConfirmDialog", warning);
        Tap("ConfirmNo");
    }
    Tap("FightBtn");
    EXPECT_TRUE(IsInFront(SEARCH_BATTLE_DIALOG));
}

TEST_F(HomePage, YesToTheFirstWarningSkipsTheSecond) {
    FillChestSlots();
    Player().set_currentwinningchestrewardthisday(20);
    Tap("FightBtn");
    Tap("ConfirmYes", 1);
    EXPECT_TRUE(IsInFront(SEARCH_BATTLE_DIALOG));
    Tap("CancelSearchBtn");
    EXPECT_TRUE(game.CanTap("FightBtn"));
}

TEST_F(HomePage, BeginnersMeetTheAIAtOnce) {
    Player().set_currenttutorialstep(TUTORIAL_MAIN_STEP::BATTLE_5);
    Tap("FightBtn", 0.05f);
    EXPECT_TRUE(IsLoading());
    EXPECT_FALSE(GAME_SETTING::IS_FAKE_ONLINE);
}

TEST_F(HomePage, TheUncheckedSearchIsForNoRewardAndThePagesOwnButtonEndsIt) {
    FillChestSlots();
    PLAYER_SCENE_DATA::setup.mode = GAME_MODE::REPLAY;
    Page().OnBtnStartBattleOnlinePressedWithoutCheckStamina();
    EXPECT_TRUE(PLAYER_SCENE_DATA::IS_PLAY_WITHOUT_REWARD);
    EXPECT_NE(GAME_SETTING::GAME_MODE, GAME_MODE::REPLAY);
    Page().OnBtnCancelSearchingTouch();
    EXPECT_TRUE(Matchmaking::Instance->IsSearchingBattle()) << "not while that button is hidden";

    Page().object().FindBelow("PageCancelBtn")->SetActive(true);
    Page().OnBtnCancelSearchingTouch();
    game.Wait(8);
    ASSERT_FALSE(IsLoading() || !MenuController::Instance);
    EXPECT_FALSE(game.Find("PageCancelBtn"));

    // The offline button must take back the flag for no reward that the search above has set.
    Page().OnBtnStartBattleOfflinePressed();
    EXPECT_TRUE(IsLoading());
    EXPECT_FALSE(PLAYER_SCENE_DATA::IS_PLAY_WITHOUT_REWARD || GAME_SETTING::IS_FAKE_ONLINE);
}

TEST_F(HomePage, ANewArenaIsPlayedFirstThenAnyThatWasReached) {
    using BattleEntry::Kind;
    PlayerData::Instance->SetCurrentMap(MINI_MAP::MARSH);
    Random chance;
    const auto arenasOf = [&](Kind kind, bool isNew) {
        std::set<int> seen;
        Player().set_hasnewunlockedmap(isNew);
        // Preparing a ranked battle uses up the mark of a new arena, so one draw is made with it;
        // without it, 50 draws give each of the three arenas its chance.
        for (int i = 0; i < (isNew ? 1 : 50); ++i) {
            const BattleSetup battle = BattleEntry::Prepare(kind, chance);
            EXPECT_EQ(battle.isWithoutReward, kind == Kind::Training);
            EXPECT_EQ(battle.isTraining, kind == Kind::Training);
            seen.insert(int(battle.arena));
        }
        return seen;
    };
    // Repeated because one draw could hit arena 2 by luck; ten in a row from three equally likely
    // arenas would do so once in 59,049 times.
    for (int i = 0; i < 10; ++i) EXPECT_EQ(arenasOf(Kind::Ranked, true), std::set{2});
    EXPECT_FALSE(Player().hasnewunlockedmap());
    EXPECT_EQ(arenasOf(Kind::Training, false), std::set{2});
    EXPECT_EQ(arenasOf(Kind::Ranked, false), (std::set{0, 1, 2}));
}

// ---- the payout ----

TEST_F(HomePage, PaysOneKindASecondAndWaitsForTheNewRank) {
    const int coins = Player().coin();
    LeavePending(200, 30, 3);
    Page().StartUpdateCoroutine();
    game.Wait(3.5f);
    // The rank dialog holds up the rest: the trophies are paid, the coins wait until it is
    // skipped. From then on coins, stars and the chest follow one after another.
    ASSERT_TRUE(IsInFront(RANK_UP));
    EXPECT_EQ(Player().trophyexp(), 200);
    EXPECT_EQ(Player().coin(), coins);

    Tap("SkipBtn", 1);
    EXPECT_EQ(Player().coin(), coins + 30);
    EXPECT_EQ(StarChest::Stars(), 0);
    game.Wait(1);
    EXPECT_EQ(StarChest::Stars(), 3);
    EXPECT_EQ(Chests(), 0);
    game.Wait(4);
    EXPECT_EQ(Chests(), 1);
    game.ExpectText("StarChest", "3/12");
    game.ExpectText("RankCard", "200");
    game.ExpectText("CoinBtn", "1,030");
}

TEST_F(HomePage, WhoLeavesDuringThePayoutFindsItAllInPlace) {
    struct Case {
        // What he taps to leave, the slot in which the chest must lie, and the stars. The second
        // case builds on the first: 3 + 3 stars, and the next slot.
        const char *away, *slot, *stars;
    };
    constexpr Case CASES[] = {{"TabShop", "ChestSlot0", "3/12"}, {"RankingBtn", "ChestSlot1", "6/12"}};
    for (const Case& c : CASES) {
        LeavePending(0, 0, 3);
        Page().StartUpdateCoroutine();
        game.Wait(1.5f);
        Tap(c.away, 5);
        Back();
        game.ExpectText("StarChest", c.stars);
        EXPECT_EQ(game.TextOf(c.slot).find("Win a battle"), std::string::npos) << c.away;
    }
}

TEST_F(HomePage, NoCoinsFlyOverADialog) {
    LeavePending(0, 30, 0);
    Page().StartUpdateCoroutine();
    Tap("SettingBtn", 1);
    // Stops at the first frame in which the text differs, and that must be the full sum: coins
    // counted one by one would show a smaller one first. With no change in 300 frames the check
    // below fails too.
    for (int frame = 0; frame < 300 && game.TextOf("CoinBtn") == "1,000"; ++frame) game.Wait(1 / 60.0f);
    game.ExpectText("CoinBtn", "1,030");  // at once: those that fly are counted one by one
}

TEST_F(HomePage, TheLastStarOpensTheStarChest) {
    StarChest::AddStars(10);
    Page().starChest->Refresh();
    LeavePending(0, 0, 3);
    Page().StartUpdateCoroutine();
    game.Wait(2.5f);
    // 10 + 3 is cut to 12 and already stands in the profile, while the panel keeps the old count
    // until the stars have flown in.
    EXPECT_TRUE(StarChest::IsFull());
    EXPECT_FALSE(game.Find("StarChest/Badge")) << "the stars have not come yet";
    game.ExpectText("StarChest", "10/12");
    game.Wait(3.5f);
    EXPECT_TRUE(game.Find("StarChest/Badge"));
    game.ExpectText("StarChest", "12/12");
}

TEST_F(HomePage, TheStarsOfATenthBattleAskForARating) {
    Player().set_totalwin(10);
    for (const int stars : {1, 2}) {
        // Set by hand, without LeavePending, so no chest is asked for here. The question is due
        // between the fourth and the fifth second, and just in the round with 2 stars.
        Player().set_bonuswallbreaks(stars);
        Page().StartUpdateCoroutine();
        game.Wait(4);
        EXPECT_FALSE(DialogController::Instance->IsDialogActive()) << "before the stars have landed";
        game.Wait(1);
        EXPECT_EQ(IsInFront(RATING_DIALOG), stars == 2);
    }
    EXPECT_EQ(StarChest::Stars(), 3);
}

TEST_F(HomePage, TheLevelPanelFollowsTheProfile) {
    Player().set_levelxp(3);
    game.Step();
    game.ExpectText("RankCard/Level", "3/8");
}

TEST_F(HomePage, ATapBesideTheDaysTipClosesItAndStillArrives) {
    Tap("ChestDayBtn");
    ASSERT_TRUE(game.Find("DayTip"));
    game.TapAt(game.Place("RankCard"));
    game.Wait(0.6f);
    EXPECT_TRUE(IsInFront(PROFILE_DIALOG));
    Back();
    EXPECT_FALSE(game.Find("DayTip"));
}

TEST_F(HomePage, AGameKilledAtAnyMomentPaysOnce) {
    int rounds = 0;
    for (const float seconds : {0.05f, 1.1f, 2.1f, 5.3f}) {
        const int coins = Player().coin();
        LeavePending(1, 30, 1);
        // The pending sums must be saved before the kill, or the restarted game would have nothing
        // to pay.
        PlayerData::Instance->SavePlayerData(true);
        Page().StartUpdateCoroutine();
        game.Wait(seconds);
        game.Kill();
        game.Restart();
        game.Wait(6);
        ++rounds;
        // A round adds 1 trophy, 1 star and 1 chest, so each of these totals equals the rounds.
        // Paying twice would give rounds + 1, losing a payment rounds - 1.
        EXPECT_EQ(Player().trophyexp(), rounds) << seconds;
        EXPECT_EQ(Player().coin(), coins + 30) << seconds;
        EXPECT_EQ(StarChest::Stars(), rounds) << seconds;
        EXPECT_EQ(Player().numbreakwall(), rounds) << seconds;
        EXPECT_EQ(Chests(), rounds) << seconds;
    }
}

TEST_F(HomePage, TrainingSkipsNoLesson) {
    Player().set_currenttutorialstep(TUTORIAL_MAIN_STEP::BATTLE_2);
    game.Tap("TrainingBtn");
    game.WaitUntil([] { return BattleLesson::Current != nullptr; }, "the lesson");
}

// Like a friends' duel, a training is without rewards; the player who is taken over from another device may be new.
TEST_F(HomePage, ANewPlayersLessonsHaveTheirRewardsAfterATraining) {
    Tap("TrainingBtn");
    game.WaitUntil([] { return bool(GameManagerController::Instance); }, "the training");
    EXPECT_TRUE(Game().Setup.isWithoutReward && Game().Setup.isTraining);
    // The profile is reset while the training still runs. The lesson that follows needs a setup of
    // its own, not the one without rewards that the training leaves.
    PlayerData::Instance->ResetPlayerData();
    game.WaitUntil([] { return BattleLesson::Current != nullptr; }, "the first lesson");
    EXPECT_FALSE(Game().Setup.isWithoutReward || Game().Setup.isTraining);
}

TEST_F(HomePage, WhoHurriesIntoTheNextBattleLosesNothing) {
    const int coins = Player().coin();
    LeavePending(0, 30, 2);
    // No payout was started here: leaving for a battle must settle everything at once, within 0.05
    // s.
    Tap("TrainingBtn", 0.05f);
    EXPECT_EQ(Player().coin(), coins + 30);
    EXPECT_EQ(StarChest::Stars(), 2);
    EXPECT_EQ(Chests(), 1);
}

TEST_F(HomePage, StarsFillTheChestUpToItsBrimAndTheDaysLimit) {
    struct Case {
        // Stars in the chest before, chests already opened today, stars won, stars that fit and
        // stars after. Brim: 11 + 3 stops at 12, so 1 fits. Used up: after 3 opened chests none
        // fits, though the chest is empty.
        const char* name;
        int before, opened, won, fitting, after;
    };
    constexpr Case CASES[] = {
        {"room", 4, 0, 3, 3, 7}, {"brim", 11, 0, 3, 1, 12}, {"full", 12, 0, 2, 0, 12}, {"used up", 0, 3, 2, 0, 0}};
    for (const Case& c : CASES) {
        const int castles = Player().numbreakcastle();
        Player().set_breakwallchestcurrentstep(c.before);
        Player().set_breakwallchestrewardedcount(c.opened);
        Player().set_bonuswallbreaks(c.won);
        EXPECT_EQ(Payout::PayStars().fitting, c.fitting) << c.name;
        EXPECT_EQ(StarChest::Stars(), c.after) << c.name;
        EXPECT_EQ(Player().numbreakcastle(), castles + 1) << c.name;
    }
}

TEST_F(HomePage, TheStarChestOpensOnceAndOnlyWhenFull) {
    Random chance;
    StarChest::AddStars(11);
    EXPECT_FALSE(StarChest::Open(chance));
    StarChest::AddStars(1);
    EXPECT_TRUE(StarChest::Open(chance));
    EXPECT_FALSE(StarChest::Open(chance));
    EXPECT_EQ(Player().breakwallchestrewardedcount(), 1);
}

TEST_F(HomePage, BothKindsOfChestsComeBackAtMidnight) {
    // Above the day's 20 on purpose: 20 - 23 would show as a negative number, which the look for a
    // minus sign rules out.
    Player().set_currentwinningchestrewardthisday(23);
    Player().set_breakwallchestrewardedcount(3);
    Tap("TabCard");
    Tap("TabBattle", 2);
    game.ExpectText("DayWait", "13h 59m");
    game.ExpectText("StarChest", "13h 59m");
    EXPECT_EQ(game.TextOf("ChestDayBtn").find('-'), std::string::npos);
    game.MoveCalendar(14 * 3600);
    game.Wait(1.5f);
    EXPECT_FALSE(game.Find("DayWait"));
    game.ExpectText("StarChest", "0/12");

    Player().set_currentwinningchestrewardthisday(1);
    Tap("TabCard");
    Tap("TabBattle", 2);
    game.ExpectText("ChestDayBtn", "19");
    game.MoveCalendar(24 * 3600);
    game.Wait(1.5f);
    game.ExpectText("ChestDayBtn", "20");
}

// ---- side panels ----

TEST_F(HomePage, AChestsLastSecondsAreHeard) {
    constexpr auto TICKS = &AudioClipDefines::EFFECT_TIME_COUTNING;
    FillChestSlots();
    Tap("TabShop");
    Tap("TabBattle", 2);
    WinningChest chest(PlayerData::Instance->GetWinningChestSlotsCountdownIndex(), Random::Shared());
    EXPECT_FALSE(IsHeard(TICKS));
    userdata::WinningChestItemData record = chest.Record();
    // Moves the start so that 4 seconds remain: with 3600 left it goes back by 3596. record is a
    // copy and has to be written back below.
    record.set_timestartdeploy(record.timestartdeploy() - chest.SecondsToReady() + 4);
    *Player().mutable_currentwinningchestitems(PlayerData::Instance->GetWinningChestSlotsCountdownIndex()) = record;
    // About 2.8 seconds are left after this; the next wait takes the total to 5.2 and past the
    // end, when the ticking must have stopped.
    game.Wait(1.2f);
    EXPECT_TRUE(IsHeard(TICKS));
    game.Wait(4);
    EXPECT_TRUE(chest.IsReady());
    EXPECT_FALSE(IsHeard(TICKS));
}

TEST_F(HomePage, BackKeyAndAnotherTabCloseASidePanelAndThePayoutGoesOn) {
    const int coins = Player().coin();
    LeavePending(1, 30, 0);
    Page().StartUpdateCoroutine();
    Tap("DailyQuestBtn", 0.1f);
    EXPECT_FALSE(game.CanTap("FightBtn"));
    Back();
    game.Wait(1);
    EXPECT_TRUE(game.CanTap("FightBtn"));
    EXPECT_EQ(Player().coin(), coins + 30);

    Tap("DailyQuestBtn", 0.1f);
    Tap("TabCard");
    Tap("TabBattle");
    EXPECT_TRUE(game.CanTap("FightBtn"));
    EXPECT_FALSE(Page().SidePanel(StartBattleContentID::DAILY_QUEST)->IsActive);
}

// ---- arenas and books ----

TEST_F(HomePage, TheStripShowsTheUnlockedArenasAndNotesTheOneInView) {
    PlayerData::Instance->SetCurrentMap(MINI_MAP::MARSH);
    PlayerData::Instance->AddNewMap(MINI_MAP::HOLLY);
    Page().RefreshMap();
    game.Wait(1);
    const auto alphaOf = [](int arena) {
        return Page().MapSlotManager_GC->MapSlots[size_t(arena)]->Get<Group>()->alpha;
    };
    EXPECT_EQ(Player().selectedminimap(), 2);
    EXPECT_EQ(alphaOf(2), 1);
    EXPECT_EQ(alphaOf(0), 0);
    game.DragAt({700, 600}, {1300, 600});
    game.Wait(1);
    EXPECT_EQ(Player().selectedminimap(), 0);
    EXPECT_EQ(alphaOf(0), 1);
    Tap("ArenaGrassland/Island");
    EXPECT_TRUE(IsInFront(ARENA_INFO));
}

TEST_F(HomePage, TheArenaDialogTurnsToTheArenaThatWasReached) {
    PlayerData::Instance->AddTrophyExp(300, true);
    game.Wait(1.5f);
    EXPECT_NEAR(game.Place("ArenaInfoPage#2").x, 960, 1);
    game.ExpectText("ArenaInfoPage#2", "Your new arena");
    EXPECT_TRUE(IsHeard(&AudioClipDefines::EFFECT_UNLOCK_NEW_UNIT));
    EXPECT_TRUE(game.Find("ArenaInfoPage#2/Sky/Glory"));
    game.ExpectText("Greeting/Name", "FROZEN ISLAND");
    EXPECT_FALSE(game.CanTap("CloseArenaInfo"));
    game.Wait(2);
    EXPECT_FALSE(game.Find("Greeting"));
    EXPECT_TRUE(game.CanTap("CloseArenaInfo"));
    game.ExpectText("ArenaInfoPage#2", "Ironcopter");
    Back();

    // 300 - 20 = 280 falls back to arena 1, and 20 more reach arena 2 again. Both get the plain
    // words, since the glory is for a first arrival.
    for (const int trophies : {-20, 20}) {  // down, and back to where he was welcomed before
        PlayerData::Instance->AddTrophyExp(trophies, true);
        game.Wait(1.5f);
        const std::string page = trophies < 0 ? "ArenaInfoPage#1" : "ArenaInfoPage#2";
        game.ExpectText(page, "You now fight here");
        EXPECT_FALSE(game.Find(page + "/Sky/Glory"));
        Back();
    }
}

TEST_F(HomePage, TheTrophiesOfABattleFlyInAndAreCounted) {
    LeavePending(30, 0, 0);
    Page().StartUpdateCoroutine();
    game.WaitFor("FlyingTrophy");
    game.ExpectText("RankCard/Score", "0");
    game.Wait(2.5f);
    EXPECT_FALSE(game.Find("FlyingTrophy"));
    game.ExpectText("RankCard/Score", "30");
}

TEST_F(HomePage, TheSearchShowsTheArenaOfTheComingBattle) {
    PlayerData::Instance->SetCurrentMap(MINI_MAP::MARSH);
    // The mark of a new arena settles that the battle will be in the marsh; without it the arena
    // would be drawn by chance and the test could not name it.
    Player().set_hasnewunlockedmap(true);
    Tap("FightBtn");
    EXPECT_TRUE(game.Find("SearchArena/ArenaMarsh"));
    EXPECT_FALSE(game.Find("SearchArena/ArenaGrassland"));
}

TEST_F(HomePage, ASearchThatIsLeftWhileItsIslandRisesLeavesTheNextOneItsIsland) {
    std::vector<Vec2> places;
    // The second search is left after 0.2 seconds, while its island is still on the way up. If the
    // broken rise left it displaced, the third island would stand elsewhere than the first.
    for (const float seconds : {1.0f, 0.2f, 1.0f}) {
        Tap("FightBtn", seconds);
        places.push_back(game.Place("SearchArena/ArenaGrassland"));
        Back();
    }
    EXPECT_LT(Distance(places.front(), places.back()), 1);
}

TEST_F(HomePage, ABookIsChosenKeptAndDroppedWhenNoneIsLeft) {
    EXPECT_FALSE(game.Find("TomeBtn")) << "it would have nothing to show";
    PlayerData::Instance->AddTrophyTomeBook(TROPHY_TOME_BOOK::TrophyLevel3, 1);
    game.Step();
    Tap("TomeBtn");
    // A tap on the chosen book gives it up again (-1), so three taps end with it chosen, which the
    // restart must keep.
    for (const int choice : {2, -1, 2}) {
        Tap("Tome3", 0.1f);
        EXPECT_EQ(Player().prevusetrophytomebook(), choice);
    }
    Back();
    EXPECT_TRUE(game.CanTap("FightBtn"));
    game.Restart();
    game.Wait(1);
    game.ExpectText("TomeBtn", "+10");
    // Takes away the only copy. The choice is looked at after another restart, by which time it
    // must have been dropped.
    PlayerData::Instance->AddTrophyTomeBook(TROPHY_TOME_BOOK::TrophyLevel3, -1);
    game.Restart();
    game.Wait(1);
    EXPECT_EQ(Player().prevusetrophytomebook(), -1);
}

}  // namespace
