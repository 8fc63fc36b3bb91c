/*
 * Calls an event whose handlers remove, add, throw, call it again and finally destroy it, and
 * compares what was heard with the expected order.
 */
#include "engine/core/Event.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"

TEST(EventTest, HandlersMayChangeTheListAndEndTheEvent) {
    std::string log, heard;
    const Log::SinkGuard guard([&](LogLevel, std::string_view line) { log += line; });
    auto event = std::make_unique<Event<int>>();
    ListenerKey second = 0;
    event->Add([&](int n) {
        heard += "a" + std::to_string(n);
        event->Remove(second);
        event->Add([&](int m) { heard += "d" + std::to_string(m); });
        // The inner call already hears the first "d" but not the one added during it. Both stay,
        // so five handlers are left: a, the thrower, c and two d.
        if (n == 1) (*event)(2);
    });
    second = event->Add([&](int) { heard += "removed"; });
    event->Add([](int) { throw std::runtime_error("deaf"); });
    event->Add([&](int n) { heard += "c" + std::to_string(n); });
    (*event)(1);
    EXPECT_EQ(heard, "a1a2c2d2c1") << "what is added is heard from the next call on";
    EXPECT_EQ(log, "event handler failed: deafevent handler failed: deaf");
    EXPECT_EQ(event->Count(), 5u);

    event->Clear();
    heard.clear();
    // The words must outlive the event that holds this handler, until the running call is over.
    event->Add([&, words = std::string("long enough to lie on the heap")](int) {
        event.reset();
        heard = words;
    });
    event->Add([&](int) { heard += " and on"; });
    (*event)(3);
    EXPECT_EQ(heard, "long enough to lie on the heap and on");
}
