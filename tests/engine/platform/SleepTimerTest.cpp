/*
 * Passes seconds by hand: with a timeout of 600 the screen stays on at 599, not at 601, until
 * input starts the count again.
 */
#include "engine/platform/SleepTimer.h"

#include <gtest/gtest.h>

TEST(SleepTimerTest, KeepsTheScreenOnUntilNobodyHasTouchedItForLong) {
    SleepTimer timer;
    EXPECT_FALSE(timer.KeepsAwake()) << "nobody has asked for it";
    timer.SetTimeout(600);
    timer.Pass(599);
    EXPECT_TRUE(timer.KeepsAwake());
    timer.Pass(2);
    EXPECT_FALSE(timer.KeepsAwake());
    timer.NoteInput();
    timer.Pass(599);
    EXPECT_TRUE(timer.KeepsAwake());
}
