#include "engine/core/Input.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"

// A touch that begins and ends between two frames is still seen as begun, and then as ended for exactly one frame.
TEST(InputTest, AQuickTapIsSeenWhole) {
    Input::FingerDown(0, {5, 5});
    Input::FingerMoved(0, {6, 5});
    Input::FingerUp(0, {7, 5});
    Input::FingerDown(0, {9, 9});
    std::string seen;
    for (int i = 0; i < 6; ++i) {
        World::Step();
        for (const Touch& touch : Input::Touches())
            seen += std::to_string(touch.phase) + "@" + std::to_string(int(touch.position.x)) + " ";
        seen += "| ";
    }
    EXPECT_EQ(seen, "0@5 | 3@7 | 0@9 | 2@9 | 2@9 | 2@9 | ");
    Input::CancelTouches();
    World::Step();
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_EQ(Input::Touches()[0].phase, Touch::Cancelled);
    World::Step();
    EXPECT_TRUE(Input::Touches().empty());
    World::Clear();
}
