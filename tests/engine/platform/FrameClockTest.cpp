/*
 * Feeds a clock with waits of various lengths and adds up the frames it asks for, together with
 * the time it books in LostTime.
 */
#include "engine/platform/FrameClock.h"

#include <gtest/gtest.h>

TEST(FrameClockTest, PlaysAsManyFramesAsTimeAsksFor) {
    struct Case {
        const char* name;
        double wait;
        int waits, frames;
    };
    constexpr Case CASES[] = {
        {"a 30 Hz screen", 1.0 / 30, 30, 60},
        {"a 144 Hz screen", 1.0 / 144, 144, 60},
        {"a screen of 75 Hz", 1.0 / 75, 750, 600},
        {"a screen of 50 Hz", 1.0 / 50, 500, 600},
        {"a slow machine at 20 pictures a second", 0.05, 20, 60},
        {"a long stop", 10, 1, 5},
    };
    for (const Case& c : CASES) {
        FrameClock clock;
        int frames = 0;
        const double lostBefore = LostTime::seconds;
        for (int i = 0; i < c.waits; ++i) frames += clock.FramesAfter(c.wait);
        EXPECT_NEAR(frames, c.frames, 1) << c.name;
        // Time is either played or booked as lost: of the stop of 10 seconds, 5 frames play about
        // 0.08 and some 9.92 are lost.
        EXPECT_NEAR(frames * FRAME_SECONDS + LostTime::seconds - lostBefore, c.wait * c.waits, 0.02) << c.name;
    }
}

TEST(FrameClockTest, A60HzScreenThatTremblesGetsOneFrameForEachPicture) {
    FrameClock clock;
    // Two short waits and two long ones: the sum strays by 4 ms at most and is even again after
    // four.
    for (int i = 0; i < 600; ++i) ASSERT_EQ(clock.FramesAfter(FRAME_SECONDS + (i % 4 < 2 ? -0.002 : 0.002)), 1) << i;
}
