/*
 * Runs the world frame by frame: Step moves the clock on, runs the queued actions, then alternates
 * between component hooks, which WorldState calls, and the steps registered for each stage. The
 * clock and the stage list have no lock and belong to the thread that steps; just the queue that
 * Post fills is guarded. Searches walk the tree down from the roots. Clear ends the objects first
 * and resets the shared state afterwards, because last hooks may still use it.
 */
#include "engine/core/World.h"

#include <chrono>
#include <list>
#include <mutex>
#include <optional>

#include "engine/core/Event.h"
#include "engine/core/Stir.h"
#include "engine/core/WorldState.h"

namespace {
struct Clock {
    float scale = 1, dt = 0, unscaledDt = 0;
    double time = 0, realTime = 0;
    uint64_t frame = 0;
    bool quitting = false;
    std::function<int64_t()> now;
} clockwork;

// All who read the calendar during one frame are told the same second.
class FrameSecond {
public:
    FrameSecond() { held_ = Now(); }
    ~FrameSecond() { held_.reset(); }
    static int64_t Now() {
        using namespace std::chrono;
        return held_ ? *held_ : duration_cast<seconds>(system_clock::now().time_since_epoch()).count();
    }

private:
    // One per thread: a thread that is not inside Step finds its own copy empty and reads the
    // system clock, so no lock is needed.
    static inline thread_local std::optional<int64_t> held_;
};

struct StageStep {
    World::Stage stage;
    std::function<void(float)> run;
};
// A step may add another one while it runs.
std::list<StageStep>& Stages() {
    // push_back leaves the iterators of a list valid, so the loop in RunStage goes on and reaches
    // a step added meanwhile in the same pass if its stage matches.
    static std::list<StageStep> stages;
    return stages;
}

std::mutex postLock;
std::vector<std::function<void()>> posted, answers;

void RunPosted() {
    {
        // The lock covers just the swap. An action that calls Post would otherwise lock the mutex
        // twice; as it is, the new action waits in posted for the next frame.
        const std::lock_guard guard(postLock);
        answers.swap(posted);
    }
    for (const auto& answer : answers) {
        try {
            answer();
        } catch (...) {
            LogFailure("queued answer");
        }
    }
    answers.clear();
}

void RunStage(World::Stage stage, float dt) {
    for (const StageStep& step : Stages()) {
        if (step.stage != stage) continue;
        try {
            step.run(dt);
        } catch (...) {
            LogFailure("step of a frame");
        }
    }
}

const Object* FindBelowOrSelf(const Object& object, std::string_view name) {
    // An inactive object hides its whole branch. The first child's branch is searched to the
    // bottom before the second child is looked at.
    if (!object.IsActive()) return nullptr;
    if (object.Name() == name) return &object;
    for (const Object* child : object.Children())
        if (const Object* found = FindBelowOrSelf(*child, name)) return found;
    return nullptr;
}

void CollectTagged(Object& object, std::string_view tag, std::vector<Ref<Object>>& found) {
    if (!object.IsActive()) return;
    if (object.HasTag(tag)) found.push_back(&object);
    for (Object* child : object.Children()) CollectTagged(*child, tag, found);
}

size_t CountWithBelow(const Object& object) {
    size_t count = 1;
    for (const Object* child : object.Children()) count += CountWithBelow(*child);
    return count;
}
}  // namespace

void World::Step(float seconds) {
    WorldState& state = State();
    const FrameSecond second;
    clockwork.unscaledDt = seconds;
    // With scale 0.5 and seconds 0.02, dt is 0.01: time grows by 0.01 and realTime by 0.02. At
    // scale 0 the updates still run, with a dt of 0.
    clockwork.dt = seconds * clockwork.scale;
    clockwork.time += clockwork.dt;
    clockwork.realTime += seconds;
    ++clockwork.frame;
    const float dt = clockwork.dt;

    RunPosted();
    TakeInput();
    RunStage(Stage::Input, dt);
    RunStage(Stage::Pointer, dt);

    // Starting comes first, so a component enabled since the last frame can get Start and its
    // first Update in the same frame.
    state.StartAll();
    state.RunUpdates(dt);

    RunRoutines(false);
    RunTimedCalls();
    RunTweens(dt, seconds);
    RunStage(Stage::Animation, dt);
    RunStage(Stage::Scrolling, dt);

    state.RunLateUpdates(dt);
    RunStage(Stage::Layout, dt);
    RunRoutines(true);
    // Comes after the update loops because it frees memory. What the scene change below destroys
    // stays in memory until the next call.
    state.EndDying();
    RunStage(Stage::SceneChange, dt);
}

