// The first battle: what is to be destroyed, how a card is played, and that cards cost stamina.
#pragma once

#include "tutorial/battle/TutorialBattle.h"

class TutorialGameplayController : public TutorialBattle {
public:
    enum TUT_GAMEPLAY_STEP { STEP_0, STEP_1, STEP_2, STEP_2_WAIT, STEP_3, STEP_4, STEP_5, STEP_6, COMPLETE };

    TutorialGameplayController();
    void Describe(Fields& f) override;
    void Start() override;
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
