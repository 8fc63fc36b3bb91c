/*
 * Turns the touches of a frame into events on objects of the interface. Step takes each touch
 * through Press, Move and Lift, which keep what a finger is doing in its Finger between frames and
 * hand its one PointerEvent to the handlers, with the kind rewritten before each Send. FindHandler
 * looks from the topmost element upwards for whoever is concerned. Beside the fingers stand the
 * selected object, shared by all of them, and a memory of recent taps, closings and moving panels,
 * with which Ignores turns away touches meant for what was there before.
 */
#include "engine/ui/Pointer.h"

#include <algorithm>
#include <map>

#include "engine/core/Input.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/core/WorldState.h"
#include "engine/ui/Elements.h"

REGISTER_COMPONENT(PointerTrigger);

namespace {
// Indexed by PointerKind, so the order must stay that of the enum, with a name for each kind:
// Describe reads KINDS entries from here.
constexpr std::string_view BINDING_NAMES[] = {
    "onEnter",     "onExit",           "onDown",    "onUp",   "onClick",  "onPotentialDrag",
    "onBeginDrag", "onDrag",           "onEndDrag", "onDrop", "onScroll", "onSelect",
    "onDeselect",  "onUpdateSelected", "onSubmit",  "onMove", "onCancel"};

// One finger from its first touch to its last.
struct Finger {
    bool isDown = false, mayClick = false;
    PointerEvent event;
    Ref<Object> clicked;  // who would get the click
    Ref<Object> entered;
};
constexpr int MOUSE = 0;
// Entries stay after the finger has lifted; isDown tells whether one is in use. Step holds a
// reference to an entry while handlers run, which a map keeps valid when others are added.
std::map<int, Finger> fingers;
Ref<Object> selected;
constexpr int ORDINARY_THRESHOLD = 10;
int dragThreshold = ORDINARY_THRESHOLD;

// The latest touch at a place.
struct Tap {
    Vec2 place;
    double at;
    bool isInRow = false;   // it goes on with what another one there has begun
    double blindUntil = 0;  // once something has changed: until then, touches there are for what there was before

