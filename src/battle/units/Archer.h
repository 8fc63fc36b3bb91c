// How huntresses and fletchers search: they keep clear of fences even where none is in their way, and walk to the
// middle of a wall instead of its nearest point.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Archer : public ServerSoldier {
public:
    void UpdateSoldierFind(float updateTime) override;
    Vec3 DetectEnemyPosition(const IServerBattleObject& enemy) const override { return enemy.GetPosition(); }
};
