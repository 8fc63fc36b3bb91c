// Words in the narrow places of a card.
#pragma once

#include <string_view>

#include "foundation/Enums.h"

class Label;

// A long word gets slimmer letters first, and smaller ones only when that is not enough.
void ShowSlim(Label& plate, std::string_view word);
void ShowCardName(Label& plate, SOLDIER_CLASS soldierClass);
