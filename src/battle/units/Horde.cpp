#include "battle/units/Horde.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/FlightTime.h"

static const UnitKind<Horde> KIND{SOLDIER_RACE::Orc, SOLDIER_CLASS::Horde};

constexpr FlightTime HARPOON{.nearUpTo = 1, .closeUpTo = 0.4f, .fromFar = 0.3f, .fromNear = 0.2f, .fromClose = 0.05f};

void Horde::Attack() {
    const IServerBattleObject* const aimedAt = EnemyTarget_;
    Later(HARPOON.Over(Distance(GetPosition(), aimedAt->GetPosition())), [this, aimedAt] {
        if (IsStillTarget(aimedAt)) HitTarget();
    });
}
