/*
 * The curse lands after its flight time, and only if its target is still the same. Soldiers are
 * rooted by a buff; anything else takes a plain hit.
 */
#include "battle/units/Druid.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/FlightTime.h"

static const UnitKind<Druid> kindDruid{SOLDIER_RACE::Elf, SOLDIER_CLASS::Druid};

void Druid::Attack() {
    const IServerBattleObject& aimedAt = *EnemyTarget_;
    Later(FLIGHT_TIME::CURSE.Over(Distance(GetPosition(), aimedAt.GetPosition())),
          [this, &aimedAt] { DruidAttack(aimedAt); });
}

void Druid::DruidAttack(const IServerBattleObject& aimedAt) {
    // The object aimed at serves only for this comparison; all that follows goes through the
    // current target.
    if (!IsStillTarget(&aimedAt)) return;
    ServerSoldier* const soldier = EnemyTarget_->AsSoldier();
    if (soldier == nullptr) {
        HitTarget();
        return;
    }
    // The old root must be looked for before the new one is added, or even the first curse would
    // do full damage.
    soldier->Injure(soldier->IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_STUNNING) ? Damage : 0, AsAttacker());
    AddStunningDebuffToUnit(*soldier);
}

void Druid::AddStunningDebuffToUnit(ServerSoldier& soldier) const {
    soldier.AddBuff({.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_STUNNING,
                     .Duration = Design_Data.StunTime,
                     .DruidBurningDamage = Design_Data.Reduce_Damage_Per_Second,
                     .DruidBurningDurationUnit = Design_Data.Burning_Damage_Duration_Unit},
                    AsBuffGiver());
}
