// Shapes over the world for finding faults, in named layers that are off until shown. A shape is seen for one picture.
//
//     DebugDraw::Circle("range", unit.GetPosition(), unit.range);
#pragma once

#include <string_view>

#include "engine/core/Math.h"

namespace DebugDraw {
void Show(std::string_view layer, bool shown = true);  // "all": every layer
bool IsShown(std::string_view layer);

void Line(std::string_view layer, Vec2 from, Vec2 to, Color color = {1, 1, 0, 1});
void Circle(std::string_view layer, Vec2 center, float radius, Color color = {1, 1, 0, 1});
void Box(std::string_view layer, Rect box, Color color = {1, 1, 0, 1});
}  // namespace DebugDraw
