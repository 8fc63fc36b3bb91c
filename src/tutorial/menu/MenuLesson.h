// A chain of numbered steps in the menu. A step is over, and written down, when the player has acted; the fade that
// follows is only show.
#pragma once

#include <array>

#include "foundation/VellGameObject.h"
#include "tutorial/menu/StepHighlight.h"

class MenuLesson : public VellGameObject {
public:
    int CurrentStep() const { return CurrentStep_; }
    bool IsInStep(int step) const { return CurrentStep_ == step; }
    // The element that this step points at; its screen hands it over before the step begins.
    void SetDataForStep(int step, Ref<UiRect> element) { elements_.at(size_t(step)) = element; }
    virtual void ReadProfile() = 0;  // where it begins
    virtual void DisplayTutorial() = 0;
    void HideTutorial();

    void Describe(Fields& f) override;

protected:
    virtual void Show(int step) = 0;
    void GoOnTo(int step);
    Ref<UiRect> ElementOf(int step) const { return elements_.at(size_t(step)); }

    Ref<StepHighlight> TutorialGUIPnl;
    Ref<UiRect> CardTabBtnPnl;
    int CurrentStep_ = 0;

private:
    std::array<Ref<UiRect>, 14> elements_;
};

// Chest, card tab, a new card into the deck, an upgrade, and back to the battle button.
class ChestAndCardsLesson : public MenuLesson {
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

    void Describe(Fields& f) override;

protected:
    virtual int StepAfter(int step, int hint) = 0;
    virtual void Finish() = 0;  // writes the next main step
    virtual StepHighlight::Step LookOf(int step) const;
    void Show(int step) override;
    void Resume();  // shows a step that needs nothing of the one before

    Ref<UiRect> WiningChestSlot0Pnl, BattleTabBtnPnl;
};
