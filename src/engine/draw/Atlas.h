// Drawings by name.
#pragma once

#include <string_view>

#include "engine/draw/DrawList.h"

// Lives as long as the program. A missing one is a placeholder that is seen, and logged once.
const Sprite& FindSprite(std::string_view name);
bool HasSprite(std::string_view name);
