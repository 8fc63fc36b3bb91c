// The profile keeps times of the wall's clock. That clock may jump: somebody sets it, the device travels, summer
// begins, the server says what time it really is. Then all stored times jump with it, so what runs keeps the time that
// it has left, and no day ends earlier.
#pragma once

#include <string>
#include <vector>

#include "profile/SaveHistory.h"

struct ClockJump {
    int64_t seconds = 0;  // by which stored times have moved
    std::vector<std::string> told;
};

// The history tells what the clocks showed when these times were last right.
ClockJump FollowClock(userdata::SavedPlayerData& player, SaveHistory& history);
