// Fires rockets that blast around the target, and reloads when its magazine is empty.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Bazooka : public ServerSoldier {
public:
    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) override;
    void UpdateSoldierAttack(float updateTime) override;
    void OnLoseEnemyTarget() override;
    void Attack() override;

private:
    void UpdateReloading(float updateTime);
    void BazookaAttack();

    bool On_Reload_ = false;  // the waiting part of the reload is under way
};
