// The cannon beside a castle: shoots when the host says at whom. The host deals the damage; the ball is only seen.
#pragma once

#include <string>

#include "battle/client/IClientBattleObject.h"
#include "battle/sim/BattleEnums.h"
#include "engine/core/Routine.h"
#include "engine/draw/SkeletonRenderer.h"
#include "foundation/VellGameObject.h"

class CannonLevelUp;

class ClientCannon : public VellGameObject {
public:
    std::string ClientID;
    CANNON_STATE State = CANNON_STATE::STOP;
    int Damage = 0;
    float AttackSpeed = 0;  // seconds of rest before each shot
    float AttackRadius = 0, ExplosionAOE = 0;
    float MaxTimeAttack = 0;         // of one shot, after the rest
    float TimeAttackDealDamage = 0;  // when the ball leaves the barrel, after the rest

    // Parts of its template.
    Ref<SkeletonRenderer> BodySkeleton, FootSkeleton;
    Ref<Object> Bulleye, BulleyeSpell;  // where the balls start

    void Initialize(const std::string& clientID, Vec3 position, float attackSpeed);
    void AssignData(int damage, float attackSpeed, float attackRadius, float explosionAOE, float maxTimeAttack,
                    float timeAttackDealDamage);
    void Upgrade(int damage, float attackSpeed, float attackRadius, float explosionAOE);
    void UpdateCannon(float updateTime);
    void SetFindingState();
    void SetAttackState(const BattleTarget& target);
    void SetAttackSpellCannonBall(Vec3 position);  // in the host's coordinates
    float SecondsOfSpell(Vec2 target) const;       // that its ball flies
    void SetDeathState();
    void SetOpacity(float alpha);
    void PlayInjureAnimation();
    void LevelUpCannon(int level);

    // Only the movements; its state stays.
    enum ANIM { LOSE_ANIM, ATTACK_ANIM, STAND_ANIM };
    void Attack() { SetAnimation(ATTACK_ANIM, false, 1); }
    void Death() { SetAnimation(LOSE_ANIM, false, 1); }
    Routine SetDelayAnimation(ANIM animIndex, bool isLoop);  // a frame later

    void Describe(Fields& f) override;
    void Created() override;

private:
    void SetAnimation(ANIM animIndex, bool isLoop, float timeScale);
    void Fire();
    bool IsFar(Vec2 target) const;
    void State_End(const TrackEntry& entry);

    Ref<CannonLevelUp> levelUp_;
    BattleTarget EnemyTarget_;
    float timeToAttack_ = 0;
    bool isAttackOnce_ = false, isShooted_ = false;
};
