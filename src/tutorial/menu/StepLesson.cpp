/*
 * Moves a menu lesson from step to step. CompleteTutStep() asks the derived lesson which step
 * follows, writes the checkpoint and hands over to GoOnTo(), whose fade ends in Show(). LookOf()
 * turns a step number into what the highlight points at. CurrentStep_ ties them together and
 * changes before the fade, not after it.
 */
#include "tutorial/menu/StepLesson.h"

#include "foundation/TutorialSteps.h"
#include "tutorial/rules/TutorialProgress.h"

void StepLesson::Describe(Fields& f) {
    f("TutorialGUIPnl", TutorialGUIPnl, Needed);
    f("CardTabBtnPnl", CardTabBtnPnl, Needed);
}

void StepLesson::HideTutorial() {
    TutorialGUIPnl->Hide([highlight = TutorialGUIPnl] { highlight->Close(); });
}

void StepLesson::GoOnTo(int step) {
    // Set before the fade, because the callback reads it when the fade ends: a step completed
    // meanwhile is then the one shown.
    CurrentStep_ = step;
    TutorialGUIPnl->Hide([this] { Show(CurrentStep_); });
}

void ChestAndCardsLesson::Describe(Fields& f) {
    StepLesson::Describe(f);
    f("WiningChestSlot0Pnl", WiningChestSlot0Pnl, Needed);
    f("BattleTabBtnPnl", BattleTabBtnPnl, Needed);
}

void ChestAndCardsLesson::CompleteTutStep(int nextStep) {
    // Step 0 completes as if it were step 1.
    const int step = std::max(CurrentStep_, int(STEP_1));
    if (step == STEP_COMPLETE) return;
    const int next = StepAfter(step, nextStep);
    if (step == STEP_2 || step == STEP_10) TutorialProgress::SetCheckpoint(step);
    // Stored as step 4 while the chest's dialog is still to come, so a restart goes on after the
    // chest.
    if (step == STEP_3) TutorialProgress::SetCheckpoint(STEP_4);
    if (step == STEP_7 && next != STEP_6) TutorialProgress::SetCheckpoint(STEP_6);
    if (next == STEP_COMPLETE && step != STEP_12) TutorialProgress::Reach(TUTORIAL_MAIN_STEP::BATTLE_2);
    if (step == STEP_12) Finish();
    if (step != STEP_4) return GoOnTo(next);
    CurrentStep_ = next;  // the chest's dialog has only just closed: a fade would let the menu flash up
    Show(next);
}

void ChestAndCardsLesson::CompleteFrom(TUTORIAL_MENU_STEP step) {
    CurrentStep_ = step;
    CompleteTutStep(0);
}

StepHighlight::Step ChestAndCardsLesson::LookOf(int step) const {
    switch (step) {
        case STEP_1: return {.element = WiningChestSlot0Pnl, .delay = 3, .isHandTurned = true};
        case STEP_2: return {.element = ElementOf(step), .isHandTurned = true};
        case STEP_3: return {.element = WiningChestSlot0Pnl, .isHandTurned = true};
        case STEP_4: return {};  // the chest's dialog keeps all touches
        case STEP_5: return {.element = CardTabBtnPnl};
        case STEP_6:
        case STEP_8: return {.element = ElementOf(step), .isCard = true};
        case STEP_11: return {.element = BattleTabBtnPnl};
        default: return {.element = ElementOf(step)};
    }
}

void ChestAndCardsLesson::Show(int step) {
    TutorialGUIPnl->Show(LookOf(step));
}

void ChestAndCardsLesson::Resume() {
    // At a step outside this list, such as 6 or 9, nothing is shown here.
    for (const int step : {STEP_2, STEP_3, STEP_4, STEP_5, STEP_8, STEP_11, STEP_12})
        if (IsInStep(step)) Show(step);
}
