// From the designers' words to the game's units.
#pragma once

#include <string_view>
#include <vector>

#include "design/Ser_Soldier.h"
#include "foundation/CharacterSoldierKind.h"

// Where each unit stands in the summary table of its race.
struct SUMMARY_ORDER {
    enum : int { SWORDMAN, GUNNER, GIANT, CAVALRY, PRIEST, LANCER, BALLOON, GLADIATOR, HELICOPTER, BANDIT };
    enum : int { HUNTRESS, DRUID, CENTAURUS, TREANT, TREANT_MINION, GROVE, ANGEL };
    enum : int { BEAST, SPEARMAN, SHAMAN, RIDER, AXE, HORDE, WINGS_RIDER, BAZOOKA };
    enum : int { SKELETON, FLETCHER, NECROMANCER, DRAGON, BOMB_BAT, BOMB_SHIP, VOID, NECROMANCER_MINION, CORE, PRISM };
};

struct SoldierRaceHelperClass {
    // NoneRace for spells, towers and whatever is no unit.
    static SOLDIER_RACE DetermindRace(SOLDIER_CLASS soldierClass);
};

namespace DesignHelper {

// "Wings Rider" and " wings rider" are the same card; an unknown name gives one without race and class.
CharacterSoldierKind ConvertDesignNameToClassName(std::string_view designName);

TargetTypes GetSoldierTypesFromString(std::string_view phrase);  // "air and ground and tower"
SOLDIER_TYPE GetSoldierTypeFromString(std::string_view word);
std::vector<std::string_view> GetSoldierStringFromType(const TargetTypes& types);

int GetSoldierRarityIdFromName(std::string_view rarityName);  // -1: unknown
std::string_view GetSoldierRarityNameFromId(int id);

// The classes named in a cell like "Beast;Titan;Treant".
std::vector<SOLDIER_CLASS> GetSoldierClassesFromList(std::string_view designNames);

}  // namespace DesignHelper
