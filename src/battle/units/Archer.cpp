/*
 * Looks for an archer's target afresh on each call, then attacks, goes round a fence or
 * approaches.
 */
#include "battle/units/Archer.h"

void Archer::UpdateSoldierFind(float updateTime) {
    EnemyTarget_ = nullptr;
    IServerBattleObject* const nearest = FindTargetEnemy();
    // Without a living target the call ends before any movement.
    if (nearest == nullptr || nearest->IBattleObjectIsDead()) return;

    if (CheckIntoAttackRange(nearest)) {
        EnterAttack(*nearest);
    } else if (Field().CheckSoldierIntersectWithFence(GetPosition().xy(), 3 * Design_Data.BoundRange)) {
        TakeDetour(*nearest);
    } else {
        TakeTarget(*nearest);
    }
    MoveToTarget(updateTime);
}