    // Strictly less: a point exactly 100 away counts as another place.
    bool IsNear(Vec2 point) const { return Distance(point, place) < 100; }
};
struct MovingPanel {
    Ref<Object> panel;
    double until;
};
struct Unseen {
    // Far enough back that a clock starting at 0 does not look like a moment just after a closing.
    double closedAt = -10;
    std::vector<Tap> taps;
    std::vector<MovingPanel> moving;
};
Unseen unseen;
constexpr double EYE_SECONDS = 0.2;   // until what has closed is gone for the eye, too
constexpr double HAND_SECONDS = 0.4;  // until a finger that has just tapped can have heard of a change
constexpr double ROW_SECONDS = 1.2;   // the same for one that taps its way through something

void ForgetTaps() {
    unseen = {};
    dragThreshold = ORDINARY_THRESHOLD;
}
// The registration runs as the initializer of this constant, before anything in this file is
// called.
[[maybe_unused]] const bool isCleared = (State().onClear.push_back(ForgetTaps), true);

// The first enabled component that takes this kind. Component and PointerHandler are unrelated
// bases, so only a dynamic cast leads from one to the other.
PointerHandler* HandlerOn(Object& object, PointerKind kind) {
    if (!object.IsActive()) return nullptr;
    for (const auto& component : object.Components())
        if (component->IsEnabled())
            if (auto* handler = dynamic_cast<PointerHandler*>(component.get()); handler && handler->Handles(kind))
                return handler;
    return nullptr;
}

PointerEvent& As(PointerKind kind, PointerEvent& event) {
    event.kind = kind;
    return event;
}

// An object counts as below itself. A null on either side gives false, which EnterInstead and
// Ignores rely on.
bool IsBelow(Ref<Object> object, const Object* above) {
    for (; object; object = object->Parent())
        if (object == above) return true;
    return false;
}

// Drops taps of 1.2 seconds and older first, so null means that nobody has tapped here lately. The
// pointer leads into the vector and lasts only until the taps are changed. When a point is near
// two taps, the one noted earlier is found.
const Tap* LatestTapNear(Vec2 point) {
    std::erase_if(unseen.taps, [](const Tap& tap) { return World::RealTime() - tap.at >= ROW_SECONDS; });
    const auto found = std::ranges::find_if(unseen.taps, [&](const Tap& tap) { return tap.IsNear(point); });
    return found == unseen.taps.end() ? nullptr : &*found;
}

void ForgetTapNear(Vec2 place) {
    std::erase_if(unseen.taps, [&](const Tap& tap) { return tap.IsNear(place); });
}

// Replaces the taps near this place by one. A second tap near an unspoilt one makes a row. A tap
// that comes while the place is still blind keeps the old deadline and row: blind until 5.4,
// tapped at 5.2, it stays blind until 5.4 and not longer.
void NoteTap(Vec2 place) {
    const double now = World::RealTime();
    Tap tap{place, now};
    if (const Tap* const before = LatestTapNear(place)) {
        tap.isInRow = before->blindUntil == 0;
        // Copied before ForgetTapNear, which erases what before points to.
        if (now < before->blindUntil) tap = {place, now, before->isInRow, before->blindUntil};
    }
    ForgetTapNear(place);
    unseen.taps.push_back(tap);
}

// Whoever has just tapped at a place has not yet seen what has changed there.
void NoteChange(double secondsAfterRow) {
    // A single tap followed by a change at 5.0 blinds its place until 5.4; a row ended by
    // TellClosed blinds it until 6.2.
    for (Tap& tap : unseen.taps) tap.blindUntil = World::RealTime() + (tap.isInRow ? secondsAfterRow : HAND_SECONDS);
}

// All objects from the old one up to the first that both share are left, those down to the new one are entered.
void EnterInstead(Finger& finger, Ref<Object> now) {
    if (finger.entered == now) return;
    for (Ref<Object> left = finger.entered; left && !IsBelow(now, left.get());) {
        // Read before the event goes out, since a handler may hang the object elsewhere or destroy
        // it.
        const Ref<Object> above = left->Parent();
        Pointer::Send(*left, As(PointerKind::Exit, finger.event));
        left = above;
    }
    const Ref<Object> before = finger.entered;
    finger.entered = now;
    for (Ref<Object> entered = now; entered && !IsBelow(before, entered.get());) {
        const Ref<Object> above = entered->Parent();
        Pointer::Send(*entered, As(PointerKind::Enter, finger.event));
        entered = above;
    }
}

void Press(Finger& finger, const Touch& touch) {
    const Ref<Object> entered = finger.entered;
    finger = {};
    finger.isDown = finger.mayClick = true;
    // Kept over the reset, so that a mouse already hovering here does not enter a second time.
    finger.entered = entered;
    PointerEvent& event = finger.event;
    event.finger = touch.finger;
    event.position = event.pressPosition = touch.position;
    event.hit = Pointer::TopAt(touch.position);
    EnterInstead(finger, event.hit);
    // A press outside the selected object takes the selection away. It selects nothing itself:
    // that is left to the handlers.
    if (selected && Pointer::FindHandler(event.hit, PointerKind::Select) != selected) Pointer::Select(nullptr);

    event.dragged = Pointer::FindHandler(event.hit, PointerKind::Drag);
    // Must come before the Down, because its handler may set wasCaught. Then pressed and clicked
    // stay empty, so neither Down, Up nor Click follows, while a drag can still begin.
    if (event.dragged) Pointer::Send(*event.dragged, As(PointerKind::PotentialDrag, event));
    if (event.wasCaught) return;
    finger.clicked = Pointer::FindHandler(event.hit, PointerKind::Click);
    const Ref<Object> presser = Pointer::FindHandler(event.hit, PointerKind::Down);
    // Without a Down handler the one who would get the click stands in, so that it still receives
    // the Up.
    event.pressed = presser ? presser : finger.clicked;
    if (presser) Pointer::Send(*presser, As(PointerKind::Down, event));
}

// Clears pressed after the Up, so that a press let go by a drag gets no second one from Lift.
void Release(Finger& finger) {
    PointerEvent& event = finger.event;
    if (event.pressed) Pointer::Send(*event.pressed, As(PointerKind::Up, event));
    event.pressed = nullptr;
}

bool IsDragged(const Ref<Object>& object) {
    return std::ranges::any_of(fingers, [&](const auto& each) {
        const Finger& finger = each.second;
        return finger.isDown && finger.event.isDragging && finger.event.dragged == object;
    });
}

void Move(Finger& finger, const Touch& touch) {
    PointerEvent& event = finger.event;
    event.delta = touch.position - event.position;
    event.position = touch.position;
    event.hit = Pointer::TopAt(touch.position);
    // Also for a finger that rests, as the elements may move beneath it.
    EnterInstead(finger, event.hit);
    if (event.delta == Vec2{} || !event.dragged) return;

    // Measured from the press, not from the last frame: with a threshold of 10, a way of 6 and 8
    // begins the drag. BeginDrag and the first Drag then go out in the same call.
    if (!event.isDragging && Distance(event.position, event.pressPosition) >= float(dragThreshold)) {
        // The finger's own isDragging is still false here, so only another finger can be found.
        if (IsDragged(event.dragged)) {  // it follows the finger that has it
            finger.mayClick = false;
            event.dragged = nullptr;
            return Release(finger);
        }
        event.isDragging = true;
        // What is dragged away is not clicked; a button that moves with its list lets go.
        if (event.pressed != event.dragged) {
            finger.mayClick = false;
            Release(finger);
        }
        // Asked anew before each Send, as the handlers get the event by reference and the object
        // may be gone.
        if (event.dragged) Pointer::Send(*event.dragged, As(PointerKind::BeginDrag, event));
    }
    if (event.isDragging && event.dragged) Pointer::Send(*event.dragged, As(PointerKind::Drag, event));
}

// The order is Up, then Click or Drop, then EndDrag, then the Exits. The receiver of a Drop
// therefore still finds dragged filled in. A cancelled finger gets neither Click nor Drop.
void Lift(Finger& finger, bool isCancelled) {
    PointerEvent& event = finger.event;
    finger.isDown = false;
    event.isCancelled = isCancelled;
    // A finger that has travelled this far was no tap and must not count towards a row.
    if (Distance(event.position, event.pressPosition) >= float(dragThreshold)) ForgetTapNear(event.pressPosition);
    const Ref<Object> clicked = finger.clicked;
    Release(finger);
    // Compares the handlers, not the elements: a finger may slide from a button's label to its
    // icon and still click.
    if (!isCancelled && finger.mayClick && !event.isDragging && clicked &&
        Pointer::FindHandler(event.hit, PointerKind::Click) == clicked)
        Pointer::Send(*clicked, As(PointerKind::Click, event));
    else if (!isCancelled && event.isDragging)
        Pointer::SendUp(event.hit, As(PointerKind::Drop, event));
    if (event.isDragging && event.dragged) Pointer::Send(*event.dragged, As(PointerKind::EndDrag, event));
    event.isDragging = false;
    event.dragged = nullptr;
    // A lifted finger is nowhere, but a mouse that still hovers stays where it is.
    if (event.finger != MOUSE || !Input::Hover()) EnterInstead(finger, nullptr);
}

// The mouse enters and leaves also while no button is down.
void HoverOver() {
    Finger& mouse = fingers[MOUSE];
    // When the hover ends while something is still entered, one more pass goes through with a null
    // hit and sends the Exits.
    if (mouse.isDown || (!Input::Hover() && !mouse.entered)) return;
    mouse.event.position = Input::Hover().value_or(mouse.event.position);
    mouse.event.hit = Input::Hover() ? Pointer::TopAt(mouse.event.position) : nullptr;
    EnterInstead(mouse, mouse.event.hit);
}
}  // namespace

