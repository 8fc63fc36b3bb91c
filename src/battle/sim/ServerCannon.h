// The cannon behind a kingdom's wall. It works once the wall has been damaged.
#pragma once

#include <string>

#include "battle/sim/BattleEnums.h"
#include "engine/core/Math.h"

class HostServerGameManager;
class ServerSoldier;

class ServerCannon {
public:
    static constexpr float DISTANCE_TO_SHOT_CANNON_BALL = 1.35f;  // up to here a shot counts as near
    // Flight times in the views, in seconds.
    static constexpr float CANNON_BALL_FLY_DURATION = 0.4f;
    static constexpr float CANNON_BALL_FLY_INSTANT_DURATION = 0.2f;
    static constexpr float CANNON_BALL_FLY_DIRECTLY_DURATION = 0.35f;
    static constexpr float SPELL_CANNON_BALL_FLY_DURATION = 1.5f;
    static constexpr float SPELL_CANNON_BALL_FLY_INSTANT_DURATION = 1.0f;
    static constexpr float SPELL_CANNON_BALL_FLY_DIRECTLY_DURATION = 1.0f;

    ServerCannon(HostServerGameManager& host, std::string clientID, Vec3 position, float attackSpeed);

    CANNON_STATE State = CANNON_STATE::STOP;
    std::string ClientID;
    int Damage = 0;
    float AttackSpeed = 0;
    float AttackRadius = 0;
    float ExplosionAOE = 0;
    float MaxTimeAttack = 0;         // length of a cycle beyond AttackSpeed
    float TimeAttackDealDamage = 0;  // moment of the shot beyond AttackSpeed
    Vec3 Position;
    float ExplosionImpulse = 0, ExplosionImpulseOnAir = 0;
    int MaxTargets = 0;

    void Upgrade(int damage, float attackSpeed, float attackRadius, float explosionAOE);
    void UpdateCannon(float updateTime);
    void SetCannonFind();
    void SetCannonStop() { State = CANNON_STATE::STOP; }
    void SetDeathState() { State = CANNON_STATE::DEATH; }
    // The shot of the cannon-ball spell: asked for by the spell's view on the host.
    void AttackToPosition(Vec3 position, const std::string& targetClientId);
    const ServerSoldier* GetEnemyTarget() const { return EnemyTarget_; }

private:
    void UpdateFinding();
    void UpdateAttack(float updateTime);
    void Attack();
    void CannonBallDropped(Vec3 position, SOLDIER_TYPE targetType);
    bool IsInReach(const ServerSoldier& soldier) const;  // only x counts

    HostServerGameManager& host_;
    ServerSoldier* EnemyTarget_ = nullptr;
    float TimeToAttack_ = 0;  // keeps its value from target to target
    bool IsAttackOnce_ = false;
};
