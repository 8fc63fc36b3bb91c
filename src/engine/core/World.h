// All living objects and the fixed order of a frame. Tests and the headless runner step it by hand.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/core/Object.h"

constexpr float FRAME_SECONDS = 1.0f / 60;

namespace World {
// One frame: queued answers; input; pointer events; updates in the order the components were created; routines, timed
// calls, tweens, skeletons and particles, scroll movement; late updates; layout; end-of-frame waits; the end of what
// was destroyed; scene changes.
void Step(float seconds = FRAME_SECONDS);

float TimeScale();
void SetTimeScale(float scale);
float DeltaTime();  // of this frame, scaled
float UnscaledDelta();
double Time();  // scaled seconds since the start
double RealTime();
uint64_t Frame();

// The wall clock, seconds since 1970 (UTC). Tests set it.
int64_t Now();
void SetNow(std::function<int64_t()> clock);

// For other threads: the action runs on the main thread at the beginning of a frame.
void Post(std::function<void()> action);

// Like Object::After, but of no object.
uint32_t After(float seconds, std::function<void()> action);
void CancelAfter(uint32_t key);

Ref<Object> Find(std::string_view name);  // active objects only, by exact name
std::vector<Ref<Object>> FindTagged(std::string_view tag);
template <class T>
Ref<T> FindComponent(Inactive inactive = Inactive::LeftOut);
Ref<Component> FindComponent(std::string_view typeName);  // inactive ones, too
const std::vector<Object*>& Roots();
size_t ObjectCount();
// Changes whenever any object is made, moved in the tree, switched on or off or destroyed, or gets or loses a
// component: for those who keep a list of what is there.
uint32_t TreeVersion();

// What the higher layers of the engine do in each frame: drawing, UI and sound register their steps here.
enum class Stage { Input, Pointer, Animation, Scrolling, Layout, SceneChange };
void AddStage(Stage stage, std::function<void(float dt)> step);

// The application's own notices, told to every running component within the call.
void TellPaused(bool paused);
void TellFocus(bool focused);
void TellLowMemory();
void Quit();  // tells the components, and the main loop ends after this frame
bool IsQuitting();
void Clear();  // destroys everything: between tests, and at the end
}  // namespace World

template <class T>
Ref<T> World::FindComponent(Inactive inactive) {
    for (const Object* root : Roots())
        if (Ref<T> found = root->GetInChildren<T>(inactive)) return found;
    return nullptr;
}
