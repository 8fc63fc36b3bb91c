// Hits harder with every blow on the same target. Its mark keeps shamans from weakening that unit.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Void : public ServerSoldier {
public:
    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) override;
    void UpdateSoldierAttack(float updateTime) override;
    void Attack() override;

private:
    const IServerBattleObject* current_stack_damge_enemy_ = nullptr;
    float current_stack_damge_ = 0;
    // Percent of its damage; a level-up does not change them.
    int DamageStackOnSoldierIncrease_ = 0, DamageStackOnCastleIncrease_ = 0;
};
