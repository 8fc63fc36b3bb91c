/*
 * Leads the player through the menu between tutorial battles. ReadProfile() turns the saved main
 * step and checkpoint into a step and a phase, DisplayTutorial() adjusts that step to the chests
 * at hand, and the base class then asks StepAfter() for each following one. _currentBattle, the
 * phase, decides which steps are left out and, in Finish(), which battle comes next. Apart from
 * the lesson, Update() points a hand at the battle button while a battle is due.
 */
#include "tutorial/menu/TutorialMenuController.h"

#include "dialogs/DialogController.h"
#include "engine/ui/Pointer.h"
#include "foundation/TutorialSteps.h"
#include "menu/MenuGUIController.h"
#include "online/AnalyticGoogleController.h"
#include "tutorial/menu/MenuPointer.h"
#include "tutorial/rules/TutorialProgress.h"

REGISTER_COMPONENT(TutorialMenuController);

using Main = TUTORIAL_MAIN_STEP;

namespace {
struct Report {
    int step, event;
    const char* text;
};
constexpr int FIRST_EVENT_WITH_PHASE = 13;
// Steps 1 and 4 have no row, so showing them reports nothing.
constexpr Report REPORTS[] = {
    {2, 10, ": confirm open chest"},   {3, 11, ": open chest"},
    {5, 12, ": open card tab"},        {6, 13, ": click on card"},
    {7, 14, ": click on card button"}, {8, 15, ": click on card"},
    {9, 16, ": click on card button"}, {10, 17, ": click on card upgrade button"},
    {11, 18, ": click on battle tab"}, {12, 19, ": click on find match"},
};
}  // namespace

void TutorialMenuController::Describe(Fields& f) {
    ChestAndCardsLesson::Describe(f);
    f("WiningChestSlot1Pnl", WiningChestSlot1Pnl, Needed);
}

void TutorialMenuController::Created() {
    ChestAndCardsLesson::Created();
    ReplaceSingleton(Instance);
}

// Who has left a tutorial battle in its middle finds the menu open, and the way back marked.
void TutorialMenuController::Update(float) {
    const Ref<UiRect> button = ElementOf(STEP_12);
    if (!isBattleDue_ || !button) return;
    // What lies on top at the button's centre decides: a panel over it hides the hint even when no
    // dialog is active.
    const Ref<Object> top = Pointer::TopAt(button->transform().ToWorld(button->Local().Center()));
    const bool isReached = top == &button->object() && !MenuGUI().DialogPnl->IsDialogActive();
    // The exchange lets the hand be told only when the answer changes, not in every frame.
    if (std::exchange(isHintShown_, isReached) != isReached)
        MenuGUI().TutHand->Get<MenuPointer>()->DisplayTutStartBattleAnimation(isReached, button);
}

void TutorialMenuController::ReadProfile() {
    const int main = TutorialProgress::MainStep();
    isBattleDue_ = main == Main::BATTLE_2 || main == Main::BATTLE_3;
    if (main == Main::MENU_2 || main == Main::MENU_3) {
        Log::Info(main == Main::MENU_2 ? "[Tutorial]- Menu State 2 " : "[Tutorial]- Menu State 3 ");
        return ResetTutorial(STEP_0, main == Main::MENU_2 ? MENU_BATTLE::MENU_2 : MENU_BATTLE::MENU_3);
    }
    if (main > Main::MENU_1) {
        Log::Info("[Tutorial]- Menu State Complete ");
        return ResetTutorial(STEP_COMPLETE, MENU_BATTLE::MENU_1);
    }
    // A checkpoint counts only in the first phase; elsewhere it is taken as 0.
    const int saved = main == Main::MENU_1 ? TutorialProgress::Checkpoint() : 0;
    // Rounds the checkpoint to a step that Resume() can show without the one before it: 2 or 3
    // gives the chest (3), 4 to 9 the card tab (5), 10 to 12 the battle button (12). A saved 7
    // thus goes back to 5.
    const int step = saved >= STEP_COMPLETE ? STEP_COMPLETE
                     : saved >= STEP_10     ? STEP_12
                     : saved >= STEP_4      ? STEP_5
                     : saved >= STEP_2      ? STEP_3
                                            : STEP_0;
    // Has to come before Finish(), which picks the next main step by the phase set here.
    ResetTutorial(step, MENU_BATTLE::MENU_1);
    if (step == STEP_COMPLETE) Finish();
    if (step == STEP_12) TutorialProgress::SetCheckpoint(STEP_12);
}

