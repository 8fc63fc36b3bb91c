// What each stored number may be, as a position, an id, a state or an amount, with the tables as they are now. One walk
// through a record brings every number, real number and text inside; it knows nothing of what belongs together.
#pragma once

#include <string>
#include <vector>

#include <google/protobuf/message.h>

// Says what it has changed: "CurrentWinningChestItems[2].ChestId 99 became 13".
std::vector<std::string> BringInside(google::protobuf::Message& record);
