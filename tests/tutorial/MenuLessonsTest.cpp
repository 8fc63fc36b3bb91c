/*
 * Plays the menu phases of the tutorial and its side lessons against profiles made for the
 * purpose. The function given to Pupil::StartAt shapes the profile with cards, pieces, chests or a
 * checkpoint; after that Pupil obeys what the menu asks, and the test compares the tasks, event
 * numbers, steps or profile that come of it. Side lessons are begun by hand with DisplayTutorial
 * or a script command, and the event list is cleared just before where only their own events
 * count.
 */
#include <gtest/gtest.h>

#include <set>

#include "Pupil.h"
#include "Script.h"
#include "TutorialEvents.h"
#include "cards/collection/CardTabGUIControllerNew.h"
#include "cards/collection/EquippmentSlotGUI.h"
#include "cards/collection/ScrollRectCardDesk.h"
#include "dialogs/DialogController.h"
#include "engine/ui/Image.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TutorialSteps.h"
#include "menu/MenuGUIController.h"
#include "menu/MenuLesson.h"
#include "profile/PlayerData.h"
#include "tutorial/menu/SideLessons.h"
#include "tutorial/menu/TutorialMenuController.h"
#include "tutorial/rules/TutorialProgress.h"

namespace {
using Main = TUTORIAL_MAIN_STEP;
using enum SOLDIER_RACE;
using enum SOLDIER_CLASS;

struct MenuLessonsTest : testing::Test {
    Driver game;
    TutorialEvents events;
};

TEST(MenuPhases, AskOnlyForWhatTheProfileAllows) {
    struct Case {
        const char* name;
        int phase, checkpoint;
        std::vector<CharacterSoldierKind> newCards;
        int pieces;  // of the swordman
        std::vector<int> events;
        int next;
    };
    const std::vector<CharacterSoldierKind> two = {{Orc, Axe}, {Human, Priest}};
    const std::vector<CharacterSoldierKind> four = {{Orc, Axe}, {Human, Priest}, {Human, Balloon}, {Elf, Treant}};
    // In the first row each of the two new cards gives one pair 13, 14 and the pieces give 15, 16,
    // 17. The last row unlocks four cards but shows three pairs. With checkpoint 10 or in MENU_2
    // neither cards nor pieces are asked for, and only 19 remains.
    const Case cases[] = {
        {"all of it", Main::MENU_1, 4, two, 5, {12, 13, 14, 13, 14, 15, 16, 17, 18, 19}, Main::BATTLE_2},
        {"no pieces", Main::MENU_1, 4, {{Orc, Axe}}, 0, {12, 13, 14, 18, 19}, Main::BATTLE_2},
        {"no new card", Main::MENU_1, 6, {}, 5, {12, 15, 16, 17, 18, 19}, Main::BATTLE_2},
        {"after the upgrade", Main::MENU_1, 10, two, 5, {19}, Main::BATTLE_2},
        {"no chest", Main::MENU_2, 0, two, 5, {19}, Main::BATTLE_3},
        {"a full deck", Main::MENU_3, 0, four, 5, {12, 13, 14, 13, 14, 13, 14, 18, 19}, Main::COMPLETED},
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.name);
        Driver player;
        TutorialEvents heard;
        Pupil::StartAt(player, c.phase, [&] {
            PlayerData& profile = *PlayerData::Instance;
            TutorialProgress::SetCheckpoint(c.checkpoint);
            for (const CharacterSoldierKind& card : c.newCards) profile.UnlockCharacterCardPiece(card, 1);
            if (c.pieces > 0) profile.UnlockCharacterCardPiece({Human, Swordman}, c.pieces);
        });
        Pupil::FollowUntil(player, c.next);
        EXPECT_EQ(heard.numbers, c.events);
        EXPECT_EQ(TutorialProgress::MainStep(), c.next);
        // The checkpoint counts within one phase, so it must be back at 0 once the next main step
        // is reached.
        EXPECT_EQ(TutorialProgress::Checkpoint(), 0);
    }
}

TEST_F(MenuLessonsTest, ASecondChestIsOpenedLikeTheFirst) {
    Pupil::StartAt(game, Main::MENU_1, [] {
        PlayerData& profile = *PlayerData::Instance;
        profile.CheckWinningChestTutorial();
        // The call before provides one chest; this one sets the bonus chest as well, so that two
        // slots are waiting.
        profile.SetCurrentWinningChestSlotData(profile.PlayerDataFile->bonuswinningchestitemdata());
    });
    std::vector<std::string> tasks;
    while (tasks.size() < 3) {
        const std::string task = Pupil::WaitForTask(game);
        // Dialogs are obeyed but not recorded, since only the order of the menu's own elements is
        // compared.
        if (task != "dialog") tasks.push_back(task);
        Pupil::Do(game, task);
    }
    EXPECT_EQ(tasks, (std::vector<std::string>{"ChestSlot0", "ChestSlot1", "TabCard"}));
}

