// The profile keeps times of the wall's clock. When that clock was wrong, or hangs in another land now, they would stop
// daily life for as long: the end of a day is never later than the next midnight, and nothing has begun in the future.
#pragma once

#include <string>
#include <vector>

#include "profile/SaveHistory.h"

// The history tells to which place's clock running times belong.
std::vector<std::string> RepairTimes(userdata::SavedPlayerData& player, SaveHistory& history);
