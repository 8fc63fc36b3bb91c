#pragma once

#include <string>

// How long ago a battle was fought, in the words and the order of the player's language; after a week, its date.
std::string GetDatetimeString(int foughtAt, int now);
