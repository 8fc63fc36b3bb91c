// What the player is called: name, rank, and the line that announces a victory.
#pragma once

#include <string>
#include <string_view>

class Random;

namespace Identity {

constexpr int LIMIT_CHANGE_NAME_TIMES = 2;
constexpr int LONGEST_NAME = 16;  // letters

int RenamesLeft();
bool Rename(std::string_view typed);  // False: no rename is left, or it is no new name

std::string RankText();       // "Gold II"
std::string AnnouncerLine();  // "GOLD II, BREAKER OF WALLS"
std::string Title();          // "GOLD II, breaker of walls"
std::string TitleAt(int trophies);
void DrawAnnouncer(Random& chance);

}  // namespace Identity
