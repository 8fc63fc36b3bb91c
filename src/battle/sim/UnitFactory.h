// Makes the object that simulates a unit. Each kind registers itself in its own .cpp:
//
//     static const UnitKind<Swordman> kindSwordman{SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman};
#pragma once

#include <memory>

#include "battle/sim/BattleEnums.h"

class ServerSoldier;

// A new unit, not yet initialised; none for a pair of race and class that no kind has.
std::unique_ptr<ServerSoldier> CreateSoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);

bool HasUnitKind(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);

using UnitMaker = std::unique_ptr<ServerSoldier> (*)();
void RegisterUnitKind(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, UnitMaker maker);

template <class Kind>
struct UnitKind {
    UnitKind(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
        RegisterUnitKind(race, soldierClass, [] { return std::unique_ptr<ServerSoldier>(std::make_unique<Kind>()); });
    }
};
