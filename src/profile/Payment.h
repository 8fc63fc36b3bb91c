// Takes a price from the player's purse: the one that he has seen, or none.
#pragma once

#include <cstdint>

enum class Purse { Coins, Gems, TalentStones };

// What came of an attempt to buy something. Only Done has changed the profile. Repriced: the price is another one than
// was shown, as the tables are new, and has to be shown first. Refused: it is not for sale to this player.
enum class Payment { Done, TooDear, Repriced, Refused };

// Whoever buys adds the goods and saves. What is carried with its price, like a shop's ware, needs no comparison.
Payment Pay(Purse purse, int64_t price, int64_t shownPrice);
inline Payment Pay(Purse purse, int64_t price) {
    return Pay(purse, price, price);
}
