// A profile as it was saved: what an account is sent, so that it never holds more than this device.
#pragma once

#include "profile/SaveHistory.h"
#include "save/userdata.pb.h"

struct ProfileOnDisk {
    userdata::SavedPlayerData player;
    userdata::SavedPlayerStuffData stuff;
    userdata::PlayerDecks decks;
    SaveHistory history;
};
