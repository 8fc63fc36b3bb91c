/*
 * Checks when the hooks of components run and what references, timers and transforms do around
 * them. Teller notes each hook in a shared story, which Told hands over and empties, so each check
 * covers only the time since the last. Creating and enabling happen at once, while starting and
 * updating wait for World::Step. The last test lets hooks do random things to random objects and
 * checks each component's own order of states.
 */
#include "engine/core/World.h"

#include <gtest/gtest.h>

#include "engine/core/Log.h"
#include "engine/core/Random.h"

namespace {
using Lines = std::vector<std::string>;

std::vector<std::string> story;
Lines Told() {
    return std::exchange(story, {});
}

struct Teller : Component {
    std::function<void(std::string_view hook)> also;
    void Tell(const char* hook) {
        story.push_back(object().Name() + " " + hook);
        // Runs after the line is noted, so a hook that throws here still appears in the story.
        if (also) also(hook);
    }
    void Created() override { Tell("created"); }
    void Enabled() override { Tell("enabled"); }
    void Start() override { Tell("started"); }
    void Update(float) override { Tell("updated"); }
    void Disabled() override { Tell("disabled"); }
    void Destroyed() override { Tell("destroyed"); }
};

struct WorldTest : testing::Test {
    std::string log;
    Log::SinkGuard guard{[this](LogLevel, std::string_view line) { log += std::string(line) + "\n"; }};

    static Ref<Teller> Make(const char* name, Ref<Object> parent = nullptr) {
        return Object::Create(name, parent)->Add<Teller>();
    }
    void TearDown() override {
        World::Clear();
        story.clear();
    }
};
}  // namespace

TEST_F(WorldTest, AnObjectsLife) {
    const Ref<Teller> mill = Make("mill");
    const Ref<Object> object = &mill->object();
    EXPECT_EQ(Told(), (Lines{"mill created", "mill enabled"}));
    World::Step();
    EXPECT_EQ(Told(), (Lines{"mill started", "mill updated"}));
    object->SetActive(false);
    World::Step();
    object->SetActive(true);
    World::Step();
    // Start is not repeated when the object comes back, and the step while it was off brought no
    // update.
    EXPECT_EQ(Told(), (Lines{"mill disabled", "mill enabled", "mill updated"}));
    object->Destroy();
    // References are empty at once, but the last hooks wait for the next step.
    EXPECT_TRUE(object.IsGone() && mill.IsGone());
    EXPECT_EQ(Told(), Lines{});
    World::Step();
    EXPECT_EQ(Told(), (Lines{"mill disabled", "mill destroyed"}));
}

TEST_F(WorldTest, WhatIsInactiveIsCreatedAtItsFirstActivation) {
    const Ref<Object> village = Object::Create("village");
    village->SetActive(false);
    const Ref<Teller> house = Make("house", village);
    Make("cat", &house->object());
    World::Step();
    EXPECT_EQ(Told(), Lines{});
    village->SetActive(true);
    // The whole branch is created before any of it is enabled, and parents come before children.
    EXPECT_EQ(Told(), (Lines{"house created", "cat created", "house enabled", "cat enabled"}));
}

TEST_F(WorldTest, WhatIsMadeDuringUpdatesStartsInTheNextFrame) {
    const Ref<Teller> mother = Make("mother");
    mother->also = [&](std::string_view hook) {
        // Find keeps the mother from making another child in each frame.
        if (hook == "updated" && !World::Find("child")) Make("child");
    };
    World::Step();
    EXPECT_EQ(Told(), (Lines{"mother created", "mother enabled", "mother started", "mother updated", "child created",
                             "child enabled"}));
    World::Step();
    // The child is started before any update of the new frame, and so before the mother's.
    EXPECT_EQ(Told(), (Lines{"child started", "mother updated", "child updated"}));
}

TEST_F(WorldTest, AFailureEndsOnlyItsHook) {
    // Set after Make, so Created and Enabled have already passed without failing.
    Make("bad")->also = [](std::string_view) { throw std::runtime_error("no wind"); };
    Make("good");
    Told();
    World::Step();
    EXPECT_EQ(Told(), (Lines{"bad started", "good started", "bad updated", "good updated"}));
    EXPECT_EQ(log, "bad: Teller::Start failed: no wind\nbad: Teller::Update failed: no wind\n");
}

