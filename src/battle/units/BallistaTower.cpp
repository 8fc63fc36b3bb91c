/*
 * Launches bolts and lets them do their damage in flight. An attack only fills a free slot of
 * arrow_list_ with a start, an end and a flight time; from then on each tick moves the bolt along
 * that line and hurts what lies at its new position. The ids kept with the bolt stop later ticks
 * of the same flight from hurting the same enemy again. CheckAttackForPillars works apart from the
 * bolts, with delayed blows.
 */
#include "battle/units/BallistaTower.h"

#include <algorithm>

#include "battle/sim/HostServerGameManager.h"
#include "battle/sim/UnitFactory.h"

static const UnitKind<BallistaTower> kindBallistaTower{SOLDIER_RACE::Tower, SOLDIER_CLASS::BallistaTower};

constexpr float ARROW_FLY_DURATION = 0.2f;
constexpr float BUILDING_DAMAGE = 0.3f;  // share that towers, castles and walls take
constexpr float STRIKE_SPEED = 10;       // units a second
constexpr float BUILDING_RANGE = 1, BUILDING_BOUND_RANGE = 0.5f;

void BallistaTower::UpdateSoldier(float updateTime) {
    ServerSoldier::UpdateSoldier(updateTime);
    UpdateArrows(updateTime);
}

void BallistaTower::Attack() {
    // A slot whose flight time has run out is free. With all five bolts in the air the attack ends
    // here and no bolt is launched.
    const auto idle = std::find_if(arrow_list_.begin(), arrow_list_.end(),
                                   [](const BallistaArrow& arrow) { return arrow.current_move_time <= 0; });
    if (idle == arrow_list_.end()) return;
    const Vec3 own = GetPosition();
    idle->begin_position = own;
    // The end point lies Range away from the tower in the direction of the target, not at the
    // target. With a Range of 10 and a target 4 units away, the bolt flies 6 units past it.
    idle->destination_position = own + (EnemyTarget_->GetPosition() - own).Normalized() * Design_Data.Range;
    idle->current_move_time = ARROW_FLY_DURATION;
    // The slot still holds the hits of its previous flight. Left in place, they would spare those
    // enemies from this bolt.
    idle->hitted_enemy_id_list.clear();
}

void BallistaTower::UpdateArrows(float updateTime) {
    for (BallistaArrow& arrow : arrow_list_) {
        if (arrow.current_move_time <= 0) continue;
        arrow.current_move_time -= updateTime;
        // Runs from 0 at the tower towards 1 at the end: with 0.05 of the 0.2 seconds left it is
        // 0.75. The last tick can take the time below zero and this share above 1.
        const float flown = 1 - arrow.current_move_time / ARROW_FLY_DURATION;
        CheckArrowHit(arrow, Lerp(arrow.begin_position, arrow.destination_position, flown));
    }
}

bool BallistaTower::BallistaArrow::IsHittedEnemy(EnemyId enemyId) const {
    return std::ranges::count(hitted_enemy_id_list, enemyId) > 0;
}

void BallistaTower::CheckArrowHit(BallistaArrow& arrow, Vec3 position) {
    ForEachEnemy([&](ServerSoldier& enemy) {
        const BallistaArrow::EnemyId id{enemy.TeamID, enemy.SoldierID};
        if (enemy.GetTeamSoldier().TeamType == SOLDIER_TYPE::AIR || arrow.IsHittedEnemy(id)) return;
        const Ser_Soldier& record = enemy.Design_Data;
        if (!CheckPositionIntoAreaTarget(position, enemy.GetPosition(), record.Range, record.BoundRange)) return;
        enemy.Injure(enemy.SoldierType == SOLDIER_TYPE::TOWER ? DamageToBuildings() : Damage, AsAttacker());
        arrow.hitted_enemy_id_list.push_back(id);
    });
    ForEachEnemyPillar([&](ServerPillar& pillar) {
        // Units and buildings share one list, so the -1 keeps pillar 3 apart from soldier 3 of a
        // squad.
        const BallistaArrow::EnemyId id{-1, pillar.PillarID};
        if (arrow.IsHittedEnemy(id)) return;
        if (!CheckPositionIntoAreaTarget(position, pillar.GetPosition(), BUILDING_RANGE, BUILDING_BOUND_RANGE)) return;
        pillar.Injure(DamageToBuildings(), AsAttacker());
        arrow.hitted_enemy_id_list.push_back(id);
    });
}

int BallistaTower::DamageToBuildings() const {
    // The cast cuts off the fraction: a Damage of 25 gives 7, and a Damage of 3 gives 0.
    return static_cast<int>(Damage * BUILDING_DAMAGE);
}

void BallistaTower::CheckAttackForPillars(const std::vector<std::unique_ptr<ServerPillar>>& pillars,
                                          float distToTarget) {
    if (EnemyTarget_ == nullptr) return;
    for (const std::unique_ptr<ServerPillar>& pillar : pillars)
        if (!pillar->IBattleObjectIsDead() && CheckTargetIntoOneLine(EnemyTarget_->GetPosition(), *pillar))
            Later(GetTimeToTarget(*pillar, distToTarget),
                  [this, struck = pillar.get()] { struck->Injure(DamageToBuildings(), AsAttacker()); });
}

// The delay shrinks with the distance from the tower. With a distToTarget of 8, a building 3 units
// away is struck after 0.5 seconds and one 6 units away after 0.2.
float BallistaTower::GetTimeToTarget(const IServerBattleObject& target, float distToTarget) const {
    return (distToTarget - Distance(GetPosition(), target.GetPosition())) / STRIKE_SPEED;
}
