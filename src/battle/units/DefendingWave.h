// A spell that shoves all enemies on the ground before it back towards their castle.
#pragma once

#include "battle/sim/ServerSoldier.h"

class DefendingWave : public ServerSoldier {
public:
    void OnDeployCompleted() override { isDeployed_ = true; }
    void UpdateSoldier(float updateTime) override;
    void UpdateSoldierAttack(float updateTime) override;
    void Attack() override;
    bool CheckTargetIntoAreaRange(Vec3 droppedPosition, const IServerBattleObject& target) const override;

private:
    float Forward() const { return IsHome() ? 1.0f : -1.0f; }
    float GetRangeBack() const;
    void AddPushBackEffectToUnit(ServerSoldier& soldier) const;
    Vec3 GetPushBackPos(Vec3 enemyPos) const;
    float LimitBeforeCastle(float x, Vec3 enemyPos) const;

    bool isDeployed_ = false;
    float timer_ = 0;  // seconds since it was deployed
};
