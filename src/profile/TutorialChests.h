// The chests that the lessons bring.
#pragma once

#include <optional>

#include "design/Chests.h"

namespace DesignHelper {

// One of the tutorial's five chests (below 0: that of the player's step) in the player's land, with pieces set aside
// for the cards that the player is meant to get. Nothing once the tutorial has no more of them.
std::optional<ChestDesignInfo> GetDesignTutorialChestInfo(int tutorialChestId, Random& chance);
// Puts the chest of the player's step into the profile as the one just won. Marks it for saving.
void GetDesignTutorialWinningChest(Random& chance);

}  // namespace DesignHelper
