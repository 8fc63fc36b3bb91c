// The profile as it lies in the cloud: the three save files whole, and who wrote them.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <tuple>

#include "profile/ProfileOnDisk.h"

struct UserFirebaseSaveData {
    static constexpr int SAVE_VERSION = 1;

    int Level = 0, Version = 0;
    std::string SaveUserId, SaveUserName, SaveDeviceId;
    int SaveTimestamp = 0;
    userdata::SavedPlayerData MainData;
    userdata::SavedPlayerStuffData StuffData;
    userdata::PlayerDecks DeckData;
    SaveHistory History;
    bool WasDeclined = false;  // by the player, when this replaced kingdom was offered to him again

    std::string Owner() const { return History.account.empty() ? SaveUserId : History.account; }
    // The other one has all of it, but for a moment of play that has brought nothing.
    bool IsFormerStateOf(const UserFirebaseSaveData& other) const;
    // Which of two has come further.
    auto Progress() const {
        return std::tuple(MainData.level(), MainData.levelxp(), MainData.trophyexp(), MainData.currenttutorialstep(),
                          MainData.totalplayedtimeticks());
    }

    static UserFirebaseSaveData CreateLocal();  // the profile as it is now
    static UserFirebaseSaveData Of(const ProfileOnDisk& saved);
    // Nothing unless the text holds a whole profile.
    static std::optional<UserFirebaseSaveData> FromJson(std::string_view json);
    std::string ToJson() const;
};
