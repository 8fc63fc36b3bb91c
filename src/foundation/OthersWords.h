// Names and lines that other players have chosen, as they may be shown.
#pragma once

#include <string>
#include <string_view>

namespace OthersWords {

constexpr size_t LONGEST_NAME = 16, LONGEST_SLOGAN = 80;  // letters

// Without control marks and letters that nobody sees. "?" when nothing is left to read.
std::string Shown(std::string_view text, size_t letters = LONGEST_NAME);

// Battles write names without blanks.
std::string WithoutBlanks(std::string_view name);
std::string NameInBattle(std::string_view written);  // as it may be shown

}  // namespace OthersWords
