#include "foundation/EventSystemService.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"

namespace {
struct Hearer : Component {
    std::vector<std::string> heard;
    bool leaves = false;
    void Hear(const std::string& what, int times) {
        heard.push_back(what + std::to_string(times));
        if (leaves) EventSystemService::Instance->RemoveListener(nullptr, "NEWS", {this, &Hearer::Hear});
    }
    void Fail(const std::string&, int) { throw std::runtime_error("no"); }
};

struct EventSystemServiceTest : testing::Test {
    Ref<EventSystemService> bus = Object::Create("bus")->Add<EventSystemService>();
    Ref<Hearer> hearer = Object::Create("hearer")->Add<Hearer>();
    const EventCallback hear{&*hearer, &Hearer::Hear};
    const EventArgs args{std::string("rain"), 2};
    void SetUp() override { bus->Initialize(); }
    void TearDown() override { World::Clear(); }
};
using Heard = std::vector<std::string>;
}  // namespace

TEST_F(EventSystemServiceTest, SamePairIsHeardOnceAndLeavesDuringTheCall) {
    bus->AddListener(nullptr, "NEWS", hear);
    bus->AddListener(nullptr, "NEWS", {&*hearer, &Hearer::Hear});
    hearer->leaves = true;
    bus->DispatchAll("NEWS", args);
    bus->DispatchAll("NEWS", args);
    EXPECT_EQ(hearer->heard, Heard{"rain2"});
}

TEST_F(EventSystemServiceTest, TargetsChooseWhoIsMeant) {
    const Referable *here = &*bus, *there = &*hearer;
    bus->AddListener(here, "NEWS", hear);
    bus->AddListener(there, "NEWS", hear);
    bus->Dispatch(here, "NEWS", args);
    EXPECT_EQ(hearer->heard.size(), 1u);
    bus->DispatchAll("NEWS", args);
    EXPECT_EQ(hearer->heard.size(), 3u);
    bus->AddListener(nullptr, "NEWS", hear);
    bus->Dispatch(there, "NEWS", args);
    EXPECT_EQ(hearer->heard.size(), 5u);
}

TEST_F(EventSystemServiceTest, FailureReachesTheCallerAndWrongValuesAreOne) {
    bus->AddListener(nullptr, "NEWS", {&*hearer, &Hearer::Fail});
    bus->AddListener(nullptr, "NEWS", hear);
    EXPECT_THROW(bus->DispatchAll("NEWS", args), std::runtime_error);
    EXPECT_TRUE(hearer->heard.empty());
    bus->AddListener(nullptr, "OTHER", hear);
    EXPECT_THROW(bus->DispatchAll("OTHER", {1, 2}), std::bad_any_cast);
}

TEST_F(EventSystemServiceTest, NextFrameComesAfterTheCallerIsGone) {
    bus->AddListener(nullptr, "NEWS", hear);
    bus->DispatchAllOnNextFrame("NEWS", args);
    EXPECT_TRUE(hearer->heard.empty());
    World::Step();
    World::Step();
    EXPECT_EQ(hearer->heard, Heard{"rain2"});
    hearer->object().Destroy();
    bus->DispatchAll("NEWS", args);  // says nothing to what is gone
}
