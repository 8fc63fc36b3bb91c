/*
 * Turns pointer events into presses, clicks and on/off changes. A down event starts the pressed
 * look, an up event ends it, and a click or submit runs the action: scene bindings first, then
 * listeners from code. Usability is asked afresh for down and click, through the groups above as
 * well. A toggle that turns on reports to its group, which turns the former one off.
 */
#include "engine/ui/Button.h"

#include "engine/draw/Group.h"
#include "engine/ui/Image.h"

REGISTER_COMPONENT(Button);
REGISTER_COMPONENT(Toggle);
REGISTER_COMPONENT(ToggleGroup);

namespace {
constexpr float DOWN_SECONDS = 0.06f, UP_SECONDS = 0.14f;
constexpr float SINK = 5, PRESSED_SCALE = 0.96f, OVERSHOOT_SCALE = 1.05f;
// (1 - 1.05) / (1 - 0.96) = -1.25; at that depth the scale in Set is 1 + 1.25 * 0.04 = 1.05.
constexpr float OVERSHOOT = (1 - OVERSHOOT_SCALE) / (1 - PRESSED_SCALE);  // as a depth

bool IsPress(PointerKind kind) {
    return kind == PointerKind::Down || kind == PointerKind::Up || kind == PointerKind::Click ||
           kind == PointerKind::Submit;
}

bool GroupsAllow(const Object& object) {
    for (Ref<Object> above = const_cast<Object*>(&object); above; above = above->Parent())
        if (const Ref<Group> group = above->Get<Group>(); group && group->IsEnabled() && !group->interactable)
            return false;
    return true;
}
}  // namespace

// ---- the motion

void PressMotion::Press(Component& owner, Ref<Object> face) {
    tween_.Drop();
    // For another face the old one goes back to rest first. That also leaves depth_ at 0, so the
    // next Set reads the rest place and scale of the new one.
    if (face_ != face) Set(0);
    face_ = face;
    tween_ = Tween::Value(
                 &owner, [this] { return depth_; }, 1, DOWN_SECONDS, [this](float depth) { Set(depth); })
                 .Unscaled();
}

void PressMotion::Release(Component& owner) {
    if (depth_ == 0 && !tween_.IsRunning()) return;
    tween_.Drop();
    if (!owner.IsActive()) return Set(0);
    const float from = std::max(depth_, 0.5f);  // a short tap springs too
    // From a full press the depth runs from 1 to -1.25 in the first 0.084 seconds (0.6 of 0.14),
    // then back to 0. From 0.5 it turns at -0.625, a scale of 1.025.
    const auto spring = [this, from](float t) {
        const float turn = 0.6f;
        Set(t < turn ? Lerp(from, OVERSHOOT * from, t / turn) : Lerp(OVERSHOOT * from, 0, (t - turn) / (1 - turn)));
    };
    tween_ = Tween::Value(
                 &owner, [] { return 0.0f; }, 1, UP_SECONDS, spring)
                 .Unscaled()
                 .Ease(Ease::Linear);
}

void PressMotion::Set(float depth) {
    if (!face_) return;
    Transform& transform = face_->transform;
    // A place that differs from the last one written here was set by someone else and becomes the
    // new rest place. Scale is compared apart, so a move does not disturb the remembered scale.
    if (depth_ == 0 || transform.LocalPosition() != position_) restPosition_ = transform.LocalPosition();
    if (depth_ == 0 || transform.LocalScale() != scale_) restScale_ = transform.LocalScale();
    depth_ = depth;
    const float scale = 1 - depth * (1 - PRESSED_SCALE);
    // A negative depth enlarges the face but does not lift it above its rest place.
    position_ = restPosition_ - Vec3{0, std::max(0.0f, depth) * SINK, 0};
    scale_ = {restScale_.x * scale, restScale_.y * scale, restScale_.z};
    transform.SetLocalPosition(position_);
    transform.SetLocalScale(scale_);
}

// ---- button

std::span<const EnumName> EnumNames<PressLook>::All() {
    static constexpr EnumName NAMES[] = {{"Sink", 0}, {"Sprite", 1}, {"None", 2}};
    return NAMES;
}