TEST_F(MenuLessonsTest, TheMenuDoesNotFlashUpWhenTheChestHasClosed) {
    for (const int menu : {Main::MENU_1, Main::MENU_2}) {
        Pupil::StartAt(game, menu, [] { PlayerData::Instance->CheckWinningChestTutorial(); });
        Pupil::Do(game, Pupil::WaitForTask(game));
        game.WaitUntil([] { return DialogController::Instance->IsDialogActive(); }, "the chest");
        while (DialogController::Instance->IsDialogActive()) {
            game.Press({960, 600});
            game.Release();
            // Steps frame by frame and stops at the very frame in which the dialog closes, for the
            // dimming is to be checked right then. A fixed wait would run past a short flash.
            // After 90 frames without a close the next tap follows.
            for (int frame = 0; frame < 90 && DialogController::Instance->IsDialogActive(); ++frame) game.Step();
        }
        EXPECT_GT(TutorialMenuController::Instance->object().FindBelow("LessonDim")->Get<Image>()->Alpha(), 0.7f);
    }
}

// It begins while the tutorial's own lesson waits for the card tab, too. A new player's gift is the bomb ship's skin.
TEST(SideLessons, TheFreeSkinIsTakenFoundAndPutOn) {
    for (const bool isInDeck : {false, true}) {
        Driver game;
        Pupil::StartAt(game, Main::MENU_3, [] {
            PlayerData::Instance->UnlockCharacterCardPiece({Undead, BombShip}, 1);
        });
        ASSERT_EQ(Pupil::WaitForTask(game), "TabCard");
        if (isInDeck) Script::Run(game, "fill_deck");
        Script::Run(game, "golden_lesson; obey; obey; obey; asked");
        ASSERT_TRUE(TutorialMenu3Controller::Instance->IsInStep4());
        // Here the lesson is still asking, so the profile holds the normal skin, though the slot
        // in the deck, checked next, already shows the golden one.
        EXPECT_EQ(PlayerData::Instance->GetSoldierSkinType(Undead, BombShip), SOLDIER_SKIN_TYPE::Normal);
        if (isInDeck)
            EXPECT_EQ(CardTabGUIControllerNew::Instance->EquippmentSlots[5]->Card().SoldierSkinType,
                      SOLDIER_SKIN_TYPE::Golden);
        Pupil::FollowUntil(game, Main::BATTLE_4);
        EXPECT_EQ(TutorialProgress::MainStep(), Main::BATTLE_4);
        EXPECT_EQ(PlayerData::Instance->GetSoldierSkinType(Undead, BombShip), SOLDIER_SKIN_TYPE::Golden);
        EXPECT_EQ(GAME_SETTING::GAME_MODE, GAME_MODE::OFFLINE);
        // The lesson's end must leave no lock: after the first Back the deck can be scrolled, and
        // after the second both the shop and the fight can be tapped.
        Script::Run(game, "back; wait 1");
        EXPECT_TRUE(CardTabGUIControllerNew::Instance->EquippedScrollview->IsEnabled());
        Script::Run(game, "back; wait 1");
        EXPECT_TRUE(game.CanTap("TabShop") && game.CanTap("FightBtn"));
    }
}

TEST(SideLessons, AFreeSkinThatIsOwnedAlreadyLocksNobodyIn) {
    Driver game;
    Pupil::StartAt(game, Main::MENU_3);
    // Two tasks of the side lesson are obeyed, then the game is killed and started again, so the
    // second golden_lesson meets a profile that has the gift already.
    Script::Run(game,
                "asked; golden_lesson; asked; obey; asked; obey; asked; kill; start; asked; golden_lesson; asked");
    ASSERT_TRUE(TutorialMenu3Controller::Instance->IsInStep1());
    Script::Run(game, "obey");
    EXPECT_EQ(Pupil::WaitForTask(game), "TabCard");
    Pupil::FollowUntil(game, Main::BATTLE_4);
}

