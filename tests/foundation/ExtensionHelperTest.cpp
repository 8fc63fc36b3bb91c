/*
 * Checks that a unit is turned to the side it walks to by the sign of its x scale, while its size
 * stays.
 */
#include "foundation/ExtensionHelper.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"

TEST(ExtensionHelper, FacesWhereItGoesOnEveryScreen) {
    struct Case {
        const char* name;
        float direction, mirror;
        bool isFakingHost;
        float expected;
    };
    // The sign is that of the direction, with standing counted as right, times that of the mirror,
    // and is turned once more when faking the host. So a guest going left has -1 * -1 and keeps
    // +2, while the last case gives 1 * 1 turned to -2.
    constexpr Case CASES[] = {
        {"host, to the right", 1, 1, false, 2},   {"host, to the left", -1, 1, false, -2}, {"standing", 0, 1, false, 2},
        {"guest, to the left", -1, -1, false, 2}, {"took over as host", 1, 1, true, -2},
    };
    const Ref<Object> unit = Object::Create("unit");
    for (const Case& c : CASES) {
        // Starts each case facing left, so a result of +2 shows a real turn and nothing carries
        // over from the case before.
        unit->transform.SetLocalScale({-2, 3, 1});
        ExtensionHelper::FlipFollowClientDirection(unit->transform, c.direction, {c.mirror, 1, 1}, c.isFakingHost);
        EXPECT_EQ(unit->transform.LocalScale(), Vec3(c.expected, 3, 1)) << c.name;
    }
    World::Clear();
}
