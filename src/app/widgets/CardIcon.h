// A card as a small picture without words: an object whose first child is the portrait and whose second is the frame.
#pragma once

#include "design/Cards.h"

class Object;

enum class CardIconLook { Own, Enemy, Locked };

void ShowCardIcon(const Object& icon, const CharacterSoldierKind& card, CardIconLook look);
