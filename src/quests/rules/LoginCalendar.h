// One reward a day, in the order of the table "Daily_Reward". A missed day costs nothing.
#pragma once

#include <array>

#include "design/QuestTables.h"

namespace LoginCalendar {

int TodayIndex();  // the row that is claimed next
bool IsAvailable();
std::array<int, 5> TrophyBooks(const design::Daily_Reward& day);  // how many of each level

bool IsTurn();   // once a day, when its reward is due and the lessons are over: the menu may then open the calendar
void EndTurn();  // it was closed again: a game that begins anew under it shows it once more

// Checks, pays, moves on and saves. False: that is not today's row, or today's reward is taken.
bool Claim(int dayIndex);

}  // namespace LoginCalendar
