/*
 * Collects strokes in world units and draws them over the picture through a painter. Circle and
 * Box are broken into calls of Line, which drops them when their layer is hidden or the list is
 * full. DrawStrokes turns what was collected into canvas units and empties the list.
 */
#include "engine/draw/DebugDraw.h"

#include <set>
#include <string>
#include <vector>

#include "engine/draw/Camera.h"
#include "engine/draw/Picture.h"

namespace {

struct Stroke {
    Vec2 from, to;
    Color color;
};
std::vector<Stroke> strokes;
std::set<std::string, std::less<>> layers;
constexpr size_t MOST = 20000;  // when nobody draws pictures

void DrawStrokes(DrawList& list) {
    if (const Ref<Camera> camera = Camera::Main())
        for (const Stroke& stroke : strokes)
            list.AddLine(camera->ToScreen(stroke.from), camera->ToScreen(stroke.to), 3, stroke.color);
    // Cleared without a camera, too, or old shapes would pile up and appear together later.
    strokes.clear();
}

// The comma gives the constant its value, so the painter is registered while the program's globals
// are set up.
[[maybe_unused]] const bool painterAdded = (Picture::AddPainter(100, DrawStrokes), true);

}  // namespace

namespace DebugDraw {

void Show(std::string_view layer, bool shown) {
    if (shown)
        layers.emplace(layer);
    else
        layers.erase(std::string(layer));
}

bool IsShown(std::string_view layer) {
    return !layers.empty() && (layers.contains(layer) || layers.contains("all"));
}

void Line(std::string_view layer, Vec2 from, Vec2 to, Color color) {
    if (IsShown(layer) && strokes.size() < MOST) strokes.push_back({from, to, color});
}

void Circle(std::string_view layer, Vec2 center, float radius, Color color) {
    constexpr int SIDES = 32;
    const auto point = [&](int i) {
        const float angle = float(i) * 2 * PI / SIDES;
        return center + Vec2{std::cos(angle), std::sin(angle)} * radius;
    };
    // Takes 32 of the MOST places, so a nearly full list may cut a circle short.
    for (int i = 0; i < SIDES; ++i) Line(layer, point(i), point(i + 1), color);
}

void Box(std::string_view layer, Rect box, Color color) {
    const Vec2 corners[] = {{box.x, box.y}, {box.xMax(), box.y}, {box.xMax(), box.yMax()}, {box.x, box.yMax()}};
    for (int i = 0; i < 4; ++i) Line(layer, corners[i], corners[(i + 1) % 4], color);
}

}  // namespace DebugDraw
