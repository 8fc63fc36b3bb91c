/*
 * Delivers a debuff by projectile: Attack stores the impact point and waits out the flight, then
 * ShamanAttack hits the target and weakens those around the impact. SpellCaster chooses the
 * targets.
 */
#include "battle/units/Shaman.h"

#include "battle/sim/HostServerGameManager.h"
#include "battle/sim/UnitFactory.h"
#include "battle/units/FlightTime.h"

static const UnitKind<Shaman> kindShaman{SOLDIER_RACE::Orc, SOLDIER_CLASS::Shaman};

void Shaman::Attack() {
    const IServerBattleObject& aimedAt = *EnemyTarget_;
    const Vec3 impact = aimedAt.GetPosition();
    Later(FLIGHT_TIME::CURSE.Over(Distance(GetPosition(), impact)),
          [this, impact, &aimedAt] { ShamanAttack(impact, aimedAt); });
}

void Shaman::ShamanAttack(Vec3 droppedPosition, const IServerBattleObject& aimedAt) {
    if (IsStillTarget(&aimedAt)) {
        HitTarget();
        if (ServerSoldier* const soldier = EnemyTarget_->AsSoldier()) {
            AddAttackDownEffectToUnit(*soldier);
        } else {
            // Named explicitly to pass over SpellCaster's override, which drops a living target
            // quietly and starts the next search itself.
            ServerSoldier::OnLoseEnemyTarget();
        }
    }
    ForEachEnemy([&](ServerSoldier& enemy) {
        // EnemyTarget_ is read at the landing and may differ from aimedAt by then. Units caught
        // here get the debuff without damage.
        if (CheckCanAttackTargetSoldier(enemy, EnemyTarget_) && CheckTargetIntoAreaRange(droppedPosition, enemy))
            AddAttackDownEffectToUnit(enemy);
    });
}

void Shaman::AddAttackDownEffectToUnit(ServerSoldier& soldier) const {
    soldier.AddBuff({.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_ATTACK_DOWN,
                     .Duration = Design_Data.Duration,
                     .AttackBonusPercent = Design_Data.Attack_Buff},
                    AsBuffGiver());
}
