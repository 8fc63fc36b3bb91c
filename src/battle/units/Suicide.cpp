/*
 * Ends a unit with its own strike: the blow falls at the damage moment, and SetDeath follows when
 * the attack frames are over. SuicideUnit turns lost hit points into the same sequence, with
 * IsInSuicideState_ shutting out further damage and searches.
 */
#include "battle/units/Suicide.h"

void SingleStrikeUnit::UpdateSoldierAttack(float updateTime) {
    TimeToAttack_ += AttackTimeScale * updateTime;
    if (TimeToAttack_ < AttackSpeed + Design_Data.AttackDealDamageFrameIndex) return;
    if (!IsAttackOnce_) {
        IsAttackOnce_ = true;
        Attack();
    } else if (TimeToAttack_ >= AttackSpeed + Design_Data.AttackFrames) {
        SetDeath();
    }
}

void SuicideUnit::Attack() {
    IsInSuicideState_ = true;
    Suicide();
}

void SuicideUnit::Injure(int power, const Attacker& attacker) {
    if (!IsInSuicideState_) ServerSoldier::Injure(power, attacker);
}

void SuicideUnit::CheckDeathState() {
    if (IBattleObjectIsDead() || IsInSuicideState_ || CurrentHp_ > 0) return;
    IsInSuicideState_ = true;
    BuffedList.clear();
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_SKILL_STATE, {GetPosition().x, GetPosition().y});
    SetCurrentState(SOLDIER_STATE::ATTACK);
    // Skips the wait: only AttackDealDamageFrameIndex is left before the strike.
    TimeToAttack_ = AttackSpeed;
    IsAttackOnce_ = false;
}

void SuicideUnit::StartFindEnemy(bool isSendToClient) {
    if (!IsInSuicideState_) ServerSoldier::StartFindEnemy(isSendToClient);
}
