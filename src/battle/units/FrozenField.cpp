/*
 * The field idles until its state first becomes FIND, which it turns into ATTACK at once; only
 * there does its time run down, and at zero it dies. During the attack it looks again and again
 * for enemies inside and chills those not slowed yet. How long it lasts, whom it may slow and for
 * how long are virtual, so a derived field can change them and keep this course.
 */
#include "battle/units/FrozenField.h"

#include <algorithm>

#include "battle/sim/UnitFactory.h"
#include "battle/units/Strikes.h"

static const UnitKind<FrozenField> kindFrozenField{SOLDIER_RACE::Spell, SOLDIER_CLASS::FrozenField};

void FrozenField::Resume(const SquadProgress& progress) {
    timer_ = progress.secondsFighting;
}

// Its time begins to run when the first enemy comes near, or in.
void FrozenField::UpdateSoldier(float updateTime) {
    if (State() == SOLDIER_STATE::FIND) SetCurrentState(SOLDIER_STATE::ATTACK);
    if (State() == SOLDIER_STATE::ATTACK) {
        timer_ += updateTime;
        // It dies before the base update, so no chill is given from there with no time left.
        if (SecondsLeft() <= 0) {
            SetDeath();
            return;
        }
    }
    ServerSoldier::UpdateSoldier(updateTime);
}

void FrozenField::UpdateSoldierAttack(float updateTime) {
    TimeToAttack_ += AttackTimeScale * updateTime;
    // The attack clock is not set back here: once past the mark, each further call chills whoever
    // has newly come in.
    if (TimeToAttack_ >= AttackSpeed + Design_Data.AttackDealDamageFrameIndex) OnFrozenFieldAddEffect();
}

// Whomever else it sees: who hovers beside it must not keep it from those who cross it.
bool FrozenField::MustFightAtOnce() const {
    // One enemy inside is enough, but spells do not count.
    bool isEntered = false;
    ForEachEnemyOnField(*this, [&](const ServerSoldier& enemy) {
        isEntered |= enemy.SoldierType != SOLDIER_TYPE::SPELL && CheckTargetIntoAreaRange(GetPosition(), enemy);
    });
    return isEntered;
}

void FrozenField::OnFrozenFieldAddEffect() {
    const Vec3 centre = GetPosition();
    ForEachEnemyOnField(*this, [&](ServerSoldier& enemy) {
        if (CheckTargetIntoAreaRange(centre, enemy) && CanSlow(enemy)) AddMoveSpeedDownAndAttackEffectToUnit(enemy);
    });
}

bool FrozenField::CanSlow(const ServerSoldier& enemy) const {
    // Either kind of slowing bars a new one, so chills do not add up and are renewed only after
    // they have run out.
    return !enemy.IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_FROZEN_SLOW) && !enemy.IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_SLOW);
}

// No chill outlasts the field.
float FrozenField::SlowSeconds() const {
    // With a Duration of 3 and 1.2 seconds left, the chill lasts 1.2.
    return std::min(Design_Data.Duration, SecondsLeft());
}

void FrozenField::AddMoveSpeedDownAndAttackEffectToUnit(ServerSoldier& soldier) const {
    soldier.AddBuff({.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_FROZEN_SLOW,
                     .Duration = SlowSeconds(),
                     .AttackSpeedBonusPercent = Design_Data.Attack_Speed_Buff,
                     .SpeedBonusPercent = Design_Data.Speed_Buff},
                    AsBuffGiver());
}
