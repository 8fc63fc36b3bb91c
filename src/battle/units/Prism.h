// Hooks a unit that is out of its reach, pulls itself there, and stuns all around the landing.
#pragma once

#include "battle/units/Regeneration.h"
#include "battle/units/StunImmunity.h"

class Prism : public ServerSoldier {
public:
    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) override;
    void UpdateSoldier(float updateTime) override;
    void UpdateSoldierFind(float updateTime) override;
    void Attack() override;
    bool MustFightAtOnce() const override { return true; }  // it reaches out from where it stands

private:
    void LookForHookTarget();
    void OnHookAttack();
    void EndThrow();
    void PullToHook(float updateTime);
    void OnDropAndStuningEnemy();
    void AddStunningDebuffToUnit(ServerSoldier& soldier) const;

    StunImmunity immune_;
    Regeneration regeneration_{HEALING_OF_PRISM};
    ServerSoldier* Current_Hook_Enemy_ = nullptr;  // set from the throw to the landing
    float Hook_Waiting_To_Move_Time_ = 0;
};