void PointerTrigger::Describe(Fields& f) {
    for (size_t kind = 0; kind < KINDS; ++kind) f(BINDING_NAMES[kind], bindings_[kind]);
}

// A trigger with neither listeners nor bindings for a kind does not take it, so the search goes on
// to the next component or the parent.
bool PointerTrigger::Handles(PointerKind kind) const {
    return listeners_[size_t(kind)].Count() > 0 || !bindings_[size_t(kind)].empty();
}

void PointerTrigger::OnPointer(PointerEvent& event) {
    CallAll(bindings_[size_t(event.kind)]);
    listeners_[size_t(event.kind)](event);
}

ListenerKey PointerTrigger::Add(PointerKind kind, std::function<void(PointerEvent&)> action) {
    return listeners_[size_t(kind)].Add(std::move(action));
}

void PointerTrigger::Remove(PointerKind kind, ListenerKey key) {
    listeners_[size_t(kind)].Remove(key);
}

std::vector<Ref<Object>> Pointer::At(Vec2 screen) {
    std::vector<Ref<Object>> found;
    // Returning false asks for the next element, so all are gathered; TopAt returns true and keeps
    // the first.
    Elements::Now().FindAt(screen, [&](const Element& element) {
        found.push_back(element.object);
        return false;
    });
    return found;
}

Ref<Object> Pointer::TopAt(Vec2 screen) {
    Ref<Object> top;
    Elements::Now().FindAt(screen, [&](const Element& element) {
        top = element.object;
        return true;
    });
    return top;
}

