/*
 * Maps each pair of race and class to a function that makes its unit. Kinds register at start-up,
 * and CreateSoldier looks them up later.
 */
#include "battle/sim/UnitFactory.h"

#include <cassert>
#include <map>

#include "battle/sim/ServerSoldier.h"

// Filled before main begins, in whatever order the kinds are linked.
static std::map<std::pair<SOLDIER_RACE, SOLDIER_CLASS>, UnitMaker>& Makers() {
    // Built on the first call, so a kind may register before this file's own statics exist.
    static std::map<std::pair<SOLDIER_RACE, SOLDIER_CLASS>, UnitMaker> makers;
    return makers;
}

void RegisterUnitKind(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, UnitMaker maker) {
    // A second registration leaves the first in place.
    [[maybe_unused]] const bool isNew = Makers().emplace(std::pair(race, soldierClass), maker).second;
    assert(isNew);
}

bool HasUnitKind(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    return Makers().contains({race, soldierClass});
}

std::unique_ptr<ServerSoldier> CreateSoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    const auto maker = Makers().find({race, soldierClass});
    if (maker == Makers().end()) return nullptr;
    std::unique_ptr<ServerSoldier> soldier = maker->second();
    // Set after construction, so a kind's constructor cannot rely on them.
    soldier->Race = race;
    soldier->JobClass = soldierClass;
    return soldier;
}
