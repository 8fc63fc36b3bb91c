/*
 * Plays the tutorial battles in a driven game and checks what their lessons allow, refuse and
 * send. A test sets the main step with Pupil::StartAt, waits until the lesson asks for a task, and
 * then obeys it or does something else. The static helpers look up the running lesson, the home
 * kingdom and the hand afresh at each call, so they work again after another StartAt. The event
 * numbers gather in one list for the whole test, so a test that compares them battle by battle
 * clears it in between.
 */
#include <gtest/gtest.h>

#include "../app/audio/Heard.h"
#include "Pupil.h"
#include "TutorialEvents.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientTeamSoldier.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/GUISlotManager.h"
#include "cards/rules/Decks.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TutorialSteps.h"
#include "tutorial/battle/TutorialGameplayBattle2Controller.h"
#include "tutorial/battle/TutorialGameplayController.h"
#include "tutorial/rules/TutorialProgress.h"

namespace {
using Main = TUTORIAL_MAIN_STEP;

struct BattleLessons : testing::Test {
    // The cast to a reference throws std::bad_cast when the current lesson is of another type.
    // Current must not be null, so this is only for a running lesson battle.
    static TutorialBattle& Lesson() { return dynamic_cast<TutorialBattle&>(*BattleLesson::Current); }
    static ClientKingdom& Home() { return *GameManagerController::Instance->Client_GC->HomeKingdom(); }
    // Throws instead of giving some default place, because a press on the wrong spot would make
    // later checks pass or fail by chance. Of two slots with the same class the first counts.
    static Vec2 PlaceOf(SOLDIER_CLASS card) {
        for (const Ref<GUISlot>& slot : TutorialBattle::Hand().CurrentSlots)
            if (slot->Info().SoldierClass == card) return slot->transform().Position().xy();
        throw Driver::Failure("the card is not in the hand");
    }
    void Obey(int tasks = 1) {
        while (tasks-- > 0) Pupil::Do(game, Pupil::WaitForTask(game));
    }

