// The menu's lesson between two tutorial battles, in three phases. The screens report through MenuLesson.h.
#pragma once

#include "tutorial/menu/StepLesson.h"

// Adds to the chest and card steps a second chest slot, a phase that shortens the way, and a hint
// outside the lesson. ReadProfile() has to set step and phase before DisplayTutorial() uses them.
class TutorialMenuController : public ChestAndCardsLesson {
public:
    static inline Ref<TutorialMenuController> Instance;
    enum class MENU_BATTLE { MENU_1, MENU_2, MENU_3 };

    void DisplayTutorial() override;
    void ResetTutorial(int step, MENU_BATTLE forBattle);
    void DelaySetStep1();
    // Changes only the step in memory; the profile keeps its checkpoint.
    void GiveWay() { CurrentStep_ = STEP_COMPLETE; }  // to another lesson
    void ReadProfile() override;

    void Describe(Fields& f) override;
    void Created() override;
    void Update(float) override;

private:
    int StepAfter(int step, int hint) override;
    int StepAfterChests();
    int StepAfterLastChest() const;
    void Finish() override;
    StepHighlight::Step LookOf(int step) const override;
    void Show(int step) override;

    Ref<UiRect> WiningChestSlot1Pnl, _currentTutorialWinningChest;
    // Also the index into the list of next main steps.
    MENU_BATTLE _currentBattle = MENU_BATTLE::MENU_1;
    bool isBattleDue_ = false, isHintShown_ = false;
};
