// What account, server and store have noted about the player in his profile.
#pragma once

#include <string>

namespace AccountNotes {

void SetUser(const std::string& userId);               // whose profile it is; empty: it has no account
void SetHash(const std::string& tag);                  // tells this profile's copies from others
void SetBan(int freeTime, const std::string& reason);  // 0: there is none
void AddGift(const std::string& giftId);               // that was taken
bool MarkAsSpender();                                  // false: he is known as one

}  // namespace AccountNotes
