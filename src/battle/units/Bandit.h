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

    static constexpr float LANDS_BEFORE_FIRE_ENDS = 0.1f;
    // His fire begins to burn down only when he has landed.
    static float SecondsOfFire(const Ser_Soldier& record) { return 2 * record.Duration - LANDS_BEFORE_FIRE_ENDS; }

private:
    void StartBurning(float secondsToLand);
    void SetBurning(bool isBurning);
    void OnDropAndStuningEnemy();
    void AddStunningDebuffToUnit(ServerSoldier& soldier) const;

    StunImmunity immune_;
    bool Is_In_Burning_State_ = false;
};
