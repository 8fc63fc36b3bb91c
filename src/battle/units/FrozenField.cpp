#include "battle/units/FrozenField.h"

#include <algorithm>

#include "battle/sim/UnitFactory.h"
#include "battle/units/Strikes.h"

static const UnitKind<FrozenField> KIND{SOLDIER_RACE::Spell, SOLDIER_CLASS::FrozenField};

// Its time begins to run when the first enemy comes near.
void FrozenField::UpdateSoldier(float updateTime) {
    if (State() == SOLDIER_STATE::FIND) SetCurrentState(SOLDIER_STATE::ATTACK);
    if (State() == SOLDIER_STATE::ATTACK) {
        timer_ += updateTime;
        if (SecondsLeft() <= 0) {
            SetDeath();
            return;
        }
    }
    ServerSoldier::UpdateSoldier(updateTime);
}

void FrozenField::UpdateSoldierAttack(float updateTime) {
    TimeToAttack_ += AttackTimeScale * updateTime;
    if (TimeToAttack_ >= AttackSpeed + Design_Data.AttackDealDamageFrameIndex) OnFrozenFieldAddEffect();
}

void FrozenField::OnFrozenFieldAddEffect() {
    const Vec3 centre = GetPosition();
    ForEachEnemyOnField(*this, [&](ServerSoldier& enemy) {
        if (enemy.IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_FROZEN_SLOW) || enemy.IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_SLOW)) return;
        if (CheckTargetIntoAreaRange(centre, enemy)) SlowDown(enemy);
    });
}

// No slow outlasts the field.
void FrozenField::SlowDown(ServerSoldier& soldier) const {
    BuffEffect slow;
    slow.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_FROZEN_SLOW;
    slow.AttackSpeedBonusPercent = Design_Data.Attack_Speed_Buff;
    slow.SpeedBonusPercent = Design_Data.Speed_Buff;
    slow.Duration = std::min(Design_Data.Duration, SecondsLeft());
    slow.TimeToUpdate = 2 * Design_Data.Duration;
    if (slow.Duration > 0) soldier.AddBuff(slow, AsBuffGiver());
}
