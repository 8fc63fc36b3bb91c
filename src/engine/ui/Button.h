// Things to press. All of them work with bindings from scene data ("onClick") and with listeners from code.
#pragma once

#include <string>

#include "engine/core/Event.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/Pointer.h"

// How a pressed thing gives way: it sinks a little and springs back. What others do to the same object meanwhile, a
// move or a change of scale, stays theirs.
class PressMotion {
public:
    void Press(Component& owner, Ref<Object> face);
    void Release(Component& owner);

private:
    void Set(float depth);
    Ref<Object> face_;
    Tween tween_;
    float depth_ = 0;  // 0 at rest, 1 pressed, below 0 while it springs back
    Vec3 restPosition_, restScale_{1, 1, 1}, position_, scale_;
};

enum class PressLook { Sink, Sprite, None };
template <>
struct EnumNames<PressLook> {
    static std::span<const EnumName> All();
};

class Button : public UiPart, public PointerHandler {
public:
    void Describe(Fields& f) override;
    void Created() override { rect(); }
    void Disabled() override;
    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerEvent& event) override;

    // Both its own switch and the groups above it.
    bool IsUsable() const;
    bool IsInteractable() const { return interactable_; }
    void SetInteractable(bool on);

    Event<> clicked;
    void Click();  // as if it was touched; nothing happens while it is not usable

    PressLook look = PressLook::Sink;
    Ref<Object> face;  // what sinks; itself when there is none

private:
    void ShowSprite(const std::string& name);
    void LetGo();

    bool interactable_ = true, isPressed_ = false;
    std::string pressedSprite_, disabledSprite_, normalSprite_;
    std::vector<Binding> onClick_;
    PressMotion motion_;
};

class ToggleGroup;

class Toggle : public UiPart, public PointerHandler {
public:
    void Describe(Fields& f) override;
    void Created() override;
    void Disabled() override { motion_.Release(*this); }
    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerEvent& event) override;

    bool IsOn() const { return isOn_; }
    void Set(bool on);         // tells the listeners when it changes, whoever changes it
    void SetQuietly(bool on);  // does not
    Event<bool> changed;

    bool interactable = true;
    Ref<ToggleGroup> group;

private:
    void Show();

    bool isOn_ = false;
    Ref<Object> whenOn_, whenOff_;  // shown by turns
    std::string onSprite_, offSprite_;
    std::vector<Binding> onChange_;
    PressMotion motion_;
};

// At most one of its toggles is on; once one was chosen, one stays on unless it allows none.
class ToggleGroup : public Component {
public:
    void Describe(Fields& f) override;
    void TurnedOn(Toggle& toggle);
    Ref<Toggle> Chosen() const { return chosen_ && chosen_->IsOn() ? chosen_ : nullptr; }
    bool allowsNone = false;

private:
    Ref<Toggle> chosen_;
};
