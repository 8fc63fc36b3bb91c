// One builder for each unit kind: from its tables to a record in design pixels, without talents and upgrades.
#pragma once

#include "design/Ser_Soldier.h"

namespace design {

// All zero for a class that the race does not have.
Ser_Soldier BuildUnit(SOLDIER_RACE race, SOLDIER_CLASS unit, int level);  // human, elf, orc, undead
Ser_Soldier GetDesignSoldierRaceTitan(SOLDIER_CLASS unit, int level);
Ser_Soldier BuildSpellOrTower(SOLDIER_RACE race, SOLDIER_CLASS unit, int level);  // and the castle's archers

}  // namespace design
