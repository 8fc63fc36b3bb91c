// Whom a player may meet, and what the two say to each other in their room.
#pragma once

#include <string>
#include <string_view>

#include "online/RemoteConfigController.h"

namespace RoomSearch {
constexpr std::string_view LOBBY = "CustomNameLobby";

struct Seeker {
    int level, trophies;  // a room's properties C0 and C1
};
// With few rooms any will do. Otherwise the roll, 1 to 100, chooses between a like level and like trophies.
std::string Filter(const RemoteConfigController::FindMatchInfos& rules, Seeker seeker, int countOfRooms, int roll);
// The list is separated by commas; case does not count, blanks do.
bool IsCountryRestricted(std::string_view country, std::string_view list);
}  // namespace RoomSearch

namespace RoomCall {
constexpr std::string_view MATCH_FOUND = "OnPhotonMatchFound";
constexpr std::string_view MESSAGE = "OnPhotonRecieveMessage";     // a parcel of lines and its number
constexpr std::string_view STICKER = "OnPhotonPlayerShowSticker";  // set and animation
constexpr std::string_view RESUME = "OnResume";                    // after a rejoin: how many parcels have arrived
}  // namespace RoomCall
