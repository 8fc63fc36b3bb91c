// Small scripts that each try one thing and tell the log about it: "./run --scene TestScripts --log".
#include "app/device/CleanUpService.h"
#include "battle/client/SunShine.h"
#include "debug/trials/Mouse.h"
#include "design/ShopTables.h"
#include "engine/core/Keys.h"
#include "engine/core/Routine.h"
#include "engine/core/Text.h"
#include "engine/core/World.h"
#include "engine/draw/Camera.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/ui/Label.h"
#include "engine/ui/Pointer.h"
#include "foundation/VellUtil.h"

static std::string TextOf(bool value) {
    return value ? "True" : "False";
}

static std::string RealTimeText() {
    return Text::Of(float(World::RealTime()));
}

// Drives a sunshine that is switched off and does not drive itself.
class TestA : public Component {
public:
    void Describe(Fields& f) override { f("SunShineMG", SunShineMG, Needed); }
    void Created() override { SunShineMG->SetEnabled(false); }
    void Start() override { SunShineMG->Initialize(); }
    void Update(float dt) override { SunShineMG->UpdateSunShineManager(dt); }

private:
    Ref<SunShineManager> SunShineMG;
};
REGISTER_COMPONENT(TestA);

// Directions of vectors; and a swordsman for the arrow keys, for whoever calls UpdateX and listens with State_End.
class TestB : public Component {
public:
    void Describe(Fields& f) override {
        f("Swordman", Swordman, Needed);
        f.Operation("UpdateX", [this] { UpdateX(); });
    }

    void Start() override {
        // Each row is a pair to compare: both upright, upright against slanted, both on the
        // diagonal with different lengths, and opposite.
        constexpr Vec3 GRID[4][2] = {
            {{0, 0.5f}, {0, 0.3f}}, {{0, 0.25f}, {1, 2}}, {{0.3f, 0.3f}, {0.9f, 0.9f}}, {{0, 0.5f}, {0, -0.3f}}};
        // Counts the vectors, not the pairs: 4 rows of 2 log 8.
        Log::Info("<>==###: " + std::to_string(std::size(GRID) * std::size(GRID[0])));
        for (const auto& [u, v] : GRID)
            Log::Info("<>==== Is Same Direction: " + TextOf(VellUtil::VectorsSameDirection(u, v)));
    }

    // Looks at the keys once a call. If several were released together, the first in the order Up,
    // Down, Left, Right wins.
    void UpdateX() {
        if (Keys::WasReleased(ToolKey::Up)) {
            ResetAnim();
            // Not looped, so that it can complete; State_End then goes on to anim_stand.
            PlayAnimation("anim_attack_1", false);
        } else if (Keys::WasReleased(ToolKey::Down)) {
            Swordman->skeleton.ShowSetupPose();
        } else if (Keys::WasReleased(ToolKey::Left)) {
            ResetAnim();
        } else if (Keys::WasReleased(ToolKey::Right)) {
            ResetAnim();
            PlayAnimation("anim_stand", true);
        }
    }

    void PlayAnimation(const std::string& anim, bool isLoop) {
        // The time is logged here and in State_End, so the two lines show how long an animation
        // ran.
        Log::Info("<># PLAY ANIM: " + anim + " ## " + RealTimeText());
        Swordman->SetAnimation(anim, isLoop);
    }

    // Logs whether the skeleton has a current entry, 1 or 0, and leaves the animation as it is.
    // Logged before PlayAnimation, it tells what the new animation replaces.
    void ResetAnim() { Log::Info(std::string("<>###: ") + (Swordman->skeleton.Current() ? "1" : "0")); }

    // The line gives the name, whether it loops, whether it is complete, and the time.
    void State_End(const TrackEntry& entry) {
        Log::Info("<> END ANIM: " + std::string(entry.Name()) + " " + TextOf(entry.loop) + " " +
                  TextOf(entry.IsComplete()) + " ## " + RealTimeText());
        // Only an attack that ran to its end is followed by anim_stand. One that was cut short is
        // not, or it would override what replaced it.
        if (entry.Name() == "anim_attack_1" && entry.IsComplete()) PlayAnimation("anim_stand", true);
    }

    // The name is taken by value: the routine goes on after its wait, when a string passed by
    // reference might be gone.
    Routine PlayAnim(std::string aim, bool isLoop) {
        co_await Seconds{0.017f};
        Swordman->SetAnimation(aim, isLoop);
    }

private:
    Ref<SkeletonRenderer> Swordman;
};
REGISTER_COMPONENT(TestB);

