/*
 * After each attack round against a pillar it searches again, and drops the pillar if the search
 * finds something else.
 */
#include "battle/units/Huntress.h"

#include "battle/sim/UnitFactory.h"

static const UnitKind<Huntress> kindHuntress{SOLDIER_RACE::Elf, SOLDIER_CLASS::Huntress};

void Huntress::DoneAttackRound() {
    ServerSoldier::DoneAttackRound();
    // Tested after the base call, which may change the target.
    if (EnemyTarget_ == nullptr || EnemyTarget_->AsPillar() == nullptr) return;
    const IServerBattleObject* const nearest = FindTargetEnemy();
    if (nearest != nullptr && nearest != EnemyTarget_) OnLoseEnemyTarget();
}