TEST_F(WorldTest, LastHooksStillReadTheirOwnParts) {
    struct Gate : Component {
        Ref<Object> hinge;
        std::string* seen = nullptr;
        void Created() override { hinge = object().Find("hinge"); }
        void Destroyed() override {
            *seen = hinge->Name() + " at " + std::to_string(int(hinge->transform.Position().x));
        }
    };
    const Ref<Object> castle = Object::Create("castle"), gate = Object::Create("gate", castle);
    castle->transform.SetPosition({100, 0});
    Object::Create("hinge", gate)->transform.SetLocalPosition({5, 0});
    const Ref<Object> hinge = gate->Find("hinge");
    std::string seen;
    gate->Add<Gate>()->seen = &seen;
    // Outside, the hinge is empty from here on. Inside Destroyed the gate can still follow its
    // reference and read the place under the castle: 100 + 5 = 105.
    gate->Destroy();
    EXPECT_FALSE(hinge);
    World::Step();
    EXPECT_EQ(seen, "hinge at 105");
    EXPECT_THROW(hinge->Name(), EmptyRef);
}

TEST_F(WorldTest, TimedCalls) {
    const Ref<Object> bell = Object::Create("bell"), other = Object::Create("other");
    Lines rung;
    const auto ring = [&](const char* name) {
        return [&rung, name] { rung.push_back(name + std::to_string(World::Frame())); };
    };
    bell->After(0.1f, ring("late "));
    bell->After(0.05f, ring("early "));
    bell->CancelAfter(bell->After(0.05f, ring("cancelled ")));
    other->After(0.05f, ring("of the dead "));
    // The outer call comes in frame 1, and what it asks for must wait for frame 2 even with no
    // delay.
    World::After(0, [&] { World::After(0, ring("next frame ")); });
    // Being inactive does not silence the bell's timers; being destroyed does silence those of the
    // other object.
    bell->SetActive(false);
    other->Destroy();
    bell->Destroy(0.2f);
    // 0.2 s are 12 frames, so after 11 steps the bell must still be there.
    for (int i = 0; i < 11; ++i) World::Step();
    EXPECT_EQ(rung, (Lines{"next frame 2", "early 3", "late 6"}));
    EXPECT_TRUE(bell);
    World::Step();
    EXPECT_FALSE(bell);
}

TEST_F(WorldTest, PlacesThroughMirroredAndTurnedParents) {
    const Ref<Object> field = Object::Create("field"), squad = Object::Create("squad", field),
                      unit = Object::Create("unit", squad);
    field->transform.SetLocalScale({-1, 1, 1});
    squad->transform.SetLocalPosition({3, 1, 2});
    squad->transform.SetLocalAngle(90);
    unit->transform.SetLocalPosition({1, 0, 0.5f});
    const auto near = [](Vec3 a, Vec3 b) { return (a - b).Length() < 1e-5f; };
    // The squad turns (1, 0) into (0, 1) and moves it to (3, 2); the field then mirrors x to -3.
    // Depths add up: 2 + 0.5. The mirror also turns the angle of 90 into -90.
    EXPECT_TRUE(near(unit->transform.Position(), {-3, 2, 2.5f}));
    EXPECT_FLOAT_EQ(unit->transform.Angle(), -90);
    EXPECT_FLOAT_EQ(unit->transform.Scale().x, -1);

    // An axis that is not touched stays bit for bit, whatever stands above.
    squad->transform.SetLocalAngle(33);
    squad->transform.SetLocalScale({0.7f, 1.3f, 1});
    unit->transform.SetPosition({0.1f, 0.2f, 0.3f});
    // y and z are written back as they were read. Rounding in the way to local coordinates and
    // back would add up over 100 rounds.
    for (int i = 0; i < 100; ++i) {
        const Vec3 now = unit->transform.Position();
        unit->transform.SetPosition({now.x + 0.01f, now.y, now.z});
    }
    EXPECT_EQ(unit->transform.Position().y, 0.2f);
    EXPECT_EQ(unit->transform.Position().z, 0.3f);

    const Vec3 before = unit->transform.Position();
    unit->SetParent(nullptr, Keep::World);
    EXPECT_TRUE(near(unit->transform.Position(), before));
}

