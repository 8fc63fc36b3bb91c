// Which pooled templates a unit needs, and the pools of a battle.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "foundation/Enums.h"

namespace PoolingSystemHelper {

// The first is the unit's own view. `isHome`: the side of the player at this device, which is blue.
std::vector<std::string> GetPrefabNameForUnit(SOLDIER_CLASS sClass, bool isHome);

// Active, or none when there is no such template, which is logged.
Ref<Object> GetSoldierObjectFromPool(SOLDIER_CLASS sClass, bool isHome);
Ref<Object> GetGameObjectFromPool(std::string_view nameID);
void ReturnToPool(Ref<Object> object);
void ClearPool(bool clearActiveObject = false);

// Makes ahead what both decks will need, the own side's first; less of it in light graphics.
void SetUpPoolingSystem(std::span<const SOLDIER_CLASS> blueClasses, std::span<const SOLDIER_CLASS> redClasses);
std::vector<std::string> TemplatesToPreload(std::span<const SOLDIER_CLASS> blueClasses,
                                            std::span<const SOLDIER_CLASS> redClasses);

}  // namespace PoolingSystemHelper
