// The kinds that differ from each other by their numbers alone.
#include "battle/sim/ServerSoldier.h"
#include "battle/sim/UnitFactory.h"

// Binds nine pairs of race and class to ServerSoldier itself, with no subclass between, so a
// change to that class's own behaviour reaches all nine. The objects are static and nothing here
// uses them by name: each is there for what its construction does with the pair.
static const UnitKind<ServerSoldier> SWORDMAN{SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman};
static const UnitKind<ServerSoldier> GIANT{SOLDIER_RACE::Human, SOLDIER_CLASS::Giant};
static const UnitKind<ServerSoldier> LANCER{SOLDIER_RACE::Human, SOLDIER_CLASS::Lancer};
static const UnitKind<ServerSoldier> GLADIATOR{SOLDIER_RACE::Human, SOLDIER_CLASS::Gladiator};
static const UnitKind<ServerSoldier> TREANT_MINION{SOLDIER_RACE::Elf, SOLDIER_CLASS::TreantMinion};
static const UnitKind<ServerSoldier> GROVE{SOLDIER_RACE::Elf, SOLDIER_CLASS::Grove};
static const UnitKind<ServerSoldier> RIDER{SOLDIER_RACE::Orc, SOLDIER_CLASS::Rider};
static const UnitKind<ServerSoldier> SKELETON{SOLDIER_RACE::Undead, SOLDIER_CLASS::Skeleton};
static const UnitKind<ServerSoldier> NECROMANCER_MINION{SOLDIER_RACE::Undead, SOLDIER_CLASS::NecromancerMinion};
