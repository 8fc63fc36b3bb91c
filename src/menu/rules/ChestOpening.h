// A chest is drawn, granted and saved whole when it is opened. Its dialog only reveals what the player already has.
#pragma once

#include "design/Chests.h"
#include "foundation/CharacterSoldierKind.h"

namespace ChestOpening {

struct Reward {
    userdata::RewardItem item;  // gems, coins, or pieces with their card
    int64_t before = 0;         // the balance, or the card's pieces; -1: the card is new
};

// Gems, coins and card pieces count; anything else in the list is left out. The tutorial's first chest picks its common
// cards so that one is new and one can be upgraded.
std::vector<Reward> Grant(int chestTypeId, RewardItems items, int landId, bool isFirstOfTutorial, Random& chance);

// Draws anew how each rarity's pieces are divided among its entries; their sum stays.
void ReRandomValueReward(RewardItems& items, Random& chance);

}  // namespace ChestOpening
