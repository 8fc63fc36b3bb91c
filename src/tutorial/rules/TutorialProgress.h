// How far the player has come: the main step (TUTORIAL_MAIN_STEP), and the checkpoint within a menu lesson.
// What is reached is saved in the same frame, so that no lesson has to be taken twice.
#pragma once

struct BattleSetup;

namespace TutorialProgress {

int MainStep();
int Checkpoint();
void SetCheckpoint(int subStep);
void Reach(int mainStep, int subStep = 0);

// Won or lost, the next step follows, but not after a training. Whoever ends the battle saves.
void EndBattle(const BattleSetup& battle);

// A chest lies in that slot, or the one just won is on its way there.
bool AwaitsChest(int slot);

}  // namespace TutorialProgress