// Every hook may do anything to any object. The order of each component's hooks must hold, and no memory may go wrong.
namespace {
// A component that checks its own life: Fresh, Off, then On and Off by turns, and Gone from Off
// only. The seed is fixed, so every run makes the same choices. The list, the chance and the depth
// are shared by all imps.
struct Imp : Component {
    enum State { Fresh, Off, On, Gone } state = Fresh;
    bool started = false;
    static inline Random chance{7};
    static inline std::vector<Ref<Object>> all;
    static inline int depth = 0;

    void Created() override { Turn(state == Fresh, Off); }
    void Enabled() override { Turn(state == Off, On); }
    void Start() override {
        EXPECT_FALSE(started);
        started = true;
        Turn(state == On, On);
    }
    void Update(float) override {
        EXPECT_TRUE(started);
        Turn(state == On, On);
    }
    void LateUpdate(float) override { Turn(state == On && started, On); }
    void Disabled() override { Turn(state == On, Off); }
    void Destroyed() override { Turn(state == Off, Gone); }

    void Turn(bool right, State next) {
        EXPECT_TRUE(right) << "from state " << state << " to " << next;
        // Set before the mischief, because that may switch off or remove this very component and
        // so call its next hook before this one returns.
        state = next;
        // What the mischief does calls further hooks, which come back here. The limit keeps the
        // recursion from running away.
        if (depth > 3) return;
        ++depth;
        Mischief();
        --depth;
    }

    // The object may be gone already, so callers must test the reference they get.
    static Ref<Object> Any() { return all.empty() ? nullptr : all[size_t(chance.Int(0, int(all.size())))]; }

    void Mischief() {
        const Ref<Object> victim = Any(), other = Any();
        // A quarter of the numbers make a new object, eight do one thing each, and the rest do
        // nothing, so that the crowd can grow. At 300 entries nothing new is made.
        const int kind = chance.Int(0, 80);
        if (kind < 20 && all.size() < 300) {
            const Ref<Object> fresh = Object::Create("imp", victim ? victim : nullptr);
            all.push_back(fresh);
            fresh->Add<Imp>();
            return;
        }
        if (!victim) return;
        if (kind == 20) victim->Destroy();
        if (kind == 21) victim->SetActive(!victim->IsActiveSelf());
        if (kind == 22 && victim->Get<Imp>()) victim->Get<Imp>()->Remove();
        if (kind == 23) victim->Add<Imp>();
        if (kind == 24 && victim->Get<Imp>()) victim->Get<Imp>()->SetEnabled(!victim->Get<Imp>()->IsEnabled());
        if (kind == 25 && other) victim->SetParent(other, Keep::World);  // may fail: below itself
        if (kind == 26) victim->After(0.05f, [victim] { victim->Destroy(); });
        if (kind == 27) victim->DetachChildren();
        std::erase_if(all, [](const Ref<Object>& object) { return !object; });
    }
};
}  // namespace

TEST_F(WorldTest, HooksMayDoAnything) {
    size_t most = 0;
    for (int frame = 0; frame < 3000; ++frame) {
        // Starts a new root while there are few entries, so the game does not die out.
        if (Imp::all.size() < 20) {
            Imp::all.push_back(Object::Create("root"));
            Imp::all.back()->Add<Imp>();
        }
        World::Step();
        most = std::max(most, World::ObjectCount());
    }
    // Shows that a real crowd came about and the checks were not idle.
    EXPECT_GT(most, 50u);
    // Hooks that run during the clearing may still make objects; none of them may be left.
    World::Clear();
    EXPECT_EQ(World::ObjectCount(), 0u);
    // The list is static and would keep its dead references after the test.
    Imp::all.clear();
}
