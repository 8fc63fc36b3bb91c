/*
 * Runs coroutines frame by frame and compares the lines they tell, each stamped with the frame
 * number. A routine runs at once up to its first wait, and World::Step then resumes it. Run hands
 * over the lines told so far and empties the list, so each check sees only what came after the one
 * before.
 */
#include "engine/core/Routine.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/World.h"

namespace {
using Lines = std::vector<std::string>;
Lines story;
void Tell(const std::string& what) {
    story.push_back(what + "@" + std::to_string(World::Frame()));
}

struct Clerk : Component {};
RoutineHandle own;
bool bell = false;

Routine Walk(std::string name) {
    Tell(name + " begins");
    co_await NextFrame{};
    Tell(name + " next");
    co_await Seconds{0.05f};
    Tell(name + " later");
    co_await EndOfFrame{};
    Tell(name + " end");
}
// Stop takes effect at the next wait: the step under way is finished, so "still here" is told and
// "never" is not.
Routine StopsItself() {
    co_await NextFrame{};
    own.Stop();
    Tell("still here");
    co_await NextFrame{};
    Tell("never");
}
Routine WaitsForBell() {
    co_await Until{[] { return bell; }};
    Tell("bell");
    co_await RealSeconds{0.05f};
    Tell("real time");
    throw std::runtime_error("tired");
}
Routine Repeats(Ref<Object> object) {
    for (int i = 0;; ++i) {
        // A wait of zero seconds still lasts until the next frame, or this loop would never give
        // control back.
        co_await Seconds{0};
        Tell("beat");
        if (i == 1) object->SetActive(false);
    }
}

struct RoutineTest : testing::Test {
    std::string log;
    Log::SinkGuard guard{[this](LogLevel, std::string_view line) { log += std::string(line) + "\n"; }};
    const Ref<Object> office = Object::Create("office");
    const Ref<Clerk> clerk = office->Add<Clerk>();

    static Lines Run(int frames) {
        for (int i = 0; i < frames; ++i) World::Step();
        return std::exchange(story, {});
    }
    void TearDown() override { World::Clear(); }
};
}  // namespace

TEST_F(RoutineTest, WaitsAsLongAsItSays) {
    StartRoutine(*clerk, Walk("a"));
    // 0.05 s are three frames at 60 a second, so the wait from frame 1 ends in frame 4. EndOfFrame
    // comes within that same frame.
    EXPECT_EQ(Run(6), (Lines{"a begins@0", "a next@1", "a later@4", "a end@4"}));
    World::SetTimeScale(0);
    StartRoutine(*clerk, Walk("b"));
    EXPECT_EQ(Run(10), (Lines{"b begins@6", "b next@7"})) << "only the next frame comes when time stands still";
}

TEST_F(RoutineTest, MayStopItselfAndFinishesItsStep) {
    own = StartRoutine(*clerk, StopsItself());
    EXPECT_TRUE(own.IsRunning());
    EXPECT_EQ(Run(3), Lines{"still here@1"});
    EXPECT_FALSE(own.IsRunning());
    // Stopping a routine that has already ended must do nothing.
    own.Stop();
}

TEST_F(RoutineTest, TestsAndFailures) {
    const RoutineHandle waits = StartRoutine(*clerk, WaitsForBell());
    EXPECT_EQ(Run(2), Lines{});
    bell = true;
    EXPECT_EQ(Run(6), (Lines{"bell@3", "real time@6"}));
    EXPECT_EQ(log, "office: routine failed: tired\n");
    EXPECT_FALSE(waits.IsRunning());
}

TEST_F(RoutineTest, EndsForGoodWhenItsObjectTurnsInactive) {
    StartRoutine(*clerk, Repeats(office));
    EXPECT_EQ(Run(4), (Lines{"beat@1", "beat@2"}));
    // A routine on an inactive object does not even begin.
    EXPECT_FALSE(StartRoutine(*clerk, Walk("c")).IsRunning());
    office->SetActive(true);
    const RoutineHandle global = StartGlobalRoutine(Walk("free"));
    StartRoutine(*clerk, Walk("bound"));
    office->Destroy();
    // "free" tells four lines and "bound" one. A line from "c" would make six.
    EXPECT_EQ(Run(6).size(), 5u) << "the global one goes on to its end, the other only began";
    EXPECT_FALSE(global.IsRunning());
}
