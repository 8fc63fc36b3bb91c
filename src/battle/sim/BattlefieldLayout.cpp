/*
 * Answers whether fences are in the way and where a squad may be put, from places that the
 * constructor reads out of the battlefield table. The fences' order, home pair before enemy pair,
 * matters to IsWayFenced, which counts a pair only while its wall stands. TouchesFence looks at
 * all four regardless.
 */
#include "battle/sim/BattlefieldLayout.h"

#include <algorithm>
#include <cassert>

BattlefieldLayout::BattlefieldLayout()
    : field(Place("field")),
      fences{Place("fence_home_up"), Place("fence_home_down"), Place("fence_enemy_up"), Place("fence_enemy_down")},
      minLimitX(Place("limit").x),
      maxCastleLimitX(Place("limit_castle").x),
      maxHomeLimitX(Place("limit_home").x),
      maxMapSpawnX(Place("limit_map").x) {}

Rect BattlefieldLayout::Place(std::string_view name) {
    for (const design::Battlefield& row : design::Rows<design::Battlefield>())
        if (row.place == name) return {row.x, row.y, row.width, row.height};
    assert(!"the battlefield's table has no such place");
    return {};
}

// Clips the segment to the box on both axes.
static bool Crosses(Vec2 from, Vec2 to, const Rect& box) {
    // Most ways lie wholly to one side.
    if (std::max(from.x, to.x) < box.x || std::min(from.x, to.x) > box.xMax()) return false;
    if (std::max(from.y, to.y) < box.y || std::min(from.y, to.y) > box.yMax()) return false;
    const Vec2 way = to - from;
    float enter = 0, leave = 1;
    const auto clip = [&](float start, float length, float low, float high) {
        if (length == 0) return;  // inside by the test above
        const float a = (low - start) / length, b = (high - start) / length;
        // Both are shares of the way, and min and max allow for either direction. From (0, 0) to
        // (4, 4), a box with x 1 to 2 and y 3 to 4 gives 0.25 to 0.5 and 0.75 to 1: enter 0.75
        // exceeds leave 0.5, a miss.
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    };
    clip(from.x, way.x, box.x, box.xMax());
    clip(from.y, way.y, box.y, box.yMax());
    return enter <= leave;
}

bool BattlefieldLayout::IsWayFenced(Vec2 from, Vec2 to, bool homeWallStands, bool enemyWallStands) const {
    return (homeWallStands && (Crosses(from, to, fences[0]) || Crosses(from, to, fences[1]))) ||
           (enemyWallStands && (Crosses(from, to, fences[2]) || Crosses(from, to, fences[3])));
}

bool BattlefieldLayout::TouchesFence(Vec2 center, float side) const {
    return std::any_of(fences.begin(), fences.end(), [&](const Rect& fence) {
        // Edges count as touching: a square of side 1 centred at x 2 reaches a fence that begins
        // at 2.5.
        return center.x + side / 2 >= fence.x && center.x - side / 2 <= fence.xMax() &&
               center.y + side / 2 >= fence.y && center.y - side / 2 <= fence.yMax();
    });
}

Vec2 BattlefieldLayout::NearestDeployPlace(Vec2 place, bool enemyWallStands) const {
    // The enemy's wall changes only the upper bound of x. The clamp needs field.x to be no greater
    // than either bound.
    return {std::clamp(place.x, field.x, enemyWallStands ? minLimitX : maxCastleLimitX),
            std::clamp(place.y, field.y, field.yMax())};
}
