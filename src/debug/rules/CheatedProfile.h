// What the cheats do to the profile, and short names for reading it.
#pragma once

#include "profile/PlayerData.h"

namespace cheats {

inline PlayerData& Profile() {
    return *PlayerData::Instance;
}
inline const userdata::SavedPlayerData& File() {
    return *Profile().PlayerDataFile;
}

void OwnAllCards();
void OnButtonAddWinCount();  // the opponents' difficulty
void OnButtonReduceWinCount();
void ForgetStarChests();  // that were opened today
void EndGoldenDay();
void SetChestCycle(int cycle);
void SetChestCount(int count);
void ForgetChestsOfDay();

}  // namespace cheats
