/*
 * Adds a growing bonus to each blow on the same target. UpdateSoldierAttack drops the bonus when
 * the target changes, and Attack spends it before raising it, so the first blow is plain.
 */
#include "battle/units/Void.h"

#include "battle/sim/UnitFactory.h"

static const UnitKind<Void> kindVoid{SOLDIER_RACE::Undead, SOLDIER_CLASS::Void};

void Void::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) {
    ServerSoldier::Initialize(soldierData, teamController);
    DamageStackOnSoldierIncrease_ = soldierData.DamageStackOnSoldierIncrease;
    DamageStackOnCastleIncrease_ = soldierData.DamageStackOnCastleIncrease;
}

void Void::UpdateSoldierAttack(float updateTime) {
    if (current_stack_damge_enemy_ != EnemyTarget_) {
        current_stack_damge_enemy_ = EnemyTarget_;
        current_stack_damge_ = 0;
    }
    ServerSoldier::UpdateSoldierAttack(updateTime);
}

void Void::Attack() {
    EnemyTarget_->IBattleObjectInjure(Damage + static_cast<int>(current_stack_damge_), AsAttacker());
    ServerSoldier* const soldier = EnemyTarget_->AsSoldier();
    const int percentMore = soldier != nullptr ? DamageStackOnSoldierIncrease_ : DamageStackOnCastleIncrease_;
    // The bonus stays a float and is cut to whole points only when dealt: with Damage 15 and 10
    // percent, the blows are 15, 16 and 18.
    current_stack_damge_ += static_cast<float>(percentMore * Damage) / 100;
    if (soldier != nullptr)
        soldier->AddBuff({BUFF_EFFECT_TYPE::DEBUFF_ATTACK_DOWN, Design_Data.Duration}, AsBuffGiver());
}
