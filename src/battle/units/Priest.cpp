#include "battle/units/Priest.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/FlightTime.h"
#include "battle/units/Strikes.h"

static const UnitKind<Priest> KIND{SOLDIER_RACE::Human, SOLDIER_CLASS::Priest};

constexpr FlightTime ARROW{.nearUpTo = 1, .closeUpTo = 0.25f, .fromFar = 0.25f, .fromNear = 0.2f, .fromClose = 0.125f};

void Priest::Attack() {
    const IServerBattleObject& aimedAt = *EnemyTarget_;
    const Vec3 impact = aimedAt.GetPosition();
    Later(ARROW.Over(Distance(GetPosition(), impact)), [this, impact, &aimedAt] { OnArrowDropped(impact, aimedAt); });
}

void Priest::OnArrowDropped(Vec3 droppedPosition, const IServerBattleObject& aimedAt) {
    if (IsStillTarget(&aimedAt)) HitTarget();
    SplashAround(*this, AsAttacker(), droppedPosition);
    // Like other shooters it looks for units between its shots at a building.
    if (aimedAt.GetIBattleObjectPillarId() >= 0) OnLoseEnemyTarget();
}
