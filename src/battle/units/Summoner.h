// Treants and necromancers: every now and then they stop and call up a squad of minions beside them.
#pragma once

#include "battle/sim/ServerSoldier.h"

// The moments count from the start of the summoning.
struct Summoning {
    SOLDIER_CLASS minion;
    float squadComesAt, endsAt;
    bool isCooldownResting;  // while a summoning is due; else it goes on until the summoning begins
};

class Summoner : public ServerSoldier {
public:
    explicit Summoner(const Summoning& summoning) : summoning_(summoning) {}

    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) override;
    void UpdateSoldier(float updateTime) override;
    void UpdateSoldierAttack(float updateTime) override;
    bool NeverMarches() const override { return true; }
    bool IsInStateNeedStopMarching() const override { return IsInSummonState_; }

private:
    void UpdateCooldown(float updateTime);
    void SetSummonState();
    void UpdateSummon(float updateTime);
    void Summon();

    const Summoning summoning_;
    float SkillCooldown_ = 0;  // seconds; a level-up does not change them
    float SkillCooldownTime_ = 0;
    bool CooledSkill_ = false;  // a summoning is due
    bool IsInSummonState_ = false;
    float SummonTime_ = 0;
    bool IsSummoned_ = false;  // the squad of this summoning has come
};
