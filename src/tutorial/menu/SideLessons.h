// Lessons beside the tutorial's own way. The shop can start the first; DisplayTutorial starts the other two. The
// tutorial's own lesson gives way then, and the screens report to the one that runs.
#pragma once

#include "tutorial/menu/StepLesson.h"

// A free golden skin: from its promotion button through the shop and the card tab to the card's details.
class TutorialMenu3Controller : public StepLesson {
public:
    static inline Ref<TutorialMenu3Controller> Instance;
    enum TUTORIAL_MENU_STEP {
        STEP_0,
        STEP_1,  // the promotion button
        STEP_2,  // the offer in the shop
        STEP_3,  // the card tab
        STEP_4,  // the card
        STEP_5,  // its Info button
        STEP_6,  // the golden skin's button
        STEP_COMPLETE
    };

    void ReadProfile() override;
    void DisplayTutorial() override;
    void CompleteTutStep();
    void Created() override;

private:
    void Show(int step) override;
};

// The first menu lesson as a single phase, with a chest that has to be confirmed.
class TutorialMenu3ControllerNew : public ChestAndCardsLesson {
public:
    static inline Ref<TutorialMenu3ControllerNew> Instance;

    void ReadProfile() override;
    void DisplayTutorial() override;
    void SetTutStep(int step) { CurrentStep_ = step; }
    void Created() override;

private:
    int StepAfter(int step, int hint) override;
    void Finish() override;
};

// An upgrade in four steps, for the second menu phase.
class TutorialMenu2Controller : public StepLesson {
public:
    static inline Ref<TutorialMenu2Controller> Instance;
    enum TUTORIAL_MENU_STEP {
        STEP_0,
        STEP_1,  // the card tab
        STEP_2,  // a card
        STEP_3,  // its Info button
        STEP_4,  // the upgrade in its details
        STEP_COMPLETE
    };

    void ReadProfile() override;
    void DisplayTutorial() override;
    void CompleteTutStep();
    void Created() override;

private:
    void Show(int step) override;
};
