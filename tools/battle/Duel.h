#pragma once

#include <cstdint>
#include <string>

// The cards of two decks against each other on an open field: prints what the units do and who is left.
void PlayDuel(const std::string& left, const std::string& right, uint64_t seed);
