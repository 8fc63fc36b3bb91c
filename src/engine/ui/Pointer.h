// Touches become events on the interface. An event goes to the topmost element under the finger, and up from there to
// the nearest object with an enabled handler for its kind:
//
//     class HandCard : public VellGameObject, public PointerHandler {
//         bool Handles(PointerKind kind) const override { return kind == PointerKind::BeginDrag || kind ==
//         PointerKind::Drag; } void OnPointer(PointerEvent& event) override { ... }
//     };
#pragma once

#include "engine/core/Event.h"
#include "engine/core/Object.h"

enum class PointerKind {
    Enter,
    Exit,
    Down,
    Up,
    Click,
    PotentialDrag,
    BeginDrag,
    Drag,
    EndDrag,
    Drop,
    Scroll,
    Select,
    Deselect,
    UpdateSelected,
    Submit,
    Move,
    Cancel
};

struct PointerEvent {
    PointerKind kind = PointerKind::Enter;
    int finger = 0;
    Vec2 position;  // canvas units, which are the world units of the interface too
    Vec2 delta;     // since the last frame; for Scroll and Move: the way
    Vec2 pressPosition;
    Ref<Object> hit;           // the topmost element under the finger
    Ref<Object> pressed;       // who got the Down, or would get the Click
    Ref<Object> dragged;       // who gets the drag
    bool isDragging = false;   // also in the Up and the Drop that end it
    bool wasCaught = false;    // a PotentialDrag sets it when the finger stops something that moves: no press follows
    bool isCancelled = false;  // the finger was lost: an Up without a Click, an EndDrag without a Drop
};

// A component that takes some of the events.
class PointerHandler {
public:
    virtual ~PointerHandler() = default;
    virtual bool Handles(PointerKind kind) const = 0;
    virtual void OnPointer(PointerEvent& event) = 0;
};

// Takes events for code and scene data that have no component of their own there.
class PointerTrigger : public Component, public PointerHandler {
public:
    void Describe(Fields& f) override;
    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerEvent& event) override;

    ListenerKey Add(PointerKind kind, std::function<void(PointerEvent&)> action);
    void Remove(PointerKind kind, ListenerKey key);

private:
    static constexpr size_t KINDS = size_t(PointerKind::Cancel) + 1;
    Event<PointerEvent&> listeners_[KINDS];
    std::vector<Binding> bindings_[KINDS];
};

namespace Pointer {
// Everything that takes touches under a point of the screen, topmost first.
std::vector<Ref<Object>> At(Vec2 screen);
Ref<Object> TopAt(Vec2 screen);

// Hands the event to the first enabled handler of its kind on this object alone; false when it has none.
bool Send(Object& target, PointerEvent& event);
// To the nearest one upwards; returns who took it.
Ref<Object> SendUp(Ref<Object> from, PointerEvent& event);
Ref<Object> FindHandler(Ref<Object> from, PointerKind kind);

// What typed text and the enter key go to.
void Select(Ref<Object> object);
Ref<Object> Selected();

// How far a finger moves before it drags.
int DragThreshold();
void SetDragThreshold(int units);

// A tap belongs to what was seen when it began. What has closed is told at once: for a moment no touch is taken, and a
// row of taps at one place ends with what it has closed. A panel on its way takes none either.
void TellClosed();
void TellMoving(Object& panel, float seconds);
bool Ignores(Vec2 screen);  // a touch that begins there now

void Step();  // part of every frame
}  // namespace Pointer
