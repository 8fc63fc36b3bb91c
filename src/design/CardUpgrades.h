// What a card's upgrades, and the player's levels, add to a unit.
#pragma once

#include "design/Ser_Soldier.h"
#include "foundation/CharacterSoldierKind.h"

namespace DesignHelper {

// A titan's bonus follows the player's level (below 0: nobody's); every other card's its own level.
CharacterCardUpgradeData GetDesignSoldierCardUpgradeDataAtLevel(const CharacterSoldierKind& kind, int cardUpgradeLevel,
                                                                int kingdomPlayerLevel);

CharacterCardUpgradeData GetDesignRaceTitanCardUpgradeDataAtLevel(int Playerlevel);         // all levels up to this one
CharacterCardUpgradeData GetDesignCertainRaceTitanCardUpgradeDataAtLevel(int Playerlevel);  // this level alone

}  // namespace DesignHelper
