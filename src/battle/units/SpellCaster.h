// Druids and shamans: each round puts a debuff on another enemy. They choose their target anew after every round, and
// prefer those that don't carry the debuff yet.
#pragma once

#include "battle/sim/ServerSoldier.h"

class SpellCaster : public ServerSoldier {
public:
    explicit SpellCaster(BUFF_EFFECT_TYPE debuff) : debuff_(debuff) {}

    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) override;
    IServerBattleObject* GetNearestEnemyTarget() override;
    void OnLoseEnemyTarget() override;
    void DoneAttackRound() override;

private:
    ServerSoldier* FindSoldier();

    const BUFF_EFFECT_TYPE debuff_;
    float rangeFindTroopBack_ = 0;
};
