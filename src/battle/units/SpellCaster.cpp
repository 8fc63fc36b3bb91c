/*
 * Chooses targets for units that spread a debuff. FindSoldier weighs the debuff, air against
 * ground, and distance; GetNearestEnemyTarget then puts the nearest building first if it stands in
 * between. DoneAttackRound drops the target after each round, which makes a new choice necessary.
 */
#include "battle/units/SpellCaster.h"

#include <algorithm>

#include "battle/sim/HostServerGameManager.h"
#include "design/DesignHelper.h"

void SpellCaster::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) {
    ServerSoldier::Initialize(soldierData, teamController);
    rangeFindTroopBack_ = DesignHelper::GetDesignOverall(1).RangeFindTroopBack;
}

// A building that stands between the caster and the unit it would choose comes first.
IServerBattleObject* SpellCaster::GetNearestEnemyTarget() {
    ServerSoldier* const soldier = FindSoldier();
    const Vec3 own = GetPosition();
    ServerPillar* nearest = nullptr;
    float nearestDistance = 0;
    ForEachEnemyPillar([&](ServerPillar& pillar) {
        // Measured to the building's edge: a centre 6 away with a BoundRange of 2 counts as 4.
        const float distance = Distance(own, pillar.GetPosition()) - pillar.BoundRange;
        if (nearest != nullptr && distance >= nearestDistance) return;
        nearest = &pillar;
        nearestDistance = distance;
    });
    if (soldier == nullptr) return nearest;
    if (nearest == nullptr) return soldier;
    // The list form returns values: one of the two is a temporary.
    const auto [left, right] = std::minmax({own.x, soldier->GetPosition().x});
    // Only x matters. For a caster at 2 and a unit at 8, a building at 5 comes first, while one at
    // 9 is passed over.
    const bool isBetween = nearest->Position.x >= left && nearest->Position.x <= right;
    return isBetween ? static_cast<IServerBattleObject*>(nearest) : soldier;
}

ServerSoldier* SpellCaster::FindSoldier() {
    const Vec3 own = GetPosition();
    const bool canHitAir = TargetTypes.Contains(SOLDIER_TYPE::AIR);
    const auto distanceTo = [&](const ServerSoldier& soldier) {
        return (soldier.GetPosition() - own).xy().LengthSquared();
    };
    // Units behind the caster count only up to the shorter distance. With a Range of 3, a
    // RangeFindTroopBack of 1 and a RangeFind of 6, a gap of 5 is accepted ahead but not behind.
    const float close = rangeFindTroopBack_ + Range, ahead = std::max(close, Design_Data.RangeFind);

    ServerSoldier* best = nullptr;
    bool hasSeenFree = false;  // from then on only units without the debuff count
    ForEachEnemyNear(own, ahead + BoundRange, [&](ServerSoldier& enemy) {
        if (!CheckCanAttackSoldierType(enemy.SoldierType) || enemy.IBattleObjectIsDead()) return;
        const float enemyX = enemy.GetPosition().x;
        // The home side looks towards growing x, the other side towards falling x.
        const bool isAhead = IsHome() ? enemyX > own.x : enemyX < own.x;
        const float gap = Distance(own, enemy.GetPosition()) - (enemy.BoundRange + BoundRange);
        if (gap > (isAhead ? ahead : close)) return;
        const bool isFree = !enemy.IsHaveBuff(debuff_);
        if (hasSeenFree && !isFree) return;

        // True only when the two differ in type. If one of them flies it wins here, whatever the
        // distances.
        const bool prefersAir = canHitAir && best != nullptr && best->SoldierType != enemy.SoldierType;
        if (best == nullptr) {
            best = &enemy;
        } else if (prefersAir && enemy.SoldierType == SOLDIER_TYPE::AIR) {
            best = &enemy;
        } else if (prefersAir && best->SoldierType == SOLDIER_TYPE::AIR) {
            // Being free of the debuff beats being nearer as long as the best unit carries it.
            // Otherwise the nearer one wins, and a tie keeps the earlier.
            return;
        } else if (distanceTo(enemy) < distanceTo(*best) || (!hasSeenFree && isFree)) {
            best = &enemy;
        }
        // Tells of the best unit, not of the one just visited: a free unit passed over for a
        // flying one has already returned above.
        hasSeenFree = hasSeenFree || !best->IsHaveBuff(debuff_);
    });
    return best;
}

// The views need not hear of a target that still lives: the next one follows at once.
void SpellCaster::OnLoseEnemyTarget() {
    if (!HasLivingTarget()) {
        ServerSoldier::OnLoseEnemyTarget();
        return;
    }
    // The base version is not called on this path, so the round must be reset here, or the next
    // target would inherit a half-run attack.
    TimeToAttack_ = 0;
    IsAttackOnce_ = false;
    EnemyTarget_ = nullptr;
    StartFindEnemy(false);
}

void SpellCaster::DoneAttackRound() {
    ServerSoldier::DoneAttackRound();
    // The base version by name, because the override would take its quiet path for a target that
    // still lives.
    ServerSoldier::OnLoseEnemyTarget();
}
