// A chain of numbered steps in the menu. A step is over, and written down, when the player has acted; the fade that
// follows is only show.
#pragma once

#include <array>

#include "foundation/VellGameObject.h"
#include "tutorial/menu/StepHighlight.h"

class StepLesson : public VellGameObject {
public:
    int CurrentStep() const { return CurrentStep_; }
    bool IsInStep0() const { return CurrentStep_ == 0; }
    bool IsInStep1() const { return CurrentStep_ == 1; }
    bool IsInStep2() const { return CurrentStep_ == 2; }
    bool IsInStep3() const { return CurrentStep_ == 3; }
    bool IsInStep4() const { return CurrentStep_ == 4; }
    bool IsInStep5() const { return CurrentStep_ == 5; }
    bool IsInStep6() const { return CurrentStep_ == 6; }
    bool IsInStep7() const { return CurrentStep_ == 7; }
    bool IsInStep8() const { return CurrentStep_ == 8; }
    bool IsInStep9() const { return CurrentStep_ == 9; }
    bool IsInStep10() const { return CurrentStep_ == 10; }
    bool IsInStep11() const { return CurrentStep_ == 11; }
    bool IsInStep12() const { return CurrentStep_ == 12; }

    // The element that a step points at; its screen hands it over before the step begins.
    void SetDataForStep1(Ref<UiRect> element) { elements_[1] = element; }
    void SetDataForStep2(Ref<UiRect> element) { elements_[2] = element; }
    void SetDataForStep3(Ref<UiRect> element) { elements_[3] = element; }
    void SetDataForStep4(Ref<UiRect> element) { elements_[4] = element; }
    void SetDataForStep5(Ref<UiRect> element) { elements_[5] = element; }
    void SetDataForStep6(Ref<UiRect> element) { elements_[6] = element; }
    void SetDataForStep7(Ref<UiRect> element) { elements_[7] = element; }
    void SetDataForStep8(Ref<UiRect> element) { elements_[8] = element; }
    void SetDataForStep9(Ref<UiRect> element) { elements_[9] = element; }
    void SetDataForStep10(Ref<UiRect> element) { elements_[10] = element; }
    void SetDataForStep12(Ref<UiRect> element) { elements_[12] = element; }

    virtual void ReadProfile() = 0;  // where it begins
    virtual void DisplayTutorial() = 0;
    void HideTutorial();

    void Describe(Fields& f) override;

protected:
    virtual void Show(int step) = 0;
    void GoOnTo(int step);
    bool IsInStep(int step) const { return CurrentStep_ == step; }
    Ref<UiRect> ElementOf(int step) const { return elements_.at(size_t(step)); }

    Ref<StepHighlight> TutorialGUIPnl;
    Ref<UiRect> CardTabBtnPnl;
    int CurrentStep_ = 0;

private:
    std::array<Ref<UiRect>, 14> elements_;
};

// Chest, card tab, a new card into the deck, an upgrade, and back to the battle button.
class ChestAndCardsLesson : public StepLesson {
public:
    enum TUTORIAL_MENU_STEP {
        STEP_0,
        STEP_1,   // a chest that has to be confirmed
        STEP_2,   // its confirm button
        STEP_3,   // the chest
        STEP_4,   // its dialog
        STEP_5,   // the card tab
        STEP_6,   // a card of the collection
        STEP_7,   // its Use button
        STEP_8,   // a card of the deck
        STEP_9,   // its Upgrade button
        STEP_10,  // the upgrade in its details
        STEP_11,  // the battle tab
        STEP_12,  // the battle button
        STEP_COMPLETE
    };

    // The hint counts after steps 5 and 7: the step that the card tab has a card for, or 12.
    void CompleteTutStep(int nextStep);
    void CompleteFrom(TUTORIAL_MENU_STEP step);  // the player has come there by a shorter way
    bool IsRunning() const { return CurrentStep_ > STEP_0 && CurrentStep_ < STEP_COMPLETE; }

    void Describe(Fields& f) override;

protected:
    virtual int StepAfter(int step, int hint) = 0;
    virtual void Finish() = 0;  // writes the next main step
    virtual StepHighlight::Step LookOf(int step) const;
    void Show(int step) override;
    void Resume();  // shows a step that needs nothing of the one before

    Ref<UiRect> WiningChestSlot0Pnl, BattleTabBtnPnl;
};
