// Object::After and World::After.
#include <algorithm>
#include <utility>

#include "engine/core/Event.h"
#include "engine/core/World.h"
#include "engine/core/WorldState.h"

namespace {
struct TimedCall {
    uint32_t key;
    double due;
    Object* owner;  // none: of the world
    Life life;
    std::function<void()> action;  // empty once it has run or was cancelled

    // A call of the world has no owner and ends only by running or being cancelled.
    bool IsOver() const { return !action || (owner != nullptr && life.IsOver()); }
};
std::vector<TimedCall> calls;
std::vector<size_t> dueCalls;
uint32_t lastCallKey = 0;

uint32_t AddCall(Object* owner, float seconds, std::function<void()> action) {
    calls.push_back({++lastCallKey, World::Time() + seconds, owner, owner ? Life(*owner) : Life(), std::move(action)});
    return lastCallKey;
}

// Only empties the action. The entry stays until RunTimedCalls clears up, since that may be
// walking the list by index right now.
void CancelCall(uint32_t key) {
    for (TimedCall& call : calls)
        if (call.key == key) call.action = nullptr;
}
}  // namespace

uint32_t Object::After(float seconds, std::function<void()> action) {
    return AddCall(this, seconds, std::move(action));
}
void Object::CancelAfter(uint32_t key) {
    CancelCall(key);
}
uint32_t World::After(float seconds, std::function<void()> action) {
    return AddCall(nullptr, seconds, std::move(action));
}
void World::CancelAfter(uint32_t key) {
    CancelCall(key);
}

void RunTimedCalls() {
    if (calls.empty()) return;
    dueCalls.clear();
    for (size_t i = 0; i < calls.size(); ++i)
        if (calls[i].due <= World::Time() + TIME_TOLERANCE) dueCalls.push_back(i);
    // Earlier times go first, and equal times in the order in which they were added.
    std::ranges::sort(dueCalls, {}, [](size_t i) { return std::pair(calls[i].due, i); });
    // Calls that are added meanwhile go to the end of the list and wait for the next frame.
    for (const size_t i : dueCalls) {
        // Asked again here, because a call earlier in this frame may have cancelled this one or
        // ended its owner.
        if (calls[i].IsOver()) continue;
        // Moved out of the list before it runs: a call added by the action can make the vector
        // reallocate, which would move the function while it runs.
        const std::function<void()> action = std::move(calls[i].action);
        calls[i].action = nullptr;
        Object* owner = calls[i].owner;
        try {
            action();
        } catch (...) {
            LogFailure((owner ? owner->Name() + ": " : std::string()) + "timed call");
        }
    }
    std::erase_if(calls, [](const TimedCall& call) { return call.IsOver(); });
}

// The key counter goes on, so an old key does not cancel a new call.
void ClearTimedCalls() {
    calls.clear();
}
