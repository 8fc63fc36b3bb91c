// A stored profile comes from outside: an older version, another device, a damaged disk. Whatever the game relies on is
// put right once, after reading, and each repair is named. Unknown cards, items and fields stay: a later version wrote
// them. Only the decks lose such cards, because no battle begins with one.
#pragma once

#include <string>
#include <vector>

#include "save/userdata.pb.h"

std::vector<std::string> Repair(userdata::SavedPlayerData& player);
std::vector<std::string> Repair(userdata::PlayerDecks& decks);

// With a line in the log for each repair: also whenever other tables are taken.
void RepairToTables(userdata::SavedPlayerData& player);

// This game must be updated first: it would cut such a profile down, and so writes nothing.
bool IsOfLaterVersion(const userdata::SavedPlayerStuffData* stuff);
