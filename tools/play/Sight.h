// What a player sees and reaches of the objects that are there. Points are in canvas units.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/core/Object.h"

namespace Sight {
// In the order of the tree; see Driver.h.
std::vector<Ref<Object>> Named(const std::string& target, Inactive inactive = Inactive::LeftOut);
Vec2 Middle(const Object& object);
bool IsSeen(const Object& object);          // active, on the screen and not faded out; it may be covered
std::optional<Vec2> Reach(Object& object);  // where a finger touches it
std::string PathOf(const Object& object);
std::string TextBelow(const Object& object);
std::vector<Ref<Object>> Touchable();  // all that takes a tap now
}  // namespace Sight
