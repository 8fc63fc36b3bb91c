// Which cards the player has, and the order in which they are laid out.
#pragma once

#include <utility>
#include <vector>

#include "foundation/CharacterSoldierKind.h"

// In the order in which they were found. A profile without any gets the first cards.
std::vector<CharacterSoldierKind> GetUnlockCharacterKinds();
std::vector<CharacterSoldierKind> CardsNotFound();  // those of the first arena first

// Highest value first. Each place takes whatever higher one stands behind it, so equal cards do not keep their order:
// values 1, 1, 2 turn A, B, C into C, B, A.
template <class Item, class Value>
void SortHighestFirst(std::vector<Item>& items, Value value) {
    for (size_t place = 0; place < items.size(); ++place)
        for (size_t behind = place + 1; behind < items.size(); ++behind)
            if (value(items[place]) < value(items[behind])) std::swap(items[place], items[behind]);
}
