/*
 * Defines the Elf Treant purely by settings: the Summoner base does the work, with TreantMinion as
 * the unit to bring.
 */
#include "battle/sim/UnitFactory.h"
#include "battle/units/Summoner.h"

namespace {

struct Treant : Summoner {
    Treant()
        : Summoner({.minion = SOLDIER_CLASS::TreantMinion,
                    .squadComesAt = 0.4f,
                    .endsAt = 1.05f,
                    .isCooldownResting = true}) {}
};
const UnitKind<Treant> kindTreant{SOLDIER_RACE::Elf, SOLDIER_CLASS::Treant};

}  // namespace