void TutorialMenuController::ResetTutorial(int step, MENU_BATTLE forBattle) {
    CurrentStep_ = step;
    _currentBattle = forBattle;
}

void TutorialMenuController::DelaySetStep1() {
    CurrentStep_ = STEP_1;
    DisplayTutorial();
}

void TutorialMenuController::DisplayTutorial() {
    // Step 1 does not outlast this block: it becomes 3 with a chest waiting, the one in slot 0
    // first. Without a chest it becomes 5 in the third phase and 12 in the others.
    if (CurrentStep_ <= STEP_1 || IsInStep(STEP_3)) {
        _currentTutorialWinningChest = TutorialProgress::AwaitsChest(0)   ? WiningChestSlot0Pnl
                                       : TutorialProgress::AwaitsChest(1) ? WiningChestSlot1Pnl
                                                                          : nullptr;
        CurrentStep_ = _currentTutorialWinningChest ? STEP_3 : _currentBattle == MENU_BATTLE::MENU_3 ? STEP_5 : STEP_12;
    }
    Resume();
}

int TutorialMenuController::StepAfter(int step, int hint) {
    if (step == STEP_4) return StepAfterChests();
    // The hint matters only after steps 5 and 7; elsewhere the next number follows.
    if (step != STEP_5 && step != STEP_7) return step + 1;
    // Step 5 can end the whole lesson by a hint of STEP_COMPLETE; after step 7 the same hint leads
    // to 11.
    if (hint == STEP_6 || (hint == STEP_COMPLETE && step == STEP_5)) return hint;
    return hint == STEP_8 && _currentBattle == MENU_BATTLE::MENU_1 ? STEP_8 : STEP_11;
}

int TutorialMenuController::StepAfterChests() {
    // With a chest in the second slot, steps 3 and 4 run once more. Choosing the next step here
    // also moves the highlight to that chest, so this is no mere query.
    if (_currentBattle == MENU_BATTLE::MENU_2 || !TutorialProgress::AwaitsChest(1)) return StepAfterLastChest();
    _currentTutorialWinningChest = WiningChestSlot1Pnl;
    return STEP_3;
}

int TutorialMenuController::StepAfterLastChest() const {
    return _currentBattle == MENU_BATTLE::MENU_2 ? STEP_12 : STEP_5;
}

void TutorialMenuController::Finish() {
    // Indexed by MENU_BATTLE, so both must keep the same order.
    constexpr int NEXT[] = {Main::BATTLE_2, Main::BATTLE_3, Main::COMPLETED};
    TutorialProgress::Reach(NEXT[size_t(_currentBattle)]);
}

StepHighlight::Step TutorialMenuController::LookOf(int step) const {
    if (step == STEP_3)
        return {.element = _currentTutorialWinningChest,
                .delay = 3,
                .handDelay = 1.5f,
                .followsPayout = true,
                .isHandTurned = true};
    StepHighlight::Step look = ChestAndCardsLesson::LookOf(step);
    // That is step 12 in the second phase and step 5 in the others.
    look.isAtOnce = step == StepAfterLastChest();  // it takes the place of the chest's dark hall
    return look;
}

void TutorialMenuController::Show(int step) {
    ChestAndCardsLesson::Show(step);
    for (const Report& report : REPORTS) {
        if (report.step != step) continue;
        // Events 10 to 12 say "Menu 1" in every phase. From 13 on the second and third phases
        // share "Menu 2": step 12 in either sends event 19 as "Menu 2: click on find match".
        const bool isLater = report.event >= FIRST_EVENT_WITH_PHASE && _currentBattle != MENU_BATTLE::MENU_1;
        AnalyticGoogleController::LogEventTutorial(report.event,
                                                   std::string(isLater ? "Menu 2" : "Menu 1") + report.text);
    }
}
