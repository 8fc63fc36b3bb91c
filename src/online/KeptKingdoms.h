// The kingdoms whose place others have taken on this device, or from it in an account. The player may have chosen
// wrongly: each is offered once more at the next sign-in to its account, and one that had come further at every
// sign-in.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "online/UserFirebaseSaveData.h"

namespace KeptKingdoms {

constexpr const char* NEWEST = "replaced-kingdom.json";  // in the data folder; the older ones have a number
constexpr int MOST = 4;

// Any text; before another one takes its place. False: the disk does not take it, and nothing may.
bool Keep(const std::string& kingdom);
std::vector<UserFirebaseSaveData> Of(const std::string& userId);  // the newest first

// The one that is to be offered to who has signed in with this kingdom.
std::optional<UserFirebaseSaveData> ToOffer(const std::string& userId, const UserFirebaseSaveData& local);
void Decline(const UserFirebaseSaveData& offered);

}  // namespace KeptKingdoms
