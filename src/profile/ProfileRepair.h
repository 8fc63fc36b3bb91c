// A stored profile comes from outside: an older version, another device, a damaged disk. Whatever the game relies on is
// put right once, after reading, and each repair is named. Unknown cards, items and fields stay: a later version wrote
// them. Only the decks lose such cards, because no battle begins with one.
#pragma once

#include <string>
#include <vector>

#include "save/userdata.pb.h"

std::vector<std::string> Repair(userdata::SavedPlayerData& player);
std::vector<std::string> Repair(userdata::PlayerDecks& decks);
