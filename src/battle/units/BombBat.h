// Bats that explode and slow down all around them: the bomb bat and the minions of the bomb ship. Those of one kind
// spread over the enemy.
#pragma once

#include "battle/units/Suicide.h"

class BombBat : public SuicideUnit {
public:
    IServerBattleObject* GetNearestEnemyTarget() override;

protected:
    void Suicide() override;

private:
    ServerSoldier* GetNeighborOfEnemy(const ServerSoldier& nearest);
    // Calls the action with every other living bat of this kind nearby until it answers true.
    template <class Test>
    bool IsAnyOfFlock(Test test) const;
    void AddMoveSpeedDownEffectToUnit(ServerSoldier& soldier) const;

    const ServerSoldier* chosen_ = nullptr;
};
