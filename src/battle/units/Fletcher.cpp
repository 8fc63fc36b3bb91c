/*
 * Each volley first gathers targets around the current enemy, then deals its arrows out among them
 * in turn and tells the views where they come down. Every arrow gets its own scatter and its own
 * delay. The distance decides whom it hurts on landing: a far arrow the object it was shot at, a
 * near one the target held at that moment.
 */
#include "battle/units/Fletcher.h"

#include <algorithm>
#include <cmath>

#include "battle/sim/UnitFactory.h"
#include "battle/units/FlightTime.h"
#include "battle/units/Strikes.h"

static const UnitKind<Fletcher> kindFletcher{SOLDIER_RACE::Undead, SOLDIER_CLASS::Fletcher};

constexpr float ARROW_DETECT_RADIUS = 1;
constexpr float SCATTER = 0.9f;     // share of the aimed object's radius
constexpr float AIR_HEIGHT = 0.7f;  // how far above its place the views show a flying unit

bool Fletcher::Targets::Contains(const IServerBattleObject* target) const {
    // Only the first count entries are searched, as the rest of the array is not set.
    return std::find(items.begin(), items.begin() + count, target) != items.begin() + count;
}

void Fletcher::Attack() {
    const Targets targets = ChooseTargets();
    std::array<Vec2, ARROW_NUMBER> shown;
    // The remainder deals the arrows out: a lone target gets all three, two get them as first,
    // second, first. A fourth target gets none.
    for (size_t arrow = 0; arrow < shown.size(); ++arrow) shown[arrow] = Shoot(*targets.items[arrow % targets.count]);
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_FETCHER_TARGETS,
         {shown[0].x, shown[0].y, shown[1].x, shown[1].y, shown[2].x, shown[2].y});
}

Fletcher::Targets Fletcher::ChooseTargets() {
    Targets targets;
    targets.Add(EnemyTarget_);
    // Each of the two passes can add a unit and a building. If the first finds both, the list
    // holds three, and the second pass can still add a unit as the fourth, but no building.
    for (int pass = 1; pass < ARROW_NUMBER; ++pass) {
        if (ServerSoldier* const neighbour = FindNeighbour(targets)) targets.Add(neighbour);
        if (targets.count >= ARROW_NUMBER) continue;
        // A building can take two arrows, so it is not looked up among the targets.
        if (ServerPillar* const pillar = FindNeighbourPillar()) targets.Add(pillar);
    }
    return targets;
}

ServerSoldier* Fletcher::FindNeighbour(const Targets& taken) const {
    const Vec3 centre = EnemyTarget_->GetPosition();
    ServerSoldier* nearest = nullptr;
    // This is the search limit at first and the best gap later. The gap runs to the unit's edge:
    // 1.4 away with a radius of 0.5 makes 0.9, which is near enough. Of equal gaps the first found
    // wins.
    float nearestGap = ARROW_DETECT_RADIUS;
    ForEachEnemyOnField(*this, [&](ServerSoldier& enemy) {
        if (taken.Contains(&enemy) || enemy.SoldierType == SOLDIER_TYPE::SPELL) return;
        const float gap = Distance(centre, enemy.GetPosition()) - enemy.BoundRange;
        if (gap > nearestGap || (nearest != nullptr && gap == nearestGap)) return;
        nearest = &enemy;
        nearestGap = gap;
    });
    return nearest;
}

ServerPillar* Fletcher::FindNeighbourPillar() const {
    const Vec3 centre = EnemyTarget_->GetPosition();
    for (const std::unique_ptr<ServerPillar>& pillar : FindEnemyKingdom()->Pillars) {
        if (pillar->IBattleObjectIsDead()) continue;
        const Vec3 distance = pillar->GetPosition() - centre;
        // The main pillar counts as a circle, the others as boxes: a size of 3 in x allows (1 + 3)
        // / 2 = 2 to either side. The first match is taken, not the nearest, and it can be the
        // current target itself.
        const bool isNear =
            pillar->IsMainPillar
                ? distance.Length() - pillar->BoundRange <= ARROW_DETECT_RADIUS
                : std::abs(distance.x) <= (ARROW_DETECT_RADIUS + pillar->Design_Data.BoundBoxSizeX) / 2 &&
                      std::abs(distance.y) <= (ARROW_DETECT_RADIUS + pillar->Design_Data.BoundBoxSizeY) / 2;
        if (isNear) return pillar.get();
    }
    return nullptr;
}

// Answers where the views show the arrow coming down.
Vec2 Fletcher::Shoot(IServerBattleObject& aimedAt) {
    const float scatter = SCATTER * aimedAt.GetBoundRange();
    const float x = Chance().Real(-scatter, scatter), y = Chance().Real(-scatter, scatter);
    const Vec2 impact = aimedAt.GetPosition().xy() + aimedAt.GetBoundOffset() + Vec2{x, y};

    const float distance = Distance(GetPosition().xy(), impact);
    // Beyond 2 the arrow flies for half a second and stays bound to its object, even if the target
    // changes meanwhile.
    if (distance > FLIGHT_TIME::FIRE_ARROW.nearUpTo) {
        Later(FLIGHT_TIME::FIRE_ARROW.Over(distance), [this, &aimedAt] { OnArrowDropped(aimedAt); });
    } else {
        Later(FLIGHT_TIME::FIRE_ARROW.Over(distance), [this] { HitTarget(); });
    }
    // The height is added for the views alone; the flight time above was reckoned to the point on
    // the ground.
    return aimedAt.GetSoldierType() == SOLDIER_TYPE::AIR ? impact + Vec2{0, AIR_HEIGHT} : impact;
}

void Fletcher::OnArrowDropped(IServerBattleObject& aimedAt) {
    aimedAt.IBattleObjectInjure(Damage, AsAttacker());
    if (aimedAt.AsPillar() != nullptr && EnemyTarget_ != nullptr) OnLoseEnemyTarget();
}
