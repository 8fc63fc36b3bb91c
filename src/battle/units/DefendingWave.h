// A spell that shoves all enemies on the ground before it back towards their castle.
#pragma once

#include "battle/units/Suicide.h"

class DefendingWave : public SingleStrikeUnit {
public:
    void OnDeployCompleted() override { isDeployed_ = true; }
    void Resume(const SquadProgress& progress) override;
    void UpdateSoldier(float updateTime) override;
    void Attack() override;  // the push
    bool CheckTargetIntoAreaRange(Vec3 droppedPosition, const IServerBattleObject& target) const override;

private:
    float Forward() const { return IsHome() ? 1.0f : -1.0f; }
    float GetRangeBack() const;
    void AddPushBackEffectToUnit(ServerSoldier& soldier) const;
    Vec3 GetPushBackPos(Vec3 enemyPos) const;
    float CheckDesPosAndCastle(float x, Vec3 enemyPos) const;

    bool isDeployed_ = false;
    float timer_ = 0;  // seconds since it was deployed
};
