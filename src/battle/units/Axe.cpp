/*
 * The target takes its hit first; the swing then skips it by address, so that one attack does not
 * hurt it twice.
 */
#include "battle/units/Axe.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/Strikes.h"

static const UnitKind<Axe> kindAxe{SOLDIER_RACE::Orc, SOLDIER_CLASS::Axe};

void Axe::Attack() {
    HitTarget();
    ForEachEnemy([this](ServerSoldier& enemy) {
        if (&enemy != EnemyTarget_ && enemy.SoldierType != SOLDIER_TYPE::AIR && IsInSwing(*this, enemy))
            enemy.Injure(Damage, AsAttacker());
    });
}
