#include "battle/units/RestlessShooter.h"

#include "battle/sim/UnitFactory.h"

static const UnitKind<RestlessShooter> GUNNER{SOLDIER_RACE::Human, SOLDIER_CLASS::Gunner};
static const UnitKind<RestlessShooter> ANGEL{SOLDIER_RACE::Elf, SOLDIER_CLASS::Angel};

void RestlessShooter::DoneAttackRound() {
    ServerSoldier::DoneAttackRound();
    if (EnemyTarget_ != nullptr && EnemyTarget_->AsPillar() != nullptr) OnLoseEnemyTarget();
}
