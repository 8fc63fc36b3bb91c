// The profile as it lies in the cloud: the three save files whole, and who wrote them.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "profile/SaveHistory.h"

struct UserFirebaseSaveData {
    static constexpr int SAVE_VERSION = 1;

    int Level = 0, Version = 0;
    std::string SaveUserId, SaveUserName, SaveDeviceId;
    int SaveTimestamp = 0;
    userdata::SavedPlayerData MainData;
    userdata::SavedPlayerStuffData StuffData;
    userdata::PlayerDecks DeckData;
    SaveHistory History;

    static UserFirebaseSaveData CreateLocal();  // the profile as it is now
    // Nothing unless the text holds a whole profile.
    static std::optional<UserFirebaseSaveData> FromJson(std::string_view json);
    std::string ToJson() const;
};
