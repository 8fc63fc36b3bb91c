// The files of the player's profile. Whatever stops the game, the next start finds all files of the last save or all of
// the one before. The state before is kept as a second copy of each file.
#pragma once

#include <google/protobuf/arena.h>

namespace userdata {
class PlayerDecks;
class SavedPlayerData;
class SavedPlayerStuffData;
}  // namespace userdata

namespace GameDataHelper {

constexpr const char* DATA_PLAYER_SAVE_GAME = "playerdata";
constexpr const char* DATA_PLAYER_STUFF_SAVE_GAME = "playerstuffdata";
constexpr const char* DATA_PLAYER_DECKS_SAVE_GAME = "playerdecksdata";

// Null when there is no readable copy. A damaged file is set aside, and the copy before it answers.
userdata::SavedPlayerData* LoadPlayerData(google::protobuf::Arena& arena);
userdata::SavedPlayerStuffData* LoadPlayerStuffData(google::protobuf::Arena& arena);
userdata::PlayerDecks* LoadPlayerEquipmentDeckCard(google::protobuf::Arena& arena);

// The records as they are now reach the disk together, written by a thread of its own. What is null is left out.
void Save(const userdata::SavedPlayerData* player, const userdata::SavedPlayerStuffData* stuff,
          const userdata::PlayerDecks* decks);
bool IsSaving();
bool Finish();            // waits until everything is on the disk. False: the last save could not be written
void DeletePlayerData();  // both copies

}  // namespace GameDataHelper
