/*
 * Turns presses and drags into a value between two ends and shows it through an optional fill and
 * knob. OnPointer maps the finger's place to a value, SetValue limits and stores it, and Show
 * moves the picture before the listeners hear of it.
 */
#include "engine/ui/Slider.h"

REGISTER_COMPONENT(Slider);

void Slider::Describe(Fields& f) {
    f("lowest", lowest);
    f("highest", highest);
    f("value", value_);
    f("inSteps", inSteps);
    f("interactable", interactable);
    f("fill", fill_);
    f("knob", knob_);
    f("onChange", onChange_);
}

void Slider::Created() {
    rect();
    Show();
}

bool Slider::Handles(PointerKind kind) const {
    return interactable && (kind == PointerKind::Down || kind == PointerKind::BeginDrag || kind == PointerKind::Drag ||
                            kind == PointerKind::EndDrag);
}

void Slider::OnPointer(PointerEvent& event) {
    if (event.kind != PointerKind::Down && event.kind != PointerKind::Drag) return;
    const Rect local = rect().Local();
    // From local x -50 and width 200, a press at x 0 gives 50 / 200 = 0.25. The max prevents a
    // division by zero.
    const float at = Clamp01((transform().ToLocal(event.position).x - local.x) / std::max(1.0f, local.width));
    SetValue(Lerp(lowest, highest, at));
}

void Slider::SetValue(float value) {
    // lowest may be the larger end, but std::clamp needs its bounds in order.
    value = std::clamp(value, std::min(lowest, highest), std::max(lowest, highest));
    if (inSteps) value = std::round(value);
    if (value == value_) return;
    value_ = value;
    Show();
    CallAll(onChange_);
    changed(value_);
}

void Slider::Show() {
    // Equal ends would divide by zero.
    const float at = highest == lowest ? 0 : Clamp01((value_ - lowest) / (highest - lowest));
    if (fill_) fill_->SetAmount(at);
    if (knob_) knob_->SetAnchors({at, knob_->AnchorMin().y}, {at, knob_->AnchorMax().y});
}
