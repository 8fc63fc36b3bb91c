#include "battle/units/Druid.h"

#include "battle/sim/UnitFactory.h"

static const UnitKind<Druid> KIND{SOLDIER_RACE::Elf, SOLDIER_CLASS::Druid};

void Druid::Attack() {
    const IServerBattleObject& aimedAt = *EnemyTarget_;
    Later(ARROW.Over(Distance(GetPosition(), aimedAt.GetPosition())), [this, &aimedAt] { DruidAttack(aimedAt); });
}

void Druid::DruidAttack(const IServerBattleObject& aimedAt) {
    if (!IsStillTarget(&aimedAt)) return;
    ServerSoldier* const soldier = EnemyTarget_->AsSoldier();
    if (soldier == nullptr) {
        HitTarget();
        return;
    }
    soldier->Injure(soldier->IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_STUNNING) ? Damage : 0, AsAttacker());
    if (soldier->IBattleObjectIsDead()) return;
    BuffEffect roots;
    roots.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_STUNNING;
    roots.Duration = Design_Data.StunTime;
    roots.TimeToUpdate = 2 * Design_Data.StunTime;
    roots.DruidBurningDamage = Design_Data.Reduce_Damage_Per_Second;
    roots.DruidBurningDurationUnit = Design_Data.Burning_Damage_Duration_Unit;
    soldier->AddBuff(roots, AsBuffGiver());
}
