// From an empty data folder to the tutorial's end, by players of every temper.
#include <gtest/gtest.h>

#include <set>

#include "Pupil.h"
#include "Script.h"
#include "Sight.h"
#include "TutorialEvents.h"
#include "battle/client/GameManagerController.h"
#include "cards/rules/Decks.h"
#include "engine/core/Random.h"
#include "foundation/TutorialSteps.h"
#include "menu/MenuController.h"
#include "profile/PlayerData.h"
#include "shop/page/ShopTabGUI.h"
#include "tutorial/battle/TutorialBattle.h"
#include "tutorial/menu/TutorialMenuController.h"
#include "tutorial/rules/TutorialProgress.h"

namespace {
using Main = TUTORIAL_MAIN_STEP;

struct WholeTutorial : testing::Test {
    WholeTutorial() {
        // Here the variable is the seed itself: 5 plays with seed 5 alone, not with 1 to 5 as in
        // the battle lessons.
        if (const char* const seed = std::getenv("TUTORIAL_SEEDS")) game.options.seed = std::stoul(seed);
        game.Start();
        Pupil::Do(game, Pupil::WaitForTask(game));  // the consent
    }

    // The main step, and the step within it.
    static std::pair<int, int> Situation() {
        // Gives null both for no lesson and for a lesson of another type; without a menu, both end
        // in the -1 below.
        const auto* const battle = dynamic_cast<TutorialBattle*>(BattleLesson::Current);
        const Ref<TutorialMenuController> menu = TutorialMenuController::Instance;
        // The 100 keeps battle steps apart from menu steps: step 3 of a battle is 103, which
        // cannot be mistaken for step 3 of a menu.
        return {TutorialProgress::MainStep(), menu     ? menu->CurrentStep()
                                              : battle ? 100 + battle->GetCurrentStep()
                                                       : -1};
    }

    // The first time that he is in each situation he misbehaves; else he does as he is asked.
    void TakeIt(const std::function<void()>& misbehave) {
        // The limit ends a tutorial that never advances. A failed ASSERT leaves only TakeIt, so
        // the test that called it goes on with its own checks.
        for (int tasks = 0; TutorialProgress::MainStep() != Main::COMPLETED; ++tasks) {
            ASSERT_LT(tasks, 400) << "in circles at step " << Situation().first << "/" << Situation().second;
            const std::string task = Pupil::WaitForTask(game);
            // The situation is recorded before he misbehaves, so on the next visit he obeys and
            // the run can come to its end. Should the misbehaviour lead to a new situation, he
            // misbehaves there too.
            if (seen.insert(Situation()).second)
                misbehave();
            else
                Pupil::Do(game, task);
        }
    }

    Driver game;
    std::set<std::pair<int, int>> seen;
};

TEST_F(WholeTutorial, WhoFollowsTheHandEndsInARealBattle) {
    TutorialEvents events;
    // Misbehaving by doing nothing: the task is merely awaited a second time and then obeyed.
    TakeIt([] {});
    // Each chest, the new cards and the upgrade were asked for.
    for (const int event : {12, 13, 14, 15, 16, 17, 18, 19})
        EXPECT_GT(std::ranges::count(events.numbers, event), 0) << event;
    EXPECT_EQ(std::ranges::count(events.numbers, 11), 3);
    game.WaitUntil([] { return bool(GameManagerController::Instance); }, "the fourth battle");
    game.Wait(8);
    EXPECT_EQ(BattleLesson::Current, nullptr);
    EXPECT_TRUE(game.CanTap("Pause"));
    EXPECT_EQ(TutorialProgress::Checkpoint(), 0);
}

TEST_F(WholeTutorial, KilledAtEveryStep) {
    TakeIt([this] {
        const int reached = TutorialProgress::MainStep();
        game.Kill();
        game.Restart();
        Pupil::WaitForTask(game);
        EXPECT_EQ(TutorialProgress::MainStep(), reached);
    });
}

TEST_F(WholeTutorial, LosingEveryBattle) {
    TakeIt([this] {
        const Ref<GameManagerController> battle = GameManagerController::Instance;
        // In the menu there is no battle to lose, and a complete one is left alone.
        if (!battle || battle->IsCompleteBattle()) return;
        battle->Exit.ForceEndGameFromMenu(0);
        game.Wait(1);
    });
}

TEST_F(WholeTutorial, TouchingEverythingElseFirst) {
    // Seeded from the options, so the same seed touches the same places again.
    Random chance(game.options.seed);
    const auto anywhere = [&] { return Vec2{chance.Real(0, 1920), chance.Real(0, 1080)}; };
    TakeIt([&] {
        for (int touch = 0; touch < 25; ++touch) game.TapAt(anywhere());
        for (int stroke = 0; stroke < 6; ++stroke) game.DragAt(anywhere(), anywhere(), 0.1f);
        game.Back();
        game.Wait(0.5f);
        // A stray touch or the Back key may have opened a question, which would stand in the way
        // of the next task.
        if (game.CanTap("Buttons/No")) game.Tap("Buttons/No");
    });
}

TEST_F(WholeTutorial, ThinkingLongerThanABattleLasts) {
    TakeIt([this] {
        if (!BattleLesson::Current || Pupil::Task(game) == "Continue") return;
        const int battle = TutorialProgress::MainStep();
        const bool isHeld = BattleLesson::Current->HoldsSquads();
        // Only a lesson that holds the squads is waited out, and 400 seconds of thought must not
        // end the battle.
        if (isHeld) game.Wait(400);
        EXPECT_EQ(TutorialProgress::MainStep(), battle);
    });
}

// Also while scenes, pages and dialogs come and go.
TEST_F(WholeTutorial, NoMomentLetsHimIntoTheShop) {
    int taps = 0;
    while (TutorialProgress::MainStep() != Main::COMPLETED) {
        ASSERT_LT(taps, 20000) << "in circles at step " << Situation().first << "/" << Situation().second;
        if (!MenuController::Instance) {
            if (const std::string task = Pupil::Task(game); !task.empty()) Pupil::Do(game, task, 0);
            game.Step(5);
            continue;
        }
        ASSERT_FALSE(ShopTabGUI::Instance->IsActive) << "at step " << Situation().first << "/" << Situation().second;
        // Seven taps in a row try a way into the shop and the eighth obeys, so the tutorial still
        // moves on. When the eighth finds no task, it tries a way in as well.
        const std::string task = ++taps % 8 == 0 ? Pupil::Task(game) : "";
        const char* const WAYS_IN[] = {"TabShop", "CoinBtn", "GemBtn"};
        if (task.empty())
            game.TapAt(Sight::Middle(*Sight::Named(WAYS_IN[taps % 3]).at(0)));
        else
            Pupil::Do(game, task, 0);
    }
}

// Who leaves a battle in its middle finds the whole menu open.
TEST_F(WholeTutorial, SpendingEverythingBetweenTheLessons) {
    Pupil::FollowUntil(game, Main::BATTLE_2);
    Script::Run(game, "restart; wait StartBattleHint; tap TabShop; wait 1; collect 32; fill_deck; purse 0 0; back");
    Pupil::FollowUntil(game, Main::COMPLETED);
}
}  // namespace
