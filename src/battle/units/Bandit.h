// Arrives in a blaze: nobody aims at it while it burns. Then it lands, stuns all around, and swings at all in front of
// it.
#pragma once

#include "battle/units/StunImmunity.h"

class Bandit : public ServerSoldier {
public:
    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) override;
    void UpdateSoldier(float updateTime) override;
    void Attack() override;
    void OnDeployCompleted() override;
    void Resume(const SquadProgress& progress) override;
    bool NeverMarches() const override { return true; }
    bool IsInCastSkillState() const override { return Is_In_Burning_State_; }

private:
    void StartBurning(float secondsToLand);
    void SetBurning(bool isBurning);
    void OnDropAndStuningEnemy();
    void AddStunningDebuffToUnit(ServerSoldier& soldier) const;

    StunImmunity immune_;
    bool Is_In_Burning_State_ = false;
};
