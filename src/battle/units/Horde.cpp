/*
 * A harpoon is only a delayed check: when its flight time is over, it hits if the object aimed at
 * is still the target.
 */
#include "battle/units/Horde.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/FlightTime.h"

static const UnitKind<Horde> kindHorde{SOLDIER_RACE::Orc, SOLDIER_CLASS::Horde};

void Horde::Attack() {
    const IServerBattleObject* const aimedAt = EnemyTarget_;
    // From 0.8 away it takes 0.2 seconds.
    Later(FLIGHT_TIME::HARPOON.Over(Distance(GetPosition(), aimedAt->GetPosition())),
          [this, aimedAt] { OnHarpoonDropped(aimedAt); });
}

void Horde::OnHarpoonDropped(const IServerBattleObject* aimedAt) {
    if (IsStillTarget(aimedAt)) HitTarget();
}
