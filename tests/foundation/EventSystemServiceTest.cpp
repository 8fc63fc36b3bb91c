/*
 * Sends named events through the bus to small listening components and compares what each one has
 * written down. A listener signs up for one target or, with nullptr, for whatever target is named;
 * DispatchAll reaches both kinds, Dispatch those of its target and the unbound ones. The rest
 * concerns a list that changes during a dispatch, arguments that do not fit, and sending a frame
 * later.
 */
#include "foundation/EventSystemService.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"

namespace {

struct Listener : Component {
    std::vector<std::string> heard;
    // Runs inside Hear, and so in the middle of a dispatch, which lets a test change the list at
    // that moment.
    std::function<void()> whenCalled;

    void Hear(const std::string& word, int number) {
        heard.push_back(word + " " + std::to_string(number));
        if (whenCalled) whenCalled();
    }
    void Nothing() { heard.push_back("nothing"); }
};

class EventBus : public testing::Test {
protected:
    // service_ is made before this body runs, and with it Instance, which Bus() needs.
    EventBus() { Bus().Initialize(); }
    ~EventBus() override { World::Clear(); }

    static EventSystemService& Bus() { return *EventSystemService::Instance; }
    // The world keeps the object, so the bare pointer holds until the object is destroyed or the
    // world cleared.
    static Listener* Make() { return Object::Create("listener")->Add<Listener>().get(); }

    Ref<EventSystemService> service_ = Object::Create("bus")->Add<EventSystemService>();
};

TEST_F(EventBus, ReachesAllOrThoseOfOneTarget) {
    Listener *first = Make(), *second = Make(), *unbound = Make();
    Bus().AddListener(first, "news", first, &Listener::Hear);
    Bus().AddListener(first, "news", first, &Listener::Hear);  // twice is once
    Bus().AddListener(second, "news", second, &Listener::Hear);
    Bus().AddListener(nullptr, "news", unbound, &Listener::Hear);
    Bus().DispatchAll("news", "all", 1);
    Bus().Dispatch(first, "news", "first", 2);
    // Names are compared with their case, so nobody hears this one.
    Bus().DispatchAll("News", "other name", 3);
    EXPECT_EQ(first->heard, (std::vector<std::string>{"all 1", "first 2"}));
    EXPECT_EQ(second->heard, (std::vector<std::string>{"all 1"}));
    EXPECT_EQ(unbound->heard, (std::vector<std::string>{"all 1", "first 2"}));

    // One removal is enough although the listener was added twice, as the second adding did not
    // count.
    Bus().RemoveListener(first, "news", first, &Listener::Hear);
    Bus().DispatchAll("news", "all", 4);
    EXPECT_EQ(first->heard.size(), 2u);
}

TEST_F(EventBus, ListenersMayChangeTheListAndDie) {
    Listener *first = Make(), *second = Make(), *late = Make();
    Bus().AddListener(nullptr, "news", first, &Listener::Hear);
    Bus().AddListener(nullptr, "news", second, &Listener::Hear);
    // A dispatch works on the listeners that were there when it began: second is still called
    // after its removal, and late has to wait for the next one.
    first->whenCalled = [&] {
        Bus().RemoveListener(nullptr, "news", second, &Listener::Hear);
        Bus().AddListener(nullptr, "news", late, &Listener::Hear);
    };
    Bus().DispatchAll("news", "a", 1);
    EXPECT_EQ(second->heard.size(), 1u) << "was there when it began";
    EXPECT_TRUE(late->heard.empty());

    // Nobody signs first off. The bus has to skip a listener whose object is gone.
    first->object().Destroy();
    Bus().DispatchAll("news", "b", 2);
    EXPECT_EQ(late->heard.size(), 1u);
}

TEST_F(EventBus, AFailureReachesTheSender) {
    Listener *first = Make(), *second = Make();
    Bus().AddListener(nullptr, "news", first, &Listener::Nothing);
    Bus().AddListener(nullptr, "news", second, &Listener::Hear);
    // Nothing takes no arguments but is sent two. The exception leaves DispatchAll at once, so
    // second, which signed up later, is not reached.
    EXPECT_THROW(Bus().DispatchAll("news", "a", 1), std::bad_any_cast);
    EXPECT_TRUE(second->heard.empty());
}

TEST_F(EventBus, NextFrame) {
    Listener* listener = Make();
    Bus().AddListener(nullptr, "news", listener, &Listener::Nothing);
    Bus().DispatchAllOnNextFrame("news");
    EXPECT_TRUE(listener->heard.empty());
    World::Step();
    // The second step shows that the event is sent once and not again with each frame.
    World::Step();
    EXPECT_EQ(listener->heard.size(), 1u);
}

}  // namespace
