/*
 * Runs coroutines in steps, each up to its next wait. Starting one adds an entry to the shared
 * list and resumes it at once; RunRoutines then goes through the list and resumes what is due, in
 * an ordinary pass or an end-of-frame pass. Stopping only marks an entry as over, and the sweep
 * later destroys its frame.
 */
#include "engine/core/Routine.h"

#include <vector>

#include "engine/core/Event.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/core/WorldState.h"

namespace {
struct RoutineRun {
    uint64_t key;
    Routine::Handle handle;
    Component* owner;  // none: a global one
    Life life;
    uint32_t activation;
    uint64_t waitsSince;  // frame
    bool waitsSinceFrameEnd;
    double due;
    bool over;

    bool IsOver() const {
        // The life is asked first, so the activation count is never read from an owner that is
        // gone. A changed count means the object was inactive in between, even if it is active
        // again.
        return over || (owner != nullptr && (life.IsOver() || WorldState::ActivationsOf(*owner) != activation));
    }
};
std::vector<RoutineRun> routines;
uint64_t lastKey = 0;
bool atFrameEnd = false;
int routineDepth = 0;  // steps on the stack: a frame that is running is not destroyed

bool IsDue(const RoutineRun& run) {
    const Routine::Wait& wait = run.handle.promise().wait;
    // A wait begun in the ordinary pass of frame 7 ends at the end of frame 7. One begun in the
    // end pass of frame 7 ends in frame 8, or a loop over EndOfFrame could run twice in one frame.
    if (wait.kind == Routine::Wait::FrameEnd)
        return atFrameEnd && (World::Frame() > run.waitsSince || !run.waitsSinceFrameEnd);
    // The other waits last at least until the next frame, even Seconds{0}.
    if (atFrameEnd || World::Frame() == run.waitsSince) return false;
    switch (wait.kind) {
        case Routine::Wait::Scaled: return World::Time() + TIME_TOLERANCE >= run.due;
        case Routine::Wait::Real: return World::RealTime() + TIME_TOLERANCE >= run.due;
        case Routine::Wait::Test: return wait.test(wait.testData);
        default: return true;
    }
}

std::string NameOf(const Component* owner) {
    return owner ? owner->object().Name() + ": " : std::string();
}

// By index: a step may start other routines.
void Resume(size_t index) {
    const Routine::Handle handle = routines[index].handle;
    Component* owner = routines[index].owner;
    ++routineDepth;
    try {
        handle.resume();
    } catch (...) {
        // The promise rethrows, which leaves the coroutine at its final suspend point, so done()
        // below is true and the entry ends.
        LogFailure(NameOf(owner) + "routine");
    }
    --routineDepth;
    // Looked up again, since the step may have started routines and made the vector grow.
    RoutineRun& run = routines[index];
    if (handle.done()) {
        run.over = true;
        return;
    }
    const Routine::Wait& wait = handle.promise().wait;
    run.waitsSince = World::Frame();
    run.waitsSinceFrameEnd = atFrameEnd;
    run.due = wait.seconds + (wait.kind == Routine::Wait::Real ? World::RealTime() : World::Time());
}

void SweepRoutines() {
    if (routineDepth > 0) return;
    for (size_t i = 0; i < routines.size(); ++i)
        if (routines[i].IsOver()) std::exchange(routines[i].handle, {}).destroy();
    std::erase_if(routines, [](const RoutineRun& run) { return !run.handle; });
}

RoutineHandle Start(Component* owner, Routine routine) {
    const uint64_t key = ++lastKey;
    routines.push_back({key, routine.Release(), owner, owner ? Life(*owner) : Life(),
                        owner ? WorldState::ActivationsOf(*owner) : 0, 0, false, 0, false});
    Resume(routines.size() - 1);
    return RoutineHandle(key);
}
}  // namespace

void RunRoutines(bool endOfFrame) {
    atFrameEnd = endOfFrame;
    // Routines started during this pass have already run their first step and are not looked at
    // until the next one.
    const size_t count = routines.size();
    for (size_t i = 0; i < count; ++i) {
        if (routines[i].IsOver()) continue;
        try {
            if (!IsDue(routines[i])) continue;
        } catch (...) {
            LogFailure(NameOf(routines[i].owner) + "test of a routine's wait");
            routines[i].over = true;
            continue;
        }
        Resume(i);
    }
    SweepRoutines();
    atFrameEnd = false;
}

void ClearRoutines() {
    // When called from within a step, the sweep does nothing and the frames wait for a later one.
    for (RoutineRun& run : routines) run.over = true;
    SweepRoutines();
}

RoutineHandle StartRoutine(Component& owner, Routine routine) {
    if (!owner.object().IsActive()) {
        Log::Once(LogLevel::Warning,
                  owner.object().Name() + ": a routine was not started, since the object is inactive");
        return {};
    }
    return Start(&owner, std::move(routine));
}

RoutineHandle StartGlobalRoutine(Routine routine) {
    return Start(nullptr, std::move(routine));
}

void StopRoutines(Component& owner) {
    for (RoutineRun& run : routines)
        if (run.owner == &owner) run.over = true;
}

void RoutineHandle::Stop() {
    for (RoutineRun& run : routines)
        if (run.key == key_) run.over = true;
}

bool RoutineHandle::IsRunning() const {
    for (const RoutineRun& run : routines)
        if (run.key == key_) return !run.IsOver();
    return false;
}