// The chest has to be paid for, or it is ready.
TEST(SideLessons, TheSinglePhaseLeadsThroughTheRealScreens) {
    for (const bool isReady : {false, true}) {
        Driver game;
        TutorialEvents events;
        Pupil::StartAt(game, Main::MENU_2, [&] {
            PlayerData& profile = *PlayerData::Instance;
            profile.UnlockCharacterCardPiece({Orc, Axe}, 1);
            profile.UnlockCharacterCardPiece({Human, Swordman}, 5);
            if (isReady) profile.CheckWinningChestTutorial();
        });
        if (!isReady) Script::Run(game, "wait 2; chest");
        Pupil::WaitForTask(game);
        events.numbers.clear();
        const auto lesson = TutorialMenu3ControllerNew::Instance;
        lesson->DisplayTutorial();
        std::set<int> steps;
        for (int tasks = 0; lesson->IsRunning(); ++tasks) {
            // A lesson that asks for the same thing for ever fails here instead of hanging the
            // test.
            ASSERT_LT(tasks, 80) << "at step " << lesson->CurrentStep();
            const std::string task = Pupil::WaitForTask(game);
            // Noted before the task is done, because doing it can already move the lesson to the
            // next step.
            steps.insert(lesson->CurrentStep());
            Pupil::Do(game, task, 0);
            game.Step();
        }
        std::set expected{1, 4, 5, 6, 7, 8, 9, 10, 11, 12};
        if (!isReady) expected.insert(2);  // which opens it, so that step 3 is over at once
        EXPECT_EQ(steps, expected);
        EXPECT_EQ(TutorialProgress::MainStep(), Main::BATTLE_2) << "before the fade is over";
        // One element with the value 3, not three elements: the braces give the vector's contents.
        EXPECT_EQ(events.numbers, std::vector{3});
    }
}

TEST_F(MenuLessonsTest, TheUpgradeLessonLeadsToTheThirdBattle) {
    Pupil::StartAt(game, Main::MENU_2, [] { PlayerData::Instance->UnlockCharacterCardPiece({Human, Swordman}, 5); });
    Pupil::WaitForTask(game);
    events.numbers.clear();
    TutorialMenu2Controller::Instance->DisplayTutorial();
    Pupil::FollowUntil(game, Main::BATTLE_3);
    EXPECT_EQ(events.numbers, (std::vector{26, 27, 28, 29}));
    EXPECT_EQ(PlayerData::Instance->GetCard(Human, Swordman).CardUpgradeLevel, 2);
    EXPECT_EQ(GAME_SETTING::GAME_MODE, GAME_MODE::OFFLINE);
    EXPECT_FALSE(MenuLesson::Instance->IsLeading());
}

TEST_F(MenuLessonsTest, NoSideLessonStartsWhenItsTimeIsPast) {
    Script::Run(game, "menu");
    for (const Ref<StepLesson>& lesson : TutorialMenuController::Instance->object().GetAll<StepLesson>()) {
        lesson->DisplayTutorial();
        // Checked after each call, so that no later lesson can hide one that began to lead.
        EXPECT_FALSE(MenuLesson::Instance->IsLeading());
    }
}

TEST_F(MenuLessonsTest, WhoIsLedAwayFromTheElementIsNotLockedIn) {
    Pupil::StartAt(game, Main::MENU_2);
    ASSERT_EQ(Pupil::WaitForTask(game), "FightBtn");
    // Called directly, because the lesson keeps the shop's tab from being tapped.
    MenuGUI().SelectShopTab();  // as a notice of missing gems does
    game.Wait(4);
    game.Tap("TabBattle");
    EXPECT_EQ(Pupil::WaitForTask(game), "FightBtn");
    EXPECT_FALSE(game.CanTap("TabShop"));
}

TEST_F(MenuLessonsTest, AHiddenLessonFreesTheMenuAndCanBeBegunAgain) {
    Pupil::StartAt(game, Main::MENU_3);
    Pupil::WaitForTask(game);
    TutorialMenuController::Instance->HideTutorial();
    game.Wait(0.3f);
    EXPECT_TRUE(game.CanTap("TabShop"));
    TutorialMenuController::Instance->DelaySetStep1();
    EXPECT_EQ(Pupil::WaitForTask(game), "TabCard");
}

TEST_F(MenuLessonsTest, AMenuBeforeTheFirstBattleLeadsThere) {
    Pupil::StartAt(game, Main::BATTLE_1);
    // Forces the menu scene although the first battle is still due. The menu itself must lead on
    // to the battle, where a drag is the first task.
    Script::Run(game, "scene Menu");
    EXPECT_EQ(Pupil::WaitForTask(game), "drag");
    EXPECT_EQ(events.numbers, (std::vector{1, 2}));
}
}  // namespace
