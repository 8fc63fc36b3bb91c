// A battle leaves its rewards in the profile as pending. Each of these moves one kind to where it belongs and clears it
// in the same save, so nothing is paid twice.
#pragma once

namespace Payout {

bool HasTrophies();  // won or lost
bool HasCoins();
bool HasStars();
bool HasChest();
bool IsPending();  // any of them

bool PayTrophies();  // true: the rank or its tier has risen
int PayCoins();      // how many

struct Stars {
    int won = 0;
    int fitting = 0;  // into the star chest
};
Stars PayStars();

int PlaceChest();  // its slot. -1: all are taken, and it is lost

bool PayAll();  // before the next battle writes over them. True as for trophies

}  // namespace Payout
