// Short names for what the cheats change.
#pragma once

#include "profile/PlayerData.h"

namespace cheats {

inline PlayerData& Profile() {
    return *PlayerData::Instance;
}
inline userdata::SavedPlayerData& File() {
    return *Profile().PlayerDataFile;
}

}  // namespace cheats
