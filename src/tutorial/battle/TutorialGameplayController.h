// The first battle: what is to be destroyed, how a card is played, and that cards cost stamina.
#pragma once

#include "tutorial/battle/TutorialBattle.h"

// Teaches by strict guidance: until the lesson is done, AllowsDeploy accepts a unit only on the
// tutorial's mark.
class TutorialGameplayController : public TutorialBattle {
public:
    static inline Ref<TutorialGameplayController> Instance;
    // STEP_2_WAIT sits between 2 and 3, so from STEP_3 on a value is one higher than its name:
    // STEP_3 is 4. Use the names, not the numbers.
    enum TUT_GAMEPLAY_STEP { STEP_0, STEP_1, STEP_2, STEP_2_WAIT, STEP_3, STEP_4, STEP_5, STEP_6, COMPLETE };

    TutorialGameplayController();

    bool IsInBattle1() const { return CurrentStep_ > STEP_0; }
    bool IsInTutDeploySwordman() const { return CurrentStep_ == STEP_3; }
    bool IsInTutDeployFirstHuntress() const { return CurrentStep_ == STEP_4; }
    // True for all of step 5, which shows the stamina dialog and guides no card.
    bool IsInTutDeploySecoundHuntress() const { return CurrentStep_ == STEP_5; }
    bool IsInFinalDeloyStep() const { return CurrentStep_ == STEP_4; }
    size_t GetTutHandIndexPosBaseOnStep() const override;

    void Describe(Fields& f) override;
    void Created() override;
    void Start() override;
    // Unlike in the third battle, the mark also binds the free step 6.
    bool AllowsDeploy(const ClientTeamSoldier&) const override { return IsDoneTut() || CheckSpawnTutBaseOnTutMark(); }
    Routine WaitForGiantGoToCastle();  // then the next step

private:
    Routine Introduce() override;
    void SetUp(int step) override;
    void Finish(int step) override;
    bool SkipByBackKey() override;
    void ShowWarnings(bool isShown);
    Routine ShowStaminaDialog();

    Ref<Object> UpgradePnl, NextCardPnl, CastleWarning, WallGateWarning, WallGateWarning2;
    float timeWaitGiant = 0.1f;
};
