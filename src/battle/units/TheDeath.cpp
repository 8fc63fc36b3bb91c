/*
 * Keeps to one victim, looked up by team and soldier id, and strikes it through SuicideUnit.
 */
#include "battle/units/TheDeath.h"

#include "battle/sim/HostServerGameManager.h"
#include "battle/sim/UnitFactory.h"

static const UnitKind<TheDeath> kindTheDeath{SOLDIER_RACE::Spell, SOLDIER_CLASS::TheDeath};

IServerBattleObject* TheDeath::FindTargetEnemy() {
    const ServerKingdom* const enemy = FindEnemyKingdom();
    ServerSoldier* const victim =
        enemy != nullptr ? enemy->GetSoldierFromKingdom(TargetTeamId_, TargetSoldierId_) : nullptr;
    if (victim != nullptr && !victim->IBattleObjectIsDead()) return victim;
    // Without a victim the spell runs its death sequence, in which Suicide finds no living target
    // and does nothing.
    CurrentHp_ = 0;
    CheckDeathState();
    return nullptr;
}

void TheDeath::Suicide() {
    if (!HasLivingTarget()) return;
    // With 500 maximum hit points and a SpecialDamge of 20 the threshold is 100: a victim at 90
    // takes 100, one at 101 takes Damage.
    const int threshold = EnemyTarget_->GetIBattleObjectMaxHP() * Design_Data.SpecialDamge / 100;
    const bool isWeak = EnemyTarget_->GetIBattleObjectCurrentHP() <= threshold;
    EnemyTarget_->IBattleObjectInjure(isWeak ? threshold : Damage, AsAttacker());
}
