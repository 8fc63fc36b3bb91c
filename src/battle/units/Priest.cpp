/*
 * Settles a shot when its projectile lands, not when it leaves: Attack fixes the impact point and
 * the delay, and OnArrowDropped deals the damage.
 */
#include "battle/units/Priest.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/FlightTime.h"
#include "battle/units/Strikes.h"

static const UnitKind<Priest> kindPriest{SOLDIER_RACE::Human, SOLDIER_CLASS::Priest};

void Priest::Attack() {
    const IServerBattleObject& aimedAt = *EnemyTarget_;
    const Vec3 impact = aimedAt.GetPosition();
    Later(FLIGHT_TIME::HOLY_LIGHT.Over(Distance(GetPosition(), impact)),
          [this, impact, &aimedAt] { OnArrowDropped(impact, aimedAt); });
}

void Priest::OnArrowDropped(Vec3 droppedPosition, const IServerBattleObject& aimedAt) {
    // The target may have changed during the flight. Then the direct hit is dropped, but the
    // splash still falls on the stored point.
    if (IsStillTarget(&aimedAt)) HitTarget();
    SplashAround(*this, AsAttacker(), droppedPosition);
    // Like other shooters it looks for units between its shots at a building.
    if (aimedAt.GetIBattleObjectPillarId() >= 0) OnLoseEnemyTarget();
}
