// A card's next level: what it costs, what it brings the player.
#pragma once

#include <cstdint>

#include "foundation/CharacterSoldierKind.h"
#include "profile/Payment.h"

// Experience that the profile already holds, as the top panel is to count it up.
struct XpGain {
    bool isLevelUp = false;
    int levelBefore = 0;
    int64_t xpBefore = 0, amount = 0;
};

namespace CardUpgrade {

struct Result {
    Payment purchase = Payment::Refused;
    XpGain gain;
};

// Pays coins and pieces, raises the card and grants the experience, all in one save. Refused: the card is not owned,
// is at its highest level or lacks pieces.
Result BuySoldier(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int shownPrice);

// A gain raises the player by one level at most. This takes the next one, if what was left over reaches it. Saves.
XpGain TakeNextLevel();

}  // namespace CardUpgrade