    Driver game;
    // Declared after the Driver, so it is built later and destroyed earlier: what is logged while
    // the Driver is being built is not gathered.
    TutorialEvents events;
};

TEST_F(BattleLessons, WhoFollowsTheHandTakesEveryStepAndWins) {
    struct Case {
        int battle;
        std::vector<int> events;  // repeats count once
    };
    const Case cases[] = {{Main::BATTLE_1, {2, 3, 4, 5, 6, 7, 8}},
                          {Main::BATTLE_2, {4, 20, 21, 22, 23, 24, 25}},
                          {Main::BATTLE_3, {31, 30, 32, 33, 34, 35, 36, 37, 38}}};
    // Unset, only seed 1 is played; with the value 5 the seeds 1 to 5 follow one another. A value
    // that is no number makes stoul throw.
    const char* const seeds = std::getenv("TUTORIAL_SEEDS");
    for (game.options.seed = 1; game.options.seed <= (seeds ? std::stoul(seeds) : 1); ++game.options.seed) {
        for (const Case& c : cases) {
            SCOPED_TRACE("battle " + std::to_string(c.battle) + ", seed " + std::to_string(game.options.seed));
            events.numbers.clear();
            Pupil::StartAt(game, c.battle);
            Pupil::FollowUntil(game, c.battle + 1);
            game.Step();
            // unique drops only neighbours: 4, 4, 20 becomes 4, 20, but 4, 20, 4 stays as it is
            // and fails the comparison.
            events.numbers.erase(std::unique(events.numbers.begin(), events.numbers.end()), events.numbers.end());
            EXPECT_EQ(events.numbers, c.events);
            EXPECT_EQ(Home().Scores, 3);
            EXPECT_TRUE(Lesson().IsDoneTut());
        }
    }
}

TEST_F(BattleLessons, OnlyTheWantedCardAndOnlyByDragging) {
    Pupil::StartAt(game, Main::BATTLE_1);
    Pupil::WaitForTask(game);
    const int step = Lesson().GetCurrentStep();
    const Vec2 mark = Lesson().GetGUIDeployMarkPostion();
    constexpr auto REFUSAL = &AudioClipDefines::EFECT_TAP_ON_BUTTON_CANCEL;
    game.Press(PlaceOf(SOLDIER_CLASS::Swordman));
    game.Step();
    EXPECT_TRUE(IsHeard(REFUSAL)) << "a wrong card";
    game.MoveTo(mark);
    game.Release();
    game.Press(PlaceOf(SOLDIER_CLASS::Giant));
    game.Step(3);
    EXPECT_FALSE(game.Find("TutorialHand")) << "while the card is held";
    game.Release();
    game.Wait(1);
    // The silence has to be checked first, or the refusal of the wrong card could be taken for
    // that of the tap.
    EXPECT_FALSE(IsHeard(REFUSAL));
    game.TapAt(mark);
    game.Step();
    EXPECT_TRUE(IsHeard(REFUSAL)) << "a tap instead of a drag";
    game.Back();
    game.Wait(0.3f);
    game.ExpectText("", "Finish the lesson first!");
    EXPECT_TRUE(game.Find("TutorialHand"));
    EXPECT_EQ(Lesson().GetCurrentStep(), step);
    Obey();
    EXPECT_GT(Lesson().GetCurrentStep(), step);
}

TEST_F(BattleLessons, SquadsStandUntilTheStaminaIsExplainedAndTheBackKeyEndsThatOnce) {
    Pupil::StartAt(game, Main::BATTLE_1);
    Obey();
    const Ref<ClientTeamSoldier> giant = Home().Army.back();
    ASSERT_EQ(giant->TeamBestJob, SOLDIER_CLASS::Giant);
    const float x = giant->transform().Position().x;
    Obey(2);
    // Twenty seconds are ample for a walking squad to leave its place: below, six are enough for
    // more than half a unit.
    game.Wait(20);
    EXPECT_NEAR(giant->transform().Position().x, x, 0.05f);
    game.Back();
    // The second press must not skip a further step; the exact list of events, which ends with 6,
    // would show it.
    game.Back();
    game.Wait(6);
    EXPECT_GT(giant->transform().Position().x, x + 0.5f);
    EXPECT_EQ(events.numbers, (std::vector{2, 3, 4, 5, 6}));
}

TEST_F(BattleLessons, ADeckWithoutTheWantedCardInHandGoesOnAndTheTipEndsByItself) {
    Pupil::StartAt(game, Main::BATTLE_2, [] {
        // A failed ASSERT leaves only this lambda, and the test goes on. The swap moves the
        // Huntress to slot 4, which keeps her out of the opening hand.
        ASSERT_TRUE(Decks::Swap(*Decks::SlotOf({SOLDIER_RACE::Elf, SOLDIER_CLASS::Huntress}), 4));
    });
    EXPECT_EQ(Pupil::WaitForTask(game), "drag");
    EXPECT_FALSE(game.Find("CounterTip")) << "it speaks of the Huntress";
    Obey(2);
    EXPECT_EQ(Pupil::WaitForTask(game), "TapToContinue");
    game.Wait(13);
    EXPECT_EQ(Pupil::WaitForTask(game), "drag");
    EXPECT_EQ(events.numbers, (std::vector{4, 20, 21, 22}));
}

TEST_F(BattleLessons, TheBackKeyWaitsForTheSquadInTheHandAndAnEarlyTapEndsNoTip) {
    Pupil::StartAt(game, Main::BATTLE_2);
    Obey();
    ASSERT_EQ(Pupil::WaitForTask(game), "drag");
    const int step = Lesson().GetCurrentStep();
    game.Press(PlaceOf(Lesson().DeployTutClass()));
    game.MoveTo(Lesson().GetGUIDeployMarkPostion());
    game.Back();
    EXPECT_EQ(Lesson().GetCurrentStep(), step);
    game.Release();
    EXPECT_GT(Lesson().GetCurrentStep(), step);

    game.WaitFor("TapToContinue");
    game.TapAt({960, 600});
    EXPECT_EQ(Pupil::Task(game), "TapToContinue");
    // The first tap comes too early to count. After a second the same tap ends the tip.
    game.Wait(1);
    game.TapAt({960, 600});
    EXPECT_NE(Pupil::Task(game), "TapToContinue");
}

TEST_F(BattleLessons, TheTitansStepTakesNoOtherCard) {
    Pupil::StartAt(game, Main::BATTLE_3);
    for (;;) {
        const std::string task = Pupil::WaitForTask(game);
        if (Lesson().DeployTutClass() == SOLDIER_CLASS::ThornbarkSmall) break;
        Pupil::Do(game, task);
    }
    for (const Ref<GUISlot>& card : TutorialBattle::Hand().CurrentSlots)
        EXPECT_EQ(Lesson().AllowsCard(card->Info().SoldierClass),
                  card->Info().SoldierClass == SOLDIER_CLASS::ThornbarkSmall);
}

TEST_F(BattleLessons, SoulsThatFillTheBarAtOnceSkipNoExplanation) {
    Pupil::StartAt(game, Main::BATTLE_3);
    game.WaitUntil([] { return Lesson().GetCurrentStep() == 2; }, "the wait for souls");
    // Three souls arrive with no frame between them, the case in which a lesson that looks only at
    // the full bar could jump ahead.
    for (int soul = 0; soul < 3; ++soul) Home().PlayUpgradePointEffect(1, {900, 600});
    for (const char* task : {"TapToContinue", "LessonOk", "TapToContinue", "drag"}) {
        ASSERT_EQ(Pupil::WaitForTask(game), task);
        game.Wait(5);  // a slow reader
        Obey();
    }
}

TEST_F(BattleLessons, WithNoneLeftTheTrainerPlaysByHimself) {
    Pupil::StartAt(game, Main::COMPLETED);
    game.Wait(30);
    const std::vector<Ref<ClientTeamSoldier>>& army = GameManagerController::Instance->Client_GC->EnemyKingdom()->Army;
    EXPECT_TRUE(
        std::ranges::any_of(army, [](const auto& squad) { return squad->TeamBestJob == SOLDIER_CLASS::Swordman; }));
}

TEST_F(BattleLessons, TheOlderFormsOfTheGiantsStepsWork) {
    Pupil::StartAt(game, Main::BATTLE_1);
    Pupil::WaitForTask(game);
    const auto first = TutorialGameplayController::Instance;
    StartRoutine(*first, first->WaitForGiantGoToCastle());
    game.Wait(0.2f);
    EXPECT_TRUE(first->IsInTutDeploySwordman());

    Pupil::StartAt(game, Main::BATTLE_2);
    Pupil::WaitForTask(game);
    const auto second = TutorialGameplayBattle2Controller::Instance;
    EXPECT_LT(Distance(second->GetGuiDeployHuntressPosition(), second->GetGUIDeployMarkPostion()), 1);
    second->ShowTutStep2_old();
    Obey();
    EXPECT_EQ(Home().Army.back()->TeamBestJob, SOLDIER_CLASS::Giant);
    EXPECT_FALSE(second->IsInTutDeployGiant());
}

TEST(TutorialProgress, EveryBattleIsAStepButATrainingAndAReplay) {
    Driver game;
    game.StartIn("");
    struct Case {
        GAME_MODE mode;
        int from, to;
        bool isTraining = false;
    };
    // A battle ended at BATTLE_5 leads to BATTLE_6, but the same battle as a training leaves the
    // step alone. COMPLETED has nothing after it and stays.
    constexpr Case CASES[] = {{GAME_MODE::TUTORIAL, Main::MENU_1, Main::BATTLE_2},
                              {GAME_MODE::OFFLINE, Main::BATTLE_5, Main::BATTLE_6},
                              {GAME_MODE::ONLINE, Main::BATTLE_6, Main::COMPLETED},
                              {GAME_MODE::ONLINE, Main::COMPLETED, Main::COMPLETED},
                              {GAME_MODE::OFFLINE, Main::BATTLE_5, Main::BATTLE_5, true},
                              {GAME_MODE::REPLAY, Main::BATTLE_4, Main::BATTLE_4}};
    for (const Case& c : CASES) {
        // Reach also has to set the progress back here, since the fourth row ends at COMPLETED and
        // the fifth begins at BATTLE_5.
        TutorialProgress::Reach(c.from);
        TutorialProgress::EndBattle({.mode = c.mode, .isTraining = c.isTraining});
        EXPECT_EQ(TutorialProgress::MainStep(), c.to) << "from " << c.from;
    }
}
}  // namespace