// A record with a field of each kind.
struct TestClass {
    std::string myString;
    Ref<Object> go;
    std::string go_id;
    Vec3 somePosition;
    Color color;
    std::vector<int> myArray{1, 2, 3};
};

// Tells the log what reaches it: a line for each event.
class EventLog : public Component, public PointerHandler {
public:
    // The same for all heirs: they differ only in Handles, which says what kinds they want.
    void OnPointer(PointerEvent& event) override {
        // The kind's number is the index, so the order matters. The assertion compares only the
        // count: it notices a missing name, but two swapped ones would compile and log each
        // other's events.
        constexpr const char* HANDLERS[] = {"OnPointerEnter", "OnPointerExit",    "OnPointerDown",
                                            "OnPointerUp",    "OnPointerClick",   "OnInitializePotentialDrag",
                                            "OnBeginDrag",    "OnDrag",           "OnEndDrag",
                                            "OnDrop",         "OnScroll",         "OnSelect",
                                            "OnDeselect",     "OnUpdateSelected", "OnSubmit",
                                            "OnMove",         "OnCancel"};
        static_assert(std::size(HANDLERS) == size_t(PointerKind::Cancel) + 1, "in the order of PointerKind");
        Log::Info(std::string(HANDLERS[size_t(event.kind)]) + " called.");
    }
};

// Takes every kind, so its log shows the full order in which events arrive.
class TestEventTrigger : public EventLog {
    bool Handles(PointerKind) const override { return true; }
};
REGISTER_COMPONENT(TestEventTrigger);

// To begin with, for who writes a component that is touched, dragged or dropped on.
class TouchTemplate : public EventLog {
    bool Handles(PointerKind kind) const override { return kind == PointerKind::Down || kind == PointerKind::Up; }
};
REGISTER_COMPONENT(TouchTemplate);

class DragTemplate : public EventLog {
    // Begin, moves and end belong together. The potential drag that comes before them is left out.
    bool Handles(PointerKind kind) const override {
        return kind == PointerKind::BeginDrag || kind == PointerKind::Drag || kind == PointerKind::EndDrag;
    }
};
REGISTER_COMPONENT(DragTemplate);

class DroppedTemplate : public EventLog {
    bool Handles(PointerKind kind) const override { return kind == PointerKind::Drop; }
};
REGISTER_COMPONENT(DroppedTemplate);

// Where a piece of the interface lies in the world, while the camera drifts.
class TestObject : public VellGameObject {
public:
    void Describe(Fields& f) override {
        f("UIImg", UIImg, Needed);
        f("Img", Img, Needed);
    }

    void Update(float dt) override {
        // Done once a press and not each frame, so Img keeps the place that the interface had at
        // that moment. Only x and y are taken over.
        if (MouseThat(Touch::Began)) Img->transform.SetPosition(UIImg->transform().Position().xy());
        Transform& camera = Camera::Main()->transform();
        // Scaled by dt, the drift is 1 unit a second on both axes at any frame rate.
        camera.SetPosition(camera.Position() + Vec3{1, 1} * dt);
    }

private:
    Ref<UiRect> UIImg;
    Ref<Object> Img;
};
REGISTER_COMPONENT(TestObject);

// Reading numbers, and reading a table.
class TestScriptableObjectController : public Component {
public:
    void Describe(Fields& f) override {
        f("text", text, Needed);
        f.Operation("Button", [this] { Button(); });
        f.Operation("Unload", CleanUpService::UnloadAssets);
    }

    void Start() override {
        // The verdict follows the input without a gap, as in "1234True". Here and below it says
        // whether the text could be read, not what value came out.
        for (const std::string input : {"1234", "12.34"}) Log::Info(input + TextOf(Text::ToInt(input).has_value()));
        Log::Info("true" + TextOf(Text::ToBool("true").has_value()));
        for (const std::string input : {"12d3", "12.3", "123"})
            Log::Info(input + TextOf(Text::ToFloat(input).has_value()));
    }

private:
    void Button() {
        // Rows are taken by position, not by their id column, so the table needs at least three.
        // The copy into a string is what lets + join the parts.
        const auto id = [](size_t row) { return std::string(design::Rows<design::iap>()[row].id_store); };
        text->SetText("0: " + id(0) + " 1: " + id(1) + " 2: " + id(2));
    }

    Ref<Label> text;
};
REGISTER_COMPONENT(TestScriptableObjectController);
