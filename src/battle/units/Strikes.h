// Hits and effects that reach beyond the target.
#pragma once

#include "battle/sim/HostServerGameManager.h"

// Every living enemy unit on the field, spells too.
template <class Action>
void ForEachEnemyOnField(const ServerSoldier& attacker, Action action) {
    for (const ServerTeamSoldier* team : attacker.FindEnemyKingdom()->TeamSoldiers) {
        if (team->standsOnWall || team->State() == TEAM_STATE::DEPLOY) continue;
        for (ServerSoldier* enemy : team->Soldiers)
            if (!enemy->IBattleObjectIsDead()) action(*enemy);
    }
}

// Hits every enemy unit besides the target, and of its type, that the test accepts.
template <class Test>
void StrikeBesideTarget(ServerSoldier& attacker, const Attacker& as, Test isReached) {
    attacker.ForEachEnemy([&](ServerSoldier& enemy) {
        if (attacker.CheckCanAttackTargetSoldier(enemy, attacker.GetEnemyTarget()) && isReached(enemy))
            enemy.Injure(attacker.Damage, as);
    });
}

// Hits what stands near the impact of a shot, besides the target.
inline void SplashAround(ServerSoldier& attacker, const Attacker& as, Vec3 impact) {
    StrikeBesideTarget(attacker, as,
                       [&](ServerSoldier& enemy) { return attacker.CheckTargetIntoAreaRange(impact, enemy); });
}

// Whether a blow swung around the attacker reaches the unit.
inline bool IsInSwing(const ServerSoldier& attacker, const ServerSoldier& enemy) {
    const float reach = attacker.Design_Data.Area_Attack_Radius + enemy.GetBoundRange() + attacker.Range;
    return Distance(attacker.GetPosition(), enemy.GetPosition()) <= reach && attacker.IsInLane(enemy.GetPosition().y);
}

// A blow that hits the target and all beside it on the same side of the attacker.
inline void SwingForward(ServerSoldier& attacker) {
    const float ownX = attacker.GetPosition().x;
    const bool isTargetRight = attacker.GetEnemyTarget()->GetPosition().x > ownX;
    attacker.HitTarget();
    StrikeBesideTarget(attacker, attacker.AsAttacker(), [&](ServerSoldier& enemy) {
        return IsInSwing(attacker, enemy) && (enemy.GetPosition().x > ownX) == isTargetRight;
    });
}
