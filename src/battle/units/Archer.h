// How huntresses and fletchers search: they keep clear of fences even where none is in their way, and walk to the
// middle of a wall instead of its nearest point.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Archer : public ServerSoldier {
public:
    Vec3 DetectEnemyPosition(const IServerBattleObject& enemy) const override { return enemy.GetPosition(); }

protected:
    bool MustDetour(const IServerBattleObject&) const override {
        return Field().CheckSoldierIntersectWithFence(GetPosition().xy(), 3 * Design_Data.BoundRange);
    }
};
