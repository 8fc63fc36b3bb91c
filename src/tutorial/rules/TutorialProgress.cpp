/*
 * Keeps the tutorial's place in the player's profile as two numbers, a main step and a checkpoint
 * within it. The menu lessons write through Reach(), which also asks for a save, while EndBattle()
 * moves only the main step and leaves saving to its caller. AwaitsChest() reads the chest slots.
 */
#include "tutorial/rules/TutorialProgress.h"

#include "engine/core/Log.h"
#include "foundation/BattleSetup.h"
#include "foundation/TutorialSteps.h"
#include "online/AnalyticGoogleController.h"
#include "profile/ChangeProfile.h"
#include "profile/Player.h"

using Step = TUTORIAL_MAIN_STEP;

namespace {
struct BattleEnd {
    int step, event;
    const char* text;
};
constexpr BattleEnd BATTLE_ENDS[] = {
    {Step::BATTLE_1, 8, "Win battle 1 - Enter menu 1"},
    {Step::BATTLE_2, 25, "Win battle 2"},
    {Step::BATTLE_3, 38, "Win battle 3"},
    {Step::BATTLE_4, 9, "Main menu: up realm to lv 2. -get golden avatar"},
    {Step::BATTLE_5, 10, "Win battle 4"},
};

}  // namespace

int TutorialProgress::MainStep() {
    return Player().currenttutorialstep();
}

int TutorialProgress::Checkpoint() {
    return Player().currenttutorialsubstep();
}

void TutorialProgress::SetCheckpoint(int subStep) {
    // Passes the main step along unchanged; Reach() with a main step alone sets the checkpoint
    // back to 0.
    Reach(MainStep(), subStep);
}

void TutorialProgress::Reach(int mainStep, int subStep) {
    ChangeProfile().set_currenttutorialstep(mainStep);
    ChangeProfile().set_currenttutorialsubstep(subStep);
    PlayerData::Instance->SaveAtEndOfFrame();  // with the rest of the action, a chest's contents say
}

void TutorialProgress::EndBattle(const BattleSetup& battle) {
    const int step = MainStep();
    const bool isTraining = battle.isTraining && !battle.IsLesson();
    if (isTraining || battle.IsReplay() || step >= Step::COMPLETED) return;
    // Steps from BATTLE_7 on are never stored: whatever would reach them becomes COMPLETED.
    ChangeProfile().set_currenttutorialstep(step + 1 >= Step::BATTLE_7 ? Step::COMPLETED : step + 1);
    if (step == Step::BATTLE_3) Log::Info("[Tutorial] Set Step Menu 3");
    // Compares with the step read before the change, the battle just fought.
    for (const BattleEnd& end : BATTLE_ENDS)
        if (end.step == step) AnalyticGoogleController::LogEventTutorial(end.event, end.text);
}

bool TutorialProgress::AwaitsChest(int slot) {
    const auto holdsChest = [](int index) {
        return index < Player().currentwinningchestitems_size() &&
               Player().currentwinningchestitems(index).state() != int(WinningChestSlotState::EMPTY);
    };
    if (holdsChest(slot)) return true;
    // The chest just won goes to the first free slot. With slot 0 empty it is awaited there and
    // not in slot 1; with slot 0 full and slot 1 empty, in slot 1.
    for (int earlier = 0; earlier < slot; ++earlier)
        if (!holdsChest(earlier)) return false;
    return Player().has_bonuswinningchestitemdata();
}
