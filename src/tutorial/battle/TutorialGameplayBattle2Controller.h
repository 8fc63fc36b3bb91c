// The second battle: an attack is countered, and the preview of the next card explained.
#pragma once

#include "tutorial/battle/TutorialBattle.h"

// The lesson's position is CurrentStep_, kept by the base class; the predicates here only compare
// it, so they change as soon as the step does.
class TutorialGameplayBattle2Controller : public TutorialBattle {
public:
    static inline Ref<TutorialGameplayBattle2Controller> Instance;
    // The order matters: STEP_0 means not begun, IsInBattle2 tests for anything above it, and
    // COMPLETE is handed to the base constructor as the end.
    enum TUT_GAMEPLAY_STEP { STEP_0, STEP_1, STEP_2, STEP_3, STEP_4, STEP_5, COMPLETE };

    TutorialGameplayBattle2Controller();

    // Stays true after the lesson is complete.
    bool IsInBattle2() const { return CurrentStep_ > STEP_0; }
    bool IsInTutDeployGiant() const { return CurrentStep_ == STEP_2; }
    bool IsInTutNextCard() const { return CurrentStep_ == STEP_4; }
    size_t GetTutHandIndexPosBaseOnStep() const override;

    void Describe(Fields& f) override;
    void Created() override;
    void LateUpdate(float) override;
    void ShowTutStep2_old();  // step 2 with the giant
    Vec2 GetGuiDeployHuntressPosition() const;

private:
    Routine Introduce() override;
    void SetUp(int step) override;
    void Finish(int step) override;
    bool SkipByBackKey() override;
    void OnBackgroundTouched() override;
    void ShowNextCardTip();
    void DoneTutStep_4();

    Ref<UiRect> NextCardPnl;
    Vec2 HuntressDeployPos_;
    // Seconds between the first enemy's arrival and the end of the introduction.
    float _timeWaitForEnemy = 6;
};
