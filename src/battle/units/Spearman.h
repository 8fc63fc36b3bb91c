// Throws a harpoon, then goes berserk and throws in quick pairs until its stock is used up. The stock comes back after
// a short while.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Spearman : public ServerSoldier {
public:
    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) override;
    void UpdateSoldier(float updateTime) override;
    void HandleUpdateAttack(float updateTime) override;
    void UpdateSoldierAttack(float updateTime) override;
    void ChangeFromFindToAttackState() override;
    void OnLoseEnemyTarget() override;
    void Attack() override { Throw(1); }

    // In the long run, with the pauses between two stocks.
    static float SecondsPerThrow(const Ser_Soldier& record);

private:
    void UpdateBerserkState(float updateTime);
    void ThrowInCombo(float flyDurationFactor);
    void EndCombo();
    void StartBerserkSkill();
    void EndBerserkSkill();
    void CooldownNumberHit(float updateTime);
    void Throw(float flyDurationFactor);
    bool HasHarpoons() const { return NumberChainShoots_ < stock_; }

    // A level-up changes neither the stock nor how long it takes to come back.
    int stock_ = 0;
    float CooldownResetNumberChainsTimeMax_ = 0;

    int NumberChainShoots_ = 0;  // thrown since the stock was full
    float CooldownResetNumberChainsTime_ = 0;
    bool IsStopCooldownSkill_ = false;  // the stock has been restored and not been used since
    bool IsInBerserkState_ = false;
    float TimeToAttackInBerserk_ = 0;  // seconds into the combo
    int thrownInCombo_ = 0;
};
