// The files of the player's profile. Whatever stops the game, the next start finds all files of the last save or all of
// the one before. The state before is kept as a second copy of each file. A further file holds the checksums of both:
// whoever puts other files in their place by hand deletes it.
#pragma once

#include <filesystem>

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
constexpr const char* CHECKSUMS = "playersums";
constexpr const char* COMPLETE_SAVE = "save.ready";  // a folder: its files are on their way to their places

enum class Found {
    Newest,
    OlderCopy,   // the newest is set aside
    Nothing,     // no file
    OnlyDamage,  // all copies are set aside
    OutOfReach,  // the copy that counts cannot be read just now: all stay, and nothing may be written
};

// Null when there is no sound copy.
userdata::SavedPlayerData* LoadPlayerData(google::protobuf::Arena& arena, Found* found = nullptr);
userdata::SavedPlayerStuffData* LoadPlayerStuffData(google::protobuf::Arena& arena, Found* found = nullptr);
userdata::PlayerDecks* LoadPlayerEquipmentDeckCard(google::protobuf::Arena& arena, Found* found = nullptr);

// The records as they are now reach the disk together, written by a thread of its own. What is null is left out.
void Save(const userdata::SavedPlayerData* player, const userdata::SavedPlayerStuffData* stuff,
          const userdata::PlayerDecks* decks);
bool IsSaving();
bool IsRefused();  // the disk has not taken the last save; it goes along with the next one
bool Finish();     // waits until everything is on the disk. False: the last save could not be written

// The next start finds no player; his decks and the companion record stay. A profile that is in use saves itself again.
void DeletePlayerData();

// A folder in which the three files wait on their way to or from a file storage.
std::filesystem::path GetGameTempDirectorySavePath();
bool CopyDataToTemp();
bool UpdateTempDataToRealData();  // the profile adopts them, if all three are whole

}  // namespace GameDataHelper

namespace SaveGameHelper {
// With its second copy, which would take its place. True: none of them is there any more.
bool DeleteSaveGame(const std::filesystem::path& fullName);
}  // namespace SaveGameHelper
