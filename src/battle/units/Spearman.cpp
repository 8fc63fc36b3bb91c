/*
 * Spends a stock of harpoons in a fixed rhythm: one single throw, then pairs in the berserk state
 * until the stock is gone, then a pause that refills it. HandleUpdateAttack picks the phase,
 * NumberChainShoots_ counts through all of them, and CooldownNumberHit starts the cycle over.
 */
#include "battle/units/Spearman.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/FlightTime.h"

static const UnitKind<Spearman> kindSpearman{SOLDIER_RACE::Orc, SOLDIER_CLASS::Spearman};

// Seconds into a combo.
constexpr float FIRST_THROW = 0.3f, SECOND_THROW = 0.49f, COMBO_END = 0.63f;
// Stretches the flight of a pair's second harpoon: 0.4 seconds become 0.5.
constexpr float SECOND_HARPOON_FLY_FACTOR = 1.25f;

void Spearman::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) {
    ServerSoldier::Initialize(soldierData, teamController);
    stock_ = soldierData.NumberShoots;
    CooldownResetNumberChainsTimeMax_ = soldierData.ChainCooldown;
}

float Spearman::SecondsPerThrow(const Ser_Soldier& record) {
    const float single = record.Attack_Speed - record.CardUpgradeData.ReduceAtkSpeed + record.AttackFrames;
    // A stock of 5 makes 2 combos. With 1.5 seconds for the single throw and a ChainCooldown of 3,
    // that is (1.5 + 2 * 0.63 + 3) / 5 = 1.152 seconds a throw. A stock of 4 also makes 2, since
    // the last combo runs its full length with one harpoon. NumberShoots is the divisor and must
    // not be zero.
    const int combos = record.NumberShoots / 2;  // the first throw is none of theirs
    return (single + float(combos) * COMBO_END + record.ChainCooldown) / float(record.NumberShoots);
}

void Spearman::UpdateSoldier(float updateTime) {
    ServerSoldier::UpdateSoldier(updateTime);
    if (!IsInBerserkState_ && !IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_STUNNING)) CooldownNumberHit(updateTime);
}

void Spearman::HandleUpdateAttack(float updateTime) {
    if (IsInBerserkState_) {
        UpdateBerserkState(updateTime);
    } else {
        UpdateSoldierAttack(updateTime);
    }
}

// The single throw before the combos.
void Spearman::UpdateSoldierAttack(float updateTime) {
    if (EnemyTarget_ == nullptr) return;
    TimeToAttack_ += AttackTimeScale * updateTime;
    // With an AttackSpeed of 1, a damage moment of 0.3 and AttackFrames of 0.8, the throw comes at
    // 1.3 and the combos start at 1.8. Once the stock is used up neither branch below applies, and
    // the unit waits for CooldownNumberHit to clear timer and flag.
    if (TimeToAttack_ < AttackSpeed + Design_Data.AttackDealDamageFrameIndex) return;
    if (!IsAttackOnce_) {
        IsAttackOnce_ = true;
        ++NumberChainShoots_;
        Attack();
    } else if (TimeToAttack_ >= AttackSpeed + Design_Data.AttackFrames && HasHarpoons()) {
        EndCombo();
        StartBerserkSkill();
    }
}

void Spearman::UpdateBerserkState(float updateTime) {
    if (!HasLivingTarget()) {
        // Only the unfinished combo is dropped. The berserk state stays, so the next target faces
        // a new combo without another single throw.
        EndCombo();
        OnLoseEnemyTarget();
        return;
    }
    // The combo goes on when the target is in reach again.
    if (!CheckIntoAttackRange(EnemyTarget_)) StartFindEnemy(true);

    TimeToAttackInBerserk_ += AttackTimeScale * updateTime;
    // An update takes at most one of these steps, so even a long one cannot throw both harpoons at
    // once.
    if (thrownInCombo_ == 0) {
        if (TimeToAttackInBerserk_ >= FIRST_THROW) ThrowInCombo(1);
    } else if (thrownInCombo_ == 1) {
        if (TimeToAttackInBerserk_ >= SECOND_THROW) ThrowInCombo(SECOND_HARPOON_FLY_FACTOR);
    } else if (TimeToAttackInBerserk_ >= COMBO_END) {
        EndCombo();
        if (HasHarpoons()) {
            DoneAttackRound();
            return;
        }
        if (EnemyTarget_->AsPillar() != nullptr) OnLoseEnemyTarget();
        EndBerserkSkill();
    }
}

void Spearman::ThrowInCombo(float flyDurationFactor) {
    if (HasHarpoons()) Throw(flyDurationFactor);
    // Counts even when no harpoon was left, so that the combo still moves on to its end. The count
    // may thus pass stock_, which the less-than in HasHarpoons allows for.
    ++NumberChainShoots_;
    ++thrownInCombo_;
}

void Spearman::EndCombo() {
    TimeToAttackInBerserk_ = 0;
    thrownInCombo_ = 0;
}

void Spearman::StartBerserkSkill() {
    IsStopCooldownSkill_ = false;
    IsInBerserkState_ = true;
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_SKILL_STATE, {GetPosition().x, GetPosition().y});
}

void Spearman::EndBerserkSkill() {
    IsStopCooldownSkill_ = false;
    IsInBerserkState_ = false;
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_END_SKILL_STATE, {GetPosition().x, GetPosition().y});
}

void Spearman::CooldownNumberHit(float updateTime) {
    if (IsStopCooldownSkill_) return;
    CooldownResetNumberChainsTime_ += updateTime;
    if (CooldownResetNumberChainsTime_ <= CooldownResetNumberChainsTimeMax_) return;
    CooldownResetNumberChainsTime_ = 0;
    IsStopCooldownSkill_ = true;
    // Timer and flag go back together with the count, so a full stock opens with the single throw
    // after a whole AttackSpeed wait.
    NumberChainShoots_ = 0;
    TimeToAttack_ = 0;
    IsAttackOnce_ = false;
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_SPEARMAN_RESET_CHAINS);
}

void Spearman::ChangeFromFindToAttackState() {
    // Sets the state and nothing else, so a resumed fight keeps its timer and flag.
    SetCurrentState(SOLDIER_STATE::ATTACK);
}

void Spearman::OnLoseEnemyTarget() {
    // Kept across the base call: a change of target must neither restart the wait nor earn a
    // second single throw from the same stock.
    const float timeToAttack = TimeToAttack_;
    const bool isAttackOnce = IsAttackOnce_;
    ServerSoldier::OnLoseEnemyTarget();
    TimeToAttack_ = timeToAttack;
    IsAttackOnce_ = isAttackOnce;
}

// Hits what it was thrown at, wherever that has gone.
void Spearman::Throw(float flyDurationFactor) {
    IServerBattleObject& aimedAt = *EnemyTarget_;
    const float flyDuration = FLIGHT_TIME::AXE.Over(Distance(GetPosition(), aimedAt.GetPosition()));
    // Damage is read when the harpoon arrives, so a change during the flight counts.
    Later(flyDuration * flyDurationFactor, [this, &aimedAt] { aimedAt.IBattleObjectInjure(Damage, AsAttacker()); });
}
