/*
 * Gathers what is reported between frames and shows the game one steady picture for each frame.
 * Finger events, typing, wheel and back wait in the static input state until TakeInput moves them
 * to where the getters read. Hover, screen size and the wish for text skip that step and change at
 * once. Nothing here locks, so the calls must not overlap on different threads.
 */
#include "engine/core/Input.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/core/WorldState.h"

namespace {
struct FingerEvent {
    int finger;
    Touch::Phase phase;
    Vec2 position;
};
struct InputState {
    std::vector<FingerEvent> events;  // not taken up yet
    std::vector<Touch> touches;
    std::vector<Typing> typing, typed;
    std::optional<Vec2> hover;
    float turned = 0, wheel = 0;
    bool backPending = false, back = false, textAskedFor = false;
    Vec2 screen{1920, 1080};
    Rect safeArea{0, 0, 1920, 1080};
} input;

bool IsOver(const Touch& touch) {
    return touch.phase == Touch::Ended || touch.phase == Touch::Cancelled;
}

// Each finger changes its phase once a frame at most: a quick tap is still seen as begun, and then as ended.
bool TakeUp(const FingerEvent& event) {
    const auto touch = std::find_if(input.touches.begin(), input.touches.end(),
                                    [&](const Touch& t) { return t.finger == event.finger; });
    if (event.phase == Touch::Began) {
        // True means done with, false means try again next frame. A second Began of a finger that
        // is down is dropped; one that follows a lift in the same frame waits until the old touch
        // is gone.
        if (touch != input.touches.end()) return !IsOver(*touch);  // the same finger cannot go down twice
        input.touches.push_back({event.finger, Touch::Began, event.position, event.position});
        return true;
    }
    // A move or lift without a finger that is down has nothing to change and is dropped.
    if (touch == input.touches.end() || IsOver(*touch)) return true;
    if (touch->phase == Touch::Began) return false;
    // Several moves in one frame end in the last position, while previous stays where the frame
    // began.
    touch->phase = event.phase;
    touch->position = event.position;
    return true;
}
}  // namespace

void TakeInput() {
    // These have had their frame as finished. They go before new events are taken up, so that
    // their finger can go down again.
    std::erase_if(input.touches, IsOver);
    for (Touch& touch : input.touches) {
        touch.phase = Touch::Still;
        touch.previous = touch.position;
    }
    // What must wait for the next frame holds back all later events of its finger.
    size_t kept = 0;
    // Down, move and up between two frames: the first frame shows Began and keeps the other two,
    // the second takes both and shows Ended.
    for (size_t i = 0; i < input.events.size(); ++i) {
        const FingerEvent event = input.events[i];
        const bool heldBack = std::any_of(input.events.begin(), input.events.begin() + std::ptrdiff_t(kept),
                                          [&](const FingerEvent& e) { return e.finger == event.finger; });
        // Kept events move to the front in their old order; kept never passes i, so no unread
        // event is overwritten.
        if (heldBack || !TakeUp(event)) input.events[kept++] = event;
    }
    input.events.resize(kept);

    // Swapped and cleared, so that typing from the last frame is gone and both lists keep their
    // room.
    input.typed.swap(input.typing);
    input.typing.clear();
    input.wheel = std::exchange(input.turned, 0.0f);
    input.back = std::exchange(input.backPending, false);
}

void ClearInput() {
    input = {};
}

std::span<const Touch> Input::Touches() {
    return input.touches;
}
bool Input::BackPressed() {
    return input.back;
}
bool Input::TakeBack() {
    return std::exchange(input.back, false);
}
std::optional<Vec2> Input::Hover() {
    return input.hover;
}
float Input::Wheel() {
    return input.wheel;
}
std::span<const Typing> Input::Typed() {
    return input.typed;
}
void Input::AskForText(bool on) {
    input.textAskedFor = on;
}
bool Input::IsTextAskedFor() {
    return input.textAskedFor;
}
Vec2 Input::ScreenSize() {
    return input.screen;
}
Rect Input::SafeArea() {
    return input.safeArea;
}

void Input::FingerDown(int finger, Vec2 position) {
    input.events.push_back({finger, Touch::Began, position});
}
void Input::FingerMoved(int finger, Vec2 position) {
    input.events.push_back({finger, Touch::Moved, position});
}
void Input::FingerUp(int finger, Vec2 position) {
    input.events.push_back({finger, Touch::Ended, position});
}

void Input::CancelTouches() {
    // Events still waiting are dropped first. A finger whose Began was among them never appears;
    // those already down end as Cancelled in the next frame.
    input.events.clear();
    for (const Touch& touch : input.touches)
        if (!IsOver(touch)) input.events.push_back({touch.finger, Touch::Cancelled, touch.position});
}

void Input::HoverAt(std::optional<Vec2> position) {
    input.hover = position;
}
void Input::TurnWheel(float notches) {
    // Adds up, as the wheel may turn several times between two frames.
    input.turned += notches;
}
void Input::Type(Typing typing) {
    input.typing.push_back(std::move(typing));
}
void Input::PressBack() {
    input.backPending = true;
}

void Input::SetScreen(Vec2 size, Rect safeArea) {
    input.screen = size;
    input.safeArea = safeArea;
}
