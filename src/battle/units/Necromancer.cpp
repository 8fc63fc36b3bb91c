/*
 * A Summoner described by numbers alone: its squad comes halfway to the end, at 0.415 of 0.83, and
 * the base does the rest.
 */
#include "battle/sim/UnitFactory.h"
#include "battle/units/Summoner.h"

namespace {

struct Necromancer : Summoner {
    Necromancer()
        : Summoner({.minion = SOLDIER_CLASS::NecromancerMinion,
                    .squadComesAt = 0.415f,
                    .endsAt = 0.83f,
                    .isCooldownResting = false}) {}
};
const UnitKind<Necromancer> kindNecromancer{SOLDIER_RACE::Undead, SOLDIER_CLASS::Necromancer};

}  // namespace
