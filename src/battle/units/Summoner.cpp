/*
 * Interrupts a fighting unit at intervals to call up minions. UpdateCooldown marks a summoning as
 * due, which begins at once in the find state and otherwise between two attack rounds. While it
 * lasts, UpdateSummon replaces the base update, then clears the flags and lets the target go.
 */
#include "battle/units/Summoner.h"

#include "battle/sim/HostServerGameManager.h"

constexpr float MINIONS_ABOVE = 0.15f;

void Summoner::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) {
    ServerSoldier::Initialize(soldierData, teamController);
    SkillCooldown_ = soldierData.Cooldown;
}

void Summoner::UpdateSoldier(float updateTime) {
    if (IsInSummonState_) {
        UpdateSummon(updateTime);
    } else {
        ServerSoldier::UpdateSoldier(updateTime);
    }
    // Runs during a summoning too; UpdateCooldown decides itself whether time counts.
    UpdateCooldown(updateTime);
}

void Summoner::UpdateCooldown(float updateTime) {
    if (State() == SOLDIER_STATE::DEPLOY || IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_STUNNING)) return;
    // A resting cooldown stands still from the moment it is due to the end of the summoning. The
    // other sort pauses only during the summoning, so time spent finishing a round already counts
    // towards the next one.
    if (summoning_.isCooldownResting ? CooledSkill_ : IsInSummonState_) return;
    SkillCooldownTime_ += updateTime;
    if (SkillCooldownTime_ < SkillCooldown_) return;
    SkillCooldownTime_ = 0;
    CooledSkill_ = true;
    // In other states only the flag is left behind, for UpdateSoldierAttack to pick up.
    if (State() == SOLDIER_STATE::FIND) SetSummonState();
}

void Summoner::SetSummonState() {
    IsInSummonState_ = true;
    SummonTime_ = 0;
    Velocity_ = {};
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_SKILL_STATE, {GetPosition().x, GetPosition().y});
}

void Summoner::UpdateSummon(float updateTime) {
    SummonTime_ += updateTime;
    // Squad and end take separate updates, so one long update that passes both moments still
    // brings the squad.
    if (!IsSummoned_ && SummonTime_ >= summoning_.squadComesAt) {
        Summon();
        IsSummoned_ = true;
    } else if (SummonTime_ >= summoning_.endsAt) {
        CooledSkill_ = IsInSummonState_ = IsSummoned_ = false;
        Tell(COMMAND_ID::CLIENT_SET_SOLDIER_END_SKILL_STATE, {GetPosition().x, GetPosition().y});
        OnLoseEnemyTarget();
    }
}

void Summoner::Summon() {
    const Vec3 own = GetPosition();
    float offset = 0;
    // Only a building as target moves the squad sideways; otherwise it appears at the summoner's
    // own x.
    if (EnemyTarget_ != nullptr && EnemyTarget_->AsPillar() != nullptr) {
        const bool isTargetRight = EnemyTarget_->GetPosition().x > own.x;
        offset = isTargetRight == IsHome() ? -BoundRange : BoundRange;
    }
    Host().UseSpawnCommand(ClientID, Race, summoning_.minion, Design_Data.Level, Design_Data.CardUpgradeData.Level,
                           own + Vec3{offset, MINIONS_ABOVE});
}

// Unlike other units it finishes a round before it notices that its target is gone, and begins a due summoning between
// two rounds.
void Summoner::UpdateSoldierAttack(float updateTime) {
    TimeToAttack_ += AttackTimeScale * updateTime;
    if (!HasLivingTarget()) {
        if (TimeToAttack_ >= AttackSpeed + Design_Data.AttackFrames * AttackTimeScale) OnLoseEnemyTarget();
        return;
    }
    if (TimeToAttack_ < AttackSpeed + Design_Data.AttackDealDamageFrameIndex) return;
    if (!IsAttackOnce_) {
        IsAttackOnce_ = true;
        Attack();
        // The round can end in a later update at the earliest, even if the time is already up.
        return;
    }
    if (TimeToAttack_ < AttackSpeed + Design_Data.AttackFrames) return;

    TimeToAttack_ = 0;
    IsAttackOnce_ = false;
    DoneAttackRound();
    // Comes before the reach check, so a due summoning goes ahead of a chase. With a resting
    // cooldown, a summoning that fell due outside the find state can start only here, since
    // UpdateCooldown returns early while the flag is set.
    if (CooledSkill_) {
        SetSummonState();
    } else if (!CheckIntoAttackRange(EnemyTarget_)) {
        StartFindEnemy(true);
    }
}
