#include "engine/core/World.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"

namespace {
std::vector<std::string> story;

struct Teller : Component {
    std::string name;
    explicit Teller(std::string name) : name(std::move(name)) {}
    void Created() override { story.push_back(name + " created"); }
    void Enabled() override { story.push_back(name + " enabled"); }
    void Start() override { story.push_back(name + " started"); }
    void Update(float) override { story.push_back(name + " updated"); }
    void Disabled() override { story.push_back(name + " disabled"); }
    void Destroyed() override { story.push_back(name + " destroyed"); }
};

std::vector<std::string> Told() { return std::exchange(story, {}); }

struct WorldTest : testing::Test {
    void TearDown() override {
        World::Clear();
        story.clear();
    }
};
using Lines = std::vector<std::string>;
}  // namespace

TEST_F(WorldTest, AnObjectsLife) {
    Ref<Object> mill = Object::Create("mill");
    Ref<Teller> teller = mill->Add<Teller>("mill");
    EXPECT_EQ(Told(), (Lines{"mill created", "mill enabled"}));
    World::Step();
    EXPECT_EQ(Told(), (Lines{"mill started", "mill updated"}));
    mill->SetActive(false);
    World::Step();
    mill->SetActive(true);
    World::Step();
    EXPECT_EQ(Told(), (Lines{"mill disabled", "mill enabled", "mill updated"}));
    mill->Destroy();
    EXPECT_FALSE(mill);
    EXPECT_TRUE(teller.IsGone());
    EXPECT_EQ(Told(), Lines{});
    World::Step();
    EXPECT_EQ(Told(), (Lines{"mill disabled", "mill destroyed"}));
}