void Button::Describe(Fields& f) {
    f("interactable", interactable_);
    f("look", look);
    f("face", face);
    f("pressedSprite", pressedSprite_);
    f("disabledSprite", disabledSprite_);
    f("onClick", onClick_);
    f.Operation("Click", [this] { Click(); });
}

bool Button::Handles(PointerKind kind) const {
    return IsPress(kind);
}

bool Button::IsUsable() const {
    return interactable_ && GroupsAllow(object());
}

void Button::SetInteractable(bool on) {
    if (interactable_ == on) return;
    interactable_ = on;
    // Before the swap below: LetGo may show the normal sprite, which would otherwise replace the
    // disabled one.
    if (!on) LetGo();
    ShowSprite(on ? normalSprite_ : disabledSprite_);
}

void Button::Disabled() {
    LetGo();
}

void Button::OnPointer(PointerEvent& event) {
    switch (event.kind) {
        case PointerKind::Down:
            if (!IsUsable()) return;
            isPressed_ = true;
            if (look == PressLook::Sprite) ShowSprite(pressedSprite_);
            if (look == PressLook::Sink) motion_.Press(*this, face ? face : Ref<Object>(&object()));
            break;
        // Usability is not asked here, so a button that a group blocks while it is held still
        // springs back.
        case PointerKind::Up: LetGo(); break;
        default: Click(); break;
    }
}

void Button::LetGo() {
    if (!isPressed_) return;
    isPressed_ = false;
    if (look == PressLook::Sprite) ShowSprite(normalSprite_);
    motion_.Release(*this);
}

void Button::Click() {
    if (!IsUsable() || !IsActive()) return;
    CallAll(onClick_);
    clicked();
}

void Button::ShowSprite(const std::string& name) {
    const Ref<Image> image = Get<Image>();
    if (name.empty() || !image) return;
    // Taken before the first swap, while the image still shows its own sprite.
    if (normalSprite_.empty()) normalSprite_ = image->SpriteName();
    image->SetSprite(name);
}

// ---- toggle

void Toggle::Describe(Fields& f) {
    f("isOn", isOn_);
    f("interactable", interactable);
    f("group", group);
    f("whenOn", whenOn_);
    f("whenOff", whenOff_);
    f("onSprite", onSprite_);
    f("offSprite", offSprite_);
    f("onChange", onChange_);
    f.Operation("TurnOn", [this] { Set(true); });
    f.Operation("TurnOff", [this] { Set(false); });
}

void Toggle::Created() {
    rect();
    Show();
    // A toggle that starts on becomes the chosen one. If two in a group start on, the one created
    // later wins and the earlier is turned off.
    if (isOn_ && group) group->TurnedOn(*this);
}

bool Toggle::Handles(PointerKind kind) const {
    return IsPress(kind);
}

void Toggle::OnPointer(PointerEvent& event) {
    if (event.kind == PointerKind::Up) return motion_.Release(*this);
    if (!interactable || !GroupsAllow(object())) return;
    if (event.kind == PointerKind::Down) return motion_.Press(*this, &object());
    const bool mustStayOn = isOn_ && group && !group->allowsNone;
    if (!mustStayOn) Set(!isOn_);
}

void Toggle::Set(bool on) {
    if (on == isOn_) return;
    SetQuietly(on);
    CallAll(onChange_);
    changed(on);
}

void Toggle::SetQuietly(bool on) {
    isOn_ = on;
    Show();
    if (on && group) group->TurnedOn(*this);
}

void Toggle::Show() {
    if (whenOn_) whenOn_->SetActive(isOn_);
    if (whenOff_) whenOff_->SetActive(!isOn_);
    const std::string& sprite = isOn_ ? onSprite_ : offSprite_;
    if (const Ref<Image> image = Get<Image>(); image && !sprite.empty()) image->SetSprite(sprite);
}

void ToggleGroup::Describe(Fields& f) {
    f("allowsNone", allowsNone);
}

void ToggleGroup::TurnedOn(Toggle& toggle) {
    const Ref<Toggle> before = chosen_;
    // Replaced before the former one is told, so its listeners already find the new choice. With A
    // on and B set: A hears false, then B hears true.
    chosen_ = &toggle;
    if (before && before != &toggle) before->Set(false);
}
