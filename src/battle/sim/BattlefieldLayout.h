// The places on the battlefield that designers may change (assets/tables/Battlefield.tsv), seen from the left player.
// Simulation, views and AI share them; the fixed ones stand in foundation/PreDefinePosition.h.
#pragma once

#include <array>
#include <string_view>

#include "design/Tables.h"
#include "engine/core/Math.h"

namespace design {
DESIGN_TABLE(Battlefield, 9, Text place; float x, y, width, height; Text use);
}

struct BattlefieldLayout {
    BattlefieldLayout();
    static const BattlefieldLayout& Get() { return design::FromTables<BattlefieldLayout>(); }

    Rect field;
    std::array<Rect, 4> fences;  // 0 and 1 at the left wall, 2 and 3 at the right one
    float minLimitX, maxCastleLimitX, maxHomeLimitX, maxMapSpawnX;

    // Any row of the table; a missing one is our own mistake.
    static Rect Place(std::string_view name);
    // Whether the straight way crosses a fence that still counts.
    bool IsWayFenced(Vec2 from, Vec2 to, bool homeWallStands, bool enemyWallStands) const;
    // For the middle of a squad of the left player, unless its card goes anywhere.
    Vec2 NearestDeployPlace(Vec2 place, bool enemyWallStands) const;
    bool TouchesFence(Vec2 center, float side) const;
};
