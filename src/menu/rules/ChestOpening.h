// A chest is drawn, granted and saved whole when it is opened. Its dialog only reveals what the player already has.
#pragma once

#include "design/Chests.h"
#include "engine/core/Random.h"
#include "foundation/CharacterSoldierKind.h"

namespace ChestOpening {

struct Chest {
    // Only cards of this land, and of those before it, come out: whoever gives a chest names its land.
    Chest(int type, RewardItems items, int land, bool isOfLesson = false)
        : type(type), items(std::move(items)), land(land), isOfLesson(isOfLesson) {}

    int type;  // its look
    RewardItems items;
    int land;
    bool isOfLesson;         // its common cards are picked so that one is new and one can be upgraded
    bool isPaidFor = false;  // with money: its order follows into whatever kingdom is chosen
};

struct Reward {
    userdata::RewardItem item;  // gems, coins, or pieces with their card
    int64_t before = 0;         // the balance, or the card's pieces; -1: the card is new
};

// Gems, coins and card pieces count; anything else in the list is left out. Whoever calls has taken the chest or its
// price in the same frame, without saving, so that one save holds both. The menu reveals it by itself.
std::vector<Reward> Grant(Chest chest, Random& chance = Random::Shared());

// Draws anew how each rarity's pieces are divided among its entries; their sum stays.
void ReRandomValueReward(RewardItems& items, Random& chance);

}  // namespace ChestOpening
