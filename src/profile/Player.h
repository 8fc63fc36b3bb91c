// The player's profile, for reading. Whoever changes it finds the operations in PlayerData.h and in the rules.
#pragma once

#include "save/userdata.pb.h"

const userdata::SavedPlayerData& Player();  // once it is loaded