// A handler that throws is logged and still counts as having taken the event, so one failure does
// not stop the rest of the frame.
bool Pointer::Send(Object& target, PointerEvent& event) {
    PointerHandler* handler = HandlerOn(target, event.kind);
    if (handler == nullptr) return false;
    try {
        handler->OnPointer(event);
    } catch (...) {
        LogFailure(target.Name() + ": pointer event");
    }
    return true;
}

Ref<Object> Pointer::FindHandler(Ref<Object> from, PointerKind kind) {
    while (from && !HandlerOn(*from, kind)) from = from->Parent();
    return from;
}

Ref<Object> Pointer::SendUp(Ref<Object> from, PointerEvent& event) {
    const Ref<Object> target = FindHandler(from, event.kind);
    if (target) Send(*target, event);
    return target;
}

void Pointer::Select(Ref<Object> object) {
    if (selected == object) return;
    const Ref<Object> before = selected;
    // Set before the events, so that handlers asking Selected() get the new object, and selecting
    // it again from there returns at once.
    selected = object;
    PointerEvent event;
    if (before) Send(*before, As(PointerKind::Deselect, event));
    if (selected) Send(*selected, As(PointerKind::Select, event));
}

Ref<Object> Pointer::Selected() {
    return selected;
}

void Pointer::TellClosed() {
    unseen.closedAt = World::RealTime();
    NoteChange(ROW_SECONDS);
}

void Pointer::TellMoving(Object& panel, float seconds) {
    const double now = World::RealTime();
    // Leaves one entry per panel: a second call for the same one replaces its deadline. Panels
    // that are gone or have arrived drop out too.
    std::erase_if(unseen.moving,
                  [&](const MovingPanel& each) { return !each.panel || each.panel == &panel || each.until <= now; });
    unseen.moving.push_back({&panel, now + seconds});
    NoteChange(HAND_SECONDS);  // what has opened waits to be tapped
}

// True for 0.2 seconds after a closing everywhere, at a tapped place while it is blind, and on
// whatever lies on a panel still moving. The search for the topmost element is made only when a
// panel moves.
bool Pointer::Ignores(Vec2 screen) {
    const double now = World::RealTime();
    const Tap* const before = LatestTapNear(screen);
    if (now < unseen.closedAt + EYE_SECONDS || (before && now < before->blindUntil)) return true;
    const auto isMoving = [now](const MovingPanel& each) { return now < each.until; };
    if (std::ranges::none_of(unseen.moving, isMoving)) return false;
    const Ref<Object> top = TopAt(screen);
    return std::ranges::any_of(
        unseen.moving, [&](const MovingPanel& each) { return isMoving(each) && IsBelow(top, each.panel.get()); });
}

int Pointer::DragThreshold() {
    return dragThreshold;
}
void Pointer::SetDragThreshold(int units) {
    dragThreshold = units;
}

void Pointer::Step() {
    for (const Touch& touch : Input::Touches()) {
        Finger& finger = fingers[touch.finger];
        if (touch.phase == Touch::Began) {
            // A new touch under a number still down means that the end of the old one never came,
            // so it is cancelled first.
            if (finger.isDown) Lift(finger, true);
            // Asked before NoteTap, which puts the new tap in place of the one that the answer
            // depends on.
            const bool isTaken = !Ignores(touch.position);
            NoteTap(touch.position);
            if (isTaken) Press(finger, touch);
            continue;
        }
        // Also passes over the rest of a touch that was ignored when it began.
        if (!finger.isDown) continue;
        Move(finger, touch);
        if (touch.phase == Touch::Ended || touch.phase == Touch::Cancelled)
            Lift(finger, touch.phase == Touch::Cancelled);
    }
    HoverOver();
    if (const float notches = Input::Wheel(); notches != 0 && Input::Hover()) {
        PointerEvent event;
        event.kind = PointerKind::Scroll;
        event.position = *Input::Hover();
        event.delta = {0, notches};
        event.hit = TopAt(event.position);
        SendUp(event.hit, event);
    }
    PointerEvent event;
    if (selected) Send(*selected, As(PointerKind::UpdateSelected, event));
    for (const Typing& typing : Input::Typed())
        if (selected && (typing.key == Typing::Enter || typing.key == Typing::Escape))
            Send(*selected, As(typing.key == Typing::Enter ? PointerKind::Submit : PointerKind::Cancel, event));
}
