// The one owner of the player's three decks. Every change is checked, made and saved within its call; the card tab and
// the next battle only read what stands here.
#pragma once

#include <array>
#include <optional>
#include <string>

#include "foundation/CharacterSoldierKind.h"
#include "foundation/PlayerSceneData.h"

// Slot by slot, each card as it goes into battle: with skin, talents, level and pieces.
using Deck = std::array<CharacterSoldierKind, PLAYER_SCENE_DATA::DECK_MAX_CARD>;

inline bool IsEmpty(const CharacterSoldierKind& slot) {
    return slot.SoldierRace == SOLDIER_RACE::NoneRace || slot.SoldierClass == SOLDIER_CLASS::NoneClass;
}

namespace Decks {

int ActiveIndex();
Deck Active();
CharacterSoldierKind CardIn(int deck, int slot);  // race and class only

// Of the active deck.
std::optional<int> SlotOf(const CharacterSoldierKind& card);
std::optional<int> FirstEmptySlot();
float AverageCost();
std::string CostText(float average);  // "3.7"

// False: nothing has changed.
bool Select(int deck);
bool Equip(int slot, const CharacterSoldierKind& card);  // one that is owned and not in the deck yet
bool Swap(int slot, int otherSlot);                      // two that hold cards

void HandOverToBattle();  // fills the slots and the card power of PLAYER_SCENE_DATA
void CountPicks();        // once for each battle

}  // namespace Decks
