// The cannon beside a castle: shoots when the host says at whom. The host deals the damage; the ball is only seen.
#pragma once

#include <string>

#include "battle/client/IClientBattleObject.h"
#include "battle/sim/BattleEnums.h"
#include "foundation/VellGameObject.h"

class ClientCannon : public VellGameObject {
public:
    std::string ClientID;
    CANNON_STATE State = CANNON_STATE::STOP;
    int Damage = 0;
    float AttackSpeed = 0, AttackRadius = 0, ExplosionAOE = 0;
    float MaxTimeAttack = 0, TimeAttackDealDamage = 0;

    void Initialize(const std::string& clientID, Vec3 position, float attackSpeed);
    void AssignData(int damage, float attackSpeed, float attackRadius, float explosionAOE, float maxTimeAttack,
                    float timeAttackDealDamage);
    void Upgrade(int damage, float attackSpeed, float attackRadius, float explosionAOE);
    void UpdateCannon(float updateTime);
    void SetFindingState();
    void SetAttackState(const BattleTarget& target);
    void SetAttackSpellCannonBall(Vec3 position);  // in the host's coordinates
    void SetDeathState();
    void SetOpacity(float alpha);
    void PlayInjureAnimation();
    void LevelUpCannon(int level);
};
