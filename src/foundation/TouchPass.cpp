/*
 * Forwards taps, presses, hovering and selection to a chosen object, so that the area touched and
 * the object that reacts can differ.
 */
#include "foundation/TouchPass.h"

REGISTER_COMPONENT(TouchPass);
REGISTER_COMPONENT(TouchDownButtonComponent);

bool TouchPass::Handles(PointerKind kind) const {
    switch (kind) {
        case PointerKind::Click:
        case PointerKind::Submit:
        case PointerKind::Down:
        case PointerKind::Up:
        case PointerKind::Enter:
        case PointerKind::Exit:
        case PointerKind::Select:
        case PointerKind::Deselect:
        case PointerKind::UpdateSelected: return true;
        default: return false;
    }
}

void TouchPass::OnPointer(PointerEvent& event) {
    // Without a target the event is dropped.
    if (objectToPassEvent) Pointer::Send(*objectToPassEvent, event);
}