float World::TimeScale() {
    return clockwork.scale;
}
void World::SetTimeScale(float scale) {
    clockwork.scale = std::max(0.0f, scale);
}
float World::DeltaTime() {
    return clockwork.dt;
}
float World::UnscaledDelta() {
    return clockwork.unscaledDt;
}
double World::Time() {
    return clockwork.time;
}
double World::RealTime() {
    return clockwork.realTime;
}
uint64_t World::Frame() {
    return clockwork.frame;
}

int64_t World::Now() {
    // A clock given to SetNow wins over the held second and is asked at each call, so its time can
    // change within a frame.
    return clockwork.now ? clockwork.now() : FrameSecond::Now();
}
void World::SetNow(std::function<int64_t()> clock) {
    clockwork.now = std::move(clock);
}

void World::Post(std::function<void()> action) {
    const std::lock_guard guard(postLock);
    posted.push_back(std::move(action));
}

Ref<Object> World::Find(std::string_view name) {
    for (const Object* root : Roots())
        if (const Object* found = FindBelowOrSelf(*root, name)) return const_cast<Object*>(found);
    return nullptr;
}

std::vector<Ref<Object>> World::FindTagged(std::string_view tag) {
    std::vector<Ref<Object>> found;
    for (Object* root : Roots()) CollectTagged(*root, tag, found);
    return found;
}

Ref<Component> World::FindComponent(std::string_view typeName) {
    for (const Object* root : Roots())
        if (Component* found = FindOfTypeBelow(*root, typeName)) return found;
    return nullptr;
}

const std::vector<Object*>& World::Roots() {
    return State().roots;
}

size_t World::ObjectCount() {
    size_t count = 0;
    for (const Object* root : Roots()) count += CountWithBelow(*root);
    return count;
}

uint32_t World::TreeVersion() {
    return State().treeVersion;
}

void World::AddStage(Stage stage, std::function<void(float dt)> step) {
    Stages().push_back({stage, std::move(step)});
}

void World::TellPaused(bool paused) {
    State().ForEachRunning("Paused", [paused](Component& c) { c.Paused(paused); });
}
void World::TellFocus(bool focused) {
    State().ForEachRunning("FocusChanged", [focused](Component& c) { c.FocusChanged(focused); });
}
void World::TellLowMemory() {
    State().ForEachRunning("LowMemory", [](Component& c) { c.LowMemory(); });
}

void World::Quit() {
    // The flag is set before the hooks run, so a Quitting hook that calls Quit again returns at
    // once.
    if (clockwork.quitting) return;
    clockwork.quitting = true;
    State().ForEachRunning("Quitting", [](Component& c) { c.Quitting(); });
}
bool World::IsQuitting() {
    return clockwork.quitting;
}

void World::Clear() {
    WorldState& state = State();
    // What survives scene loads serves the others, so it goes last.
    state.BuryScenes();
    state.EndDying();
    // A last hook may make new objects; they go too.
    while (!state.roots.empty() || !state.dying.empty()) {
        while (!state.roots.empty()) state.Bury(*state.roots.back());
        state.EndDying();
    }
    // These follow the objects, since a last hook may still have started a routine, a timed call
    // or a tween.
    ClearRoutines();
    ClearTimedCalls();
    ClearTweens();
    ClearInput();
    for (const auto clear : state.onClear) clear();
    {
        const std::lock_guard guard(postLock);
        posted.clear();
    }
    clockwork = {};
    Stir::lastFrame = 0;  // frames are counted anew
}
