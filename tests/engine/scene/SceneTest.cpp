/*
 * Writes small YAML sources into a scratch folder, runs the real asset compiler on them and lets
 * the engine load the outcome, so that both halves are tested together. The components declared
 * here give the loader fields and operations to fill, and the fixture gathers all log lines, so a
 * test can ask for a certain message or for silence. A test first writes, then compiles, and only
 * then instantiates or loads, because compiling is also what turns the engine to the new content.
 * Scene changes need a World::Step to take effect.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "Checkout.h"
#include "engine/core/Content.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/draw/Animator.h"
#include "engine/draw/Atlas.h"
#include "engine/scene/Pool.h"
#include "engine/scene/Scenes.h"

namespace fs = std::filesystem;

enum class Cloth { Wool, Silk };
template <>
struct EnumNames<Cloth> {
    static std::span<const EnumName> All() {
        // Static, because the span that is returned only points to it. The order here is also the
        // order in which an error lists the names.
        static constexpr EnumName NAMES[] = {{"Wool", 0}, {"Silk", 1}};
        return NAMES;
    }
};

namespace {
struct Stripe {
    Color color;
    // Stays 1 where the source gives no width, as for the first stripe of the banner.
    float width = 1;
    void Describe(Fields& f) {
        f("color", color);
        f("width", width);
    }
};

// Has a field of each kind that the tests fill from text: plain values, lists, a nested struct,
// references to an object and to a component, a template and bindings to operations.
struct Flag : Component {
    std::string motto = "none";
    Cloth cloth = Cloth::Wool;
    Vec2 size{1, 1};
    std::vector<Stripe> stripes;
    std::vector<int> numbers;
    Ref<Object> pole;
    Ref<Flag> twin;
    const Template* spark = nullptr;
    std::vector<Binding> onRaise;
    int raised = 0;

    void Describe(Fields& f) override {
        f("motto", motto);
        f("cloth", cloth);
        f("size", size);
        f("stripes", stripes);
        f("numbers", numbers);
        f("pole", pole);
        f("twin", twin);
        f("spark", spark);
        f("onRaise", onRaise);
        // Bound to this one Flag, so a binding that names another object's Flag raises the count
        // there and not here.
        f.Operation("Raise", [this] { ++raised; });
    }
};
REGISTER_COMPONENT(Flag);

struct Bell : Component {
    int rung = 0;
    void Describe(Fields& f) override {
        f.Operation("Ring", [this] { ++rung; });
    }
};
REGISTER_COMPONENT(Bell);

struct Mast : Component {
    Ref<Object> top;
    // Needed turns a source that leaves the field out into an error; the fields of Flag may all be
    // missing.
    void Describe(Fields& f) override { f("top", top, Needed); }
};
REGISTER_COMPONENT(Mast);

// Compiles the given files and lets the game load from them.
class SceneTest : public testing::Test {
protected:
    // The sink writes into log, which is declared before guard_ and therefore outlives it.
    SceneTest() : guard_([this](LogLevel, std::string_view line) { log += std::string(line) + "\n"; }) {
        HasSprite("");  // the list of drawings is read once: from the game's content, for the tests that follow, too
    }
    ~SceneTest() override {
        // The objects go first, then the engine returns to its former folder, and only after this
        // body does scratch_ go.
        World::Clear();
        Content::UseFolder(before_);
    }

    void Write(const std::string& name, const std::string& yaml) {
        const fs::path file = folder_ / "assets" / name;
        fs::create_directories(file.parent_path());
        // The stream is a temporary and closes at the end of the line, so the compiler finds the
        // whole text. Writing the same name again replaces the file.
        std::ofstream(file) << yaml;
    }

    // What the compiler says; nothing when all is well.
    std::string Compile() {
        // The cache lies in the scratch folder, too, so nothing is shared with other tests. The
        // last part sends the error output into the pipe, which would otherwise carry only the
        // standard output.
        const std::string command = "CRESTFALL_CACHE=" + (folder_ / "cache").string() + " " + ASSET_COMPILER +
                                    " --assets " + (folder_ / "assets").string() + " --content " +
                                    (folder_ / "content").string() + " 2>&1";
        std::string said;
        FILE* pipe = ::popen(command.c_str(), "r");
        // A line longer than 255 characters comes in several parts, which are simply joined again.
        for (char part[256]; std::fgets(part, sizeof part, pipe) != nullptr;) said += part;
        // Waits for the compiler to end, so the content is complete before the engine is turned to
        // it.
        const bool failed = ::pclose(pipe) != 0;
        Content::UseFolder(folder_ / "content");
        return failed ? said : "";
    }

    std::string log;

private:
    const Files::ScratchFolder scratch_;
    // Refers into scratch_ and so has to be declared after it.
    const fs::path& folder_ = scratch_.path;
    // Taken while the fixture is built, before any Compile can change the folder.
    const fs::path before_ = Content::Folder();
    Log::SinkGuard guard_;
};
}  // namespace

TEST_F(SceneTest, TemplatesExtendOneAnotherAndKeepTheirOwnParts) {
    // Paths such as Pole/Tip start from the object that holds the component. A single value where
    // a list is expected, as for numbers, makes a list of one.
    Write("templates/Banner.yaml", R"(
at: [10, 20, -1]
scale: 2
tags: [cloth]
Flag:
  motto: For the king
  cloth: Silk
  size: [3, 4]
  stripes: [{color: "#FF0000"}, {color: [0, 1, 0, 0.5], width: 2}]
  numbers: 7
  pole: Pole
  twin: Pole/Tip
  onRaise: [Flag.Raise, Pole/Tip/Flag.Raise]
children:
  Pole:
    children: {Tip: {Flag: {motto: tip}}}
)");
    // Overrides field by field: the motto is replaced while cloth, size and stripes remain. A path
    // as the key reaches a grandchild that the base has declared, and Rope is added beside Pole.
    Write("templates/deep/RoyalBanner.yaml", R"(
is: Banner
Flag: {motto: "For the queen", spark: Banner}
children:
  Pole/Tip: {Flag: {motto: golden tip}, active: false}
  Rope: {at: [1, 2]}
)");
    ASSERT_EQ(Compile(), "");

    const Ref<Object> home = Object::Create("home");
    const Ref<Object> first = Instantiate(Template::Find("RoyalBanner"), home);
    // The last part of the name decides: the file lies in deep, yet it is found with no folder and
    // with a wrong one.
    const Ref<Object> second = Instantiate(Template::Find("any/folder/RoyalBanner"), home);
    EXPECT_EQ(log, "");
    ASSERT_TRUE(first && second);
    EXPECT_EQ(first->Name(), "RoyalBanner");
    EXPECT_EQ(first->transform.LocalPosition(), Vec3(10, 20, -1));
    EXPECT_EQ(first->transform.LocalScale(), Vec3(2, 2, 2));
    EXPECT_TRUE(first->HasTag("cloth"));

    const Ref<Flag> flag = first->Get<Flag>(), tip = first->Find("Pole/Tip")->Get<Flag>();
    EXPECT_EQ(flag->motto, "For the queen");
    EXPECT_EQ(flag->cloth, Cloth::Silk);
    EXPECT_EQ(flag->size, (Vec2{3, 4}));
    ASSERT_EQ(flag->stripes.size(), 2u);
    EXPECT_EQ(flag->stripes[0].color, Color::Hex(0xff0000));
    EXPECT_EQ(flag->stripes[1].width, 2);
    EXPECT_EQ(flag->numbers, std::vector<int>{7});
    EXPECT_EQ(flag->spark, Template::Find("Banner"));
    EXPECT_EQ(flag->pole, first->Find("Pole"));
    EXPECT_EQ(flag->twin, tip);
    EXPECT_EQ(tip->motto, "golden tip");
    // Find and Get have reached the tip above although it is inactive.
    EXPECT_FALSE(tip->object().IsActiveSelf());
    for (const Binding& binding : flag->onRaise) binding();
    // The factor tells the two counts apart: one call for each gives 1 + 10, while two calls to
    // the own flag would give 2 and two to the tip 20.
    EXPECT_EQ(flag->raised + 10 * tip->raised, 11);

    // A copy of the living object refers to its own parts, too.
    flag->motto = "changed";
    const Ref<Object> copy = Instantiate(first, home);
    EXPECT_EQ(copy->Get<Flag>()->motto, "changed");
    EXPECT_EQ(copy->Get<Flag>()->pole, copy->Find("Pole"));
    EXPECT_EQ(copy->Get<Flag>()->twin, copy->Find("Pole/Tip")->Get<Flag>());
    // The bindings have been called by now, so a target that was found for the first object must
    // not stay in the copy.
    EXPECT_EQ(copy->Get<Flag>()->onRaise[1].target, copy->Find("Pole/Tip")->Get<Flag>());
    EXPECT_EQ(log, "");
}

TEST_F(SceneTest, AnOperationMayBelongToSomethingThatComesLater) {
    Write("templates/Rope.yaml", "Flag: {onRaise: Bell.Ring}");
    ASSERT_EQ(Compile(), "");
    const Ref<Flag> rope = Instantiate(Template::Find("Rope"))->Get<Flag>();
    // There is no Bell yet: the call does nothing and logs nothing, and the binding looks again
    // the next time.
    rope->onRaise.at(0)();
    const Ref<Bell> bell = Object::Create("tower")->Add<Bell>();
    rope->onRaise.at(0)();
    EXPECT_EQ(bell->rung, 1);
    EXPECT_EQ(log, "");
}

TEST_F(SceneTest, BrokenSourcesNameFileAndLine) {
    struct Case {
        const char *yaml, *said;
    };
    const Case compiler[] = {
        {"\nis: Nobody", "A.yaml:2: there is no template \"Nobody\""},
        {"is: A", "A.yaml:1: templates in a circle: A > A"},
        {"at: here", "A.yaml:1: [x, y]"},
        {"Flag: {}\ncolour: red", "A.yaml:2: an object has no \"colour\""},
        {"Flag: {motto: [}", "A.yaml:1: "},
    };
    for (const Case& c : compiler) {
        Write("templates/A.yaml", c.yaml);
        EXPECT_NE(Compile().find(c.said), std::string::npos) << c.yaml;
    }
    // The broken template would otherwise make the next Compile fail as well.
    Write("templates/A.yaml", "{}");

    // These need the game's own components, names or objects, so the compiler lets them pass and
    // they are reported on loading.
    const Case loader[] = {
        {"X: {Flga: {}}", "scenes/S0.yaml:1: there is no component called Flga"},
        {"X:\n  Flag:\n    moto: x", "scenes/S1.yaml:3: Flag has no field \"moto\""},
        {"X: {Flag: {size: [1, wide]}}", "scenes/S2.yaml:1: \"wide\" is not a number"},
        {"X: {Flag: {cloth: Lace}}", "scenes/S3.yaml:1: \"Lace\" is none of Wool, Silk"},
        {"X:\n  Flag: {pole: Nowhere}", "scenes/S4.yaml:2: there is no object \"Nowhere\""},
        {"X: {Mast: {}}", "scenes/S5.yaml:1: Mast needs \"top\""},
        {"X: {Flag: {spark: Nothing}}", "scenes/S6.yaml:1: there is no template \"Nothing\""},
        {"X: {Flag: {onRaise: Flag.Fly}}", "scenes/S7.yaml:1: Flag has no operation \"Fly\""},
        {"X: {Flag: {twin: Y}}\nY: {}", "scenes/S8.yaml:1: \"Y\" has no component of the kind"},
        {"X:\n  SpriteRenderer: {sprite: podum}", "scenes/S9.yaml:2: there is no drawing called podum"},
        {"X:\n  SkeletonRenderer: {skeleton: axee}", "scenes/S10.yaml:2: there is no skeleton called axee"},
    };
    for (size_t i = 0; i < std::size(loader); ++i) Write("scenes/S" + std::to_string(i) + ".yaml", loader[i].yaml);
    ASSERT_EQ(Compile(), "");
    for (size_t i = 0; i < std::size(loader); ++i) {
        // Otherwise a message from the scene before could satisfy the check.
        log.clear();
        Scenes::Load("S" + std::to_string(i));
        World::Step();
        EXPECT_NE(log.find(loader[i].said), std::string::npos) << loader[i].yaml << "\n" << log;
        EXPECT_TRUE(World::Find("X")) << "a broken part does not stop the rest";
    }
}

TEST_F(SceneTest, ScenesFollowOneAnother) {
    // Fire comes after the Tent that refers to it, so references can only be resolved once all
    // objects of the scene exist.
    Write("scenes/Camp.yaml", "Tent: {Flag: {pole: Fire}}\nFire: {}");
    Write("scenes/Field.yaml", "Hill: {}");
    Write("scenes/Fog.yaml", "Cloud: {}");
    ASSERT_EQ(Compile(), "");
    const Ref<Object> service = Object::Create("service");
    // Without this it would go with the first scene that replaces another; its Ref is checked
    // after the change to Field.
    service->SurviveSceneLoads();
    std::string notices;
    const ListenerKey loaded = Scenes::Loaded.Add([&](const std::string& name) { notices += "+" + name; });
    const ListenerKey unloaded = Scenes::Unloaded.Add([&](const std::string& name) { notices += "-" + name; });

    Scenes::Load("Camp");
    // Load only asks for the scene; the change happens in the next step.
    EXPECT_FALSE(World::Find("Tent"));
    World::Step();
    const Ref<Object> tent = World::Find("Tent");
    ASSERT_TRUE(tent);
    EXPECT_EQ(tent->Get<Flag>()->pole, World::Find("Fire"));

    Scenes::Load("Fog", SceneMode::OnTop);
    World::Step();
    EXPECT_TRUE(tent && World::Find("Cloud"));
    Scenes::Unload("Fog");
    World::Step();
    EXPECT_TRUE(tent && !World::Find("Cloud"));

    SceneLoad load = Scenes::LoadInBackground("Field");
    // A held load gets ready but does not take the place of the old scene.
    load.Hold();
    // At most 1000 rounds with a pause of a millisecond, so a load that never gets ready fails the
    // test instead of hanging it.
    for (int i = 0; i < 1000 && load.Progress() < 0.9f; ++i) {
        World::Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    // One more step shows that it is the hold that keeps it waiting at 0.9, with the tent still
    // standing.
    World::Step();
    EXPECT_TRUE(tent && !load.IsDone());
    load.Hold(false);
    World::Step();
    EXPECT_TRUE(load.IsDone() && !tent && World::Find("Hill") && service);
    EXPECT_EQ(load.Progress(), 1);
    // The scene on top comes and goes without touching Camp; in a replacement the old scene is
    // reported as unloaded before the new one as loaded.
    EXPECT_EQ(notices, "+Camp+Fog-Fog-Camp+Field");

    Scenes::Load("Missing");
    World::Step();
    EXPECT_TRUE(World::Find("Hill")) << "the old scene stays when the new one cannot be loaded";

    // Both are under way, but they finish one after the other and not in the same step, which
    // leaves time to cancel the second.
    SceneLoad camp = Scenes::LoadInBackground("Camp"), next = Scenes::LoadInBackground("Field");
    for (int i = 0; i < 10 && !camp.IsDone(); ++i) World::Step();
    EXPECT_FALSE(next.IsDone()) << "whoever starts in the camp can still call it off";
    next.Cancel();
    World::Step();
    EXPECT_TRUE(World::Find("Tent"));
    // The listeners hold a reference to the local notices, while Scenes::Loaded outlives the test.
    Scenes::Loaded.Remove(loaded);
    Scenes::Unloaded.Remove(unloaded);
}

TEST_F(SceneTest, PooledObjectsLiveSeveralLives) {
    Write("templates/Arrow.yaml", "at: [1, 0]\nFlag: {twin: Feather}\nchildren: {Feather: {Flag: {}}}");
    ASSERT_EQ(Compile(), "");
    const Ref<Object> home = Object::Create("home");
    Ref<Object> arrow = Pool::Take("Arrow", home);
    // The bare address serves only to recognise the same object in its next life; the Ref will be
    // gone by then.
    Object* const place = arrow.get();
    const Ref<Flag> flag = arrow->Get<Flag>();
    int calls = 0;
    // Due within the next step, but the arrow is given back before that, and the call must not
    // reach its next life.
    arrow->After(0.01f, [&] { ++calls; });
    const Ref<Flag> feather = flag->twin;  // the arrow's own note is for all its lives, this copy is not
    ASSERT_TRUE(feather);
    arrow->transform.SetLocalPosition({5, 5});
    // An arrow below an arrow: giving back the outer one has to free the inner one as well.
    const Ref<Object> onIt = Pool::Take("Arrow", arrow);
    EXPECT_NE(onIt, arrow);

    Pool::GiveBack(arrow);
    // The second call finds a reference that is already gone and must not put the object into the
    // pool twice.
    Pool::GiveBack(arrow);
    EXPECT_TRUE(arrow.IsGone() && flag.IsGone() && feather.IsGone() && onIt.IsGone());
    EXPECT_EQ(home->ChildCount(), 0u);
    World::Step();
    EXPECT_EQ(calls, 0);

    arrow = Pool::Take("Arrow", home);
    EXPECT_EQ(arrow.get(), place);
    EXPECT_TRUE(flag.IsGone()) << "an old reference does not see the new life";
    // Back from (5, 5) to the place in the template. The single child in the next check is
    // Feather: the arrow that was put on it has not stayed.
    EXPECT_EQ(arrow->transform.LocalPosition(), Vec3(1, 0));
    EXPECT_EQ(arrow->ChildCount(), 1u);
    EXPECT_EQ(arrow->Get<Flag>()->twin, arrow->Find("Feather")->Get<Flag>()) << "its own parts stay good";

    const Ref<Object> other = Pool::Take("Arrow", home);
    EXPECT_TRUE(other->Get<Flag>()->twin) << "also when it was made below another pooled object";

    // Destroyed instead of given back: the pool must still deliver a living arrow afterwards.
    arrow->Destroy();
    World::Step();
    EXPECT_TRUE(Pool::Take("Arrow", home));
    EXPECT_FALSE(Pool::Take("NoSuchThing"));
}

TEST_F(SceneTest, AnAnimatorMovesItsPartsFromStateToState) {
    Write("templates/Card.yaml", R"(
Animator:
  states:
    - name: Rest
    - name: Pressed
      next: Rest
      tracks:
        - {part: Icon, value: Scale, ease: Line, keys: [[0, 1], [0.5, 2], [1, 1]]}
        - {value: Y, keys: [[0, 10]]}
    - {name: Turning, loop: true, tracks: [{value: Angle, ease: Line, keys: [[0, 0], [6, 60]]}]}
  triggers: [{name: OnPress, from: Rest, to: Pressed}]
children: {Icon: {scale: [-1, 1]}}
)");
    ASSERT_EQ(Compile(), "");
    const Ref<Object> card = Instantiate(Template::Find("Card"));
    const Ref<Animator> animator = card->Get<Animator>();
    const Transform& icon = card->Find("Icon")->transform;
    const auto run = [](float seconds) {
        // Adding a half rounds to the nearest count, so 0.5 seconds are 30 steps even if the
        // division comes out slightly below.
        for (int i = 0; i < int(seconds / FRAME_SECONDS + 0.5f); ++i) World::Step();
    };
    run(0.1f);
    animator->Fire("OnPress");
    animator->Fire("OnPress");  // only from Rest
    run(0.5f);
    // Halfway the key says 2, which multiplies the scale the icon had at rest: -1 becomes -2.
    EXPECT_NEAR(icon.LocalScale().x, -2, 0.01f) << "mirrored as it was";
    // Y is added to the place at rest: 0 + 10.
    EXPECT_EQ(card->transform.LocalPosition().y, 10);
    card->transform.SetLocalPosition({5, 100, 0});  // moved by somebody else
    run(0.1f);
    // The animator takes the foreign 100 as the new place at rest and adds its 10 to that, instead
    // of writing back the old place.
    EXPECT_EQ(card->transform.LocalPosition(), (Vec3{5, 110, 0}));
    run(0.6f);
    // After 1.2 seconds in all, Pressed, which lasts 1, has gone on to Rest and taken its offsets
    // with it.
    EXPECT_EQ(animator->Current(), "Rest");
    EXPECT_EQ(card->transform.LocalPosition(), (Vec3{5, 100, 0}));
    EXPECT_EQ(icon.LocalScale(), (Vec3{-1, 1, 1}));

    animator->Play("Turning");
    // A single step now lasts 691200 seconds. A float of that size moves in steps of 1/16 second,
    // so frames of 1/60 added to it would be lost and the turning would stand still.
    animator->timeScale = 8 * 24 * 3600 / FRAME_SECONDS;
    World::Step();
    animator->timeScale = 1;
    const float after8Days = card->transform.LocalAngle();
    run(1);
    // 60 degrees in 6 seconds are 10 in one. The loop falls back by 60, so a way from 55 to 5
    // counts as -50, which the remainder turns into 10.
    EXPECT_NEAR(std::remainder(card->transform.LocalAngle() - after8Days, 60.0f), 10, 0.1f);
    EXPECT_EQ(log, "");
}
