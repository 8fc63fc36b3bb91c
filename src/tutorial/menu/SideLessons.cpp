/*
 * Runs three lessons as chains of numbered steps, which reports from the screens move on. Starting
 * one makes the tutorial's main lesson give way, and reaching the end records the next main step.
 * The golden skin and upgrade lessons count strictly upwards and do nothing once complete; the
 * single-phase one inherits its stepping and adds only its branches and its end. ReadProfile sets
 * the starting point and so belongs before the rest.
 */
#include "tutorial/menu/SideLessons.h"

#include <algorithm>

#include "battle/hud/GUIController.h"
#include "foundation/PlayerSceneData.h"
#include "foundation/TutorialSteps.h"
#include "online/AnalyticGoogleController.h"
#include "tutorial/menu/TutorialMenuController.h"
#include "tutorial/rules/TutorialProgress.h"

REGISTER_COMPONENT(TutorialMenu3Controller);
REGISTER_COMPONENT(TutorialMenu3ControllerNew);
REGISTER_COMPONENT(TutorialMenu2Controller);

using Main = TUTORIAL_MAIN_STEP;

// ---- the golden skin ----

void TutorialMenu3Controller::Created() {
    StepLesson::Created();
    ReplaceSingleton(Instance);
}

void TutorialMenu3Controller::ReadProfile() {
    // Only the main step is consulted, so a lesson left half-way starts again from STEP_0.
    CurrentStep_ = TutorialProgress::MainStep() > Main::MENU_3 ? STEP_COMPLETE : STEP_0;
}

void TutorialMenu3Controller::DisplayTutorial() {
    if (IsInStep(STEP_COMPLETE)) return;
    TutorialMenuController::Instance->GiveWay();
    // STEP_0 means not begun and has nothing to show, so it becomes 1; a lesson already at step 3
    // shows step 3 again.
    CurrentStep_ = std::max(CurrentStep_, int(STEP_1));
    Show(CurrentStep_);
}

void TutorialMenu3Controller::CompleteTutStep() {
    if (IsInStep(STEP_COMPLETE)) return;
    GoOnTo(CurrentStep_ + 1);
    // The battle mode and the main step change only on the last completion, from 6 to
    // STEP_COMPLETE.
    if (!IsInStep(STEP_COMPLETE)) return;
    PLAYER_SCENE_DATA::setup.mode = GAME_MODE::OFFLINE;
    TutorialProgress::Reach(Main::BATTLE_4);
}

void TutorialMenu3Controller::Show(int step) {
    // Step 2 raises the offer's parent with it, and step 4 lights a card up instead of dimming.
    StepHighlight::Step look{.element = ElementOf(step), .liftsParent = step == STEP_2, .isCard = step == STEP_4};
    if (step == STEP_1) look.delay = 0.5f;
    // The card tab belongs to the lesson itself and is not handed over. The whole look is
    // replaced, so the other settings return to their defaults.
    if (step == STEP_3) look = {.element = CardTabBtnPnl, .delay = 1};
    TutorialGUIPnl->Show(look);
}

// ---- the single phase ----

void TutorialMenu3ControllerNew::Created() {
    ChestAndCardsLesson::Created();
    ReplaceSingleton(Instance);
}

void TutorialMenu3ControllerNew::ReadProfile() {
    CurrentStep_ = TutorialProgress::MainStep() > Main::MENU_3 ? STEP_COMPLETE : STEP_0;
}

void TutorialMenu3ControllerNew::DisplayTutorial() {
    // From step 2 on, Resume chooses what can be shown by itself; at 0 or 1 the lesson starts with
    // the chest.
    if (CurrentStep_ > STEP_1) return Resume();
    TutorialMenuController::Instance->GiveWay();
    CurrentStep_ = STEP_1;
    Show(STEP_1);
}

int TutorialMenu3ControllerNew::StepAfter(int step, int hint) {
    // From 5, hint 8 skips using a card. From 7, hint 6 goes back for another new card, while hint
    // 8 simply means the next step.
    if (step == STEP_5 && (hint == STEP_8 || hint == STEP_COMPLETE)) return hint;
    return step == STEP_7 && hint == STEP_6 ? STEP_6 : step + 1;
}

void TutorialMenu3ControllerNew::Finish() {
    TutorialProgress::Reach(Main::BATTLE_2);
    AnalyticGoogleController::LogEventTutorial(
        3, "Main menu: how to open winning chest, use new card.how to upgrade card");
}

// ---- the upgrade ----

void TutorialMenu2Controller::Created() {
    StepLesson::Created();
    ReplaceSingleton(Instance);
}

void TutorialMenu2Controller::ReadProfile() {
    CurrentStep_ = TutorialProgress::MainStep() > Main::MENU_2 ? STEP_COMPLETE : STEP_0;
}

void TutorialMenu2Controller::DisplayTutorial() {
    if (IsInStep(STEP_COMPLETE)) return;
    TutorialMenuController::Instance->GiveWay();
    CurrentStep_ = std::max(CurrentStep_, int(STEP_1));
    Show(CurrentStep_);
}

void TutorialMenu2Controller::CompleteTutStep() {
    if (IsInStep(STEP_COMPLETE)) return;
    GoOnTo(CurrentStep_ + 1);
    // Unfinished steps are written as checkpoints; the end is written once, together with the main
    // step below.
    if (!IsInStep(STEP_COMPLETE)) return TutorialProgress::SetCheckpoint(CurrentStep_);
    PLAYER_SCENE_DATA::setup.mode = GAME_MODE::OFFLINE;
    if (GUIController::Instance) GUIController::Instance->SetState(StateGUIBattle::NONE);
    TutorialProgress::Reach(Main::BATTLE_3, STEP_COMPLETE);
}

void TutorialMenu2Controller::Show(int step) {
    constexpr int FIRST_EVENT = 26;
    constexpr const char* EVENTS[] = {"Menu 2: click card tab", "Menu 2: click card slot",
                                      "Menu 2: click card info button", "Menu 2: Upgrade"};
    // This has to return before the event is looked up: the table covers steps 1 to 4 only, as
    // events 26 to 29.
    if (step == STEP_COMPLETE) return TutorialGUIPnl->Close();
    AnalyticGoogleController::LogEventTutorial(FIRST_EVENT + step - STEP_1, EVENTS[step - STEP_1]);
    TutorialGUIPnl->Show(
        {.element = step == STEP_1 ? CardTabBtnPnl : ElementOf(step), .delay = 1, .isCard = step == STEP_2});
}
