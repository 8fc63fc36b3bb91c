// A value between two ends, moved by the finger or only shown.
#pragma once

#include "engine/core/Event.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"

class Slider : public UiPart, public PointerHandler {
public:
    void Describe(Fields& f) override;
    void Created() override;
    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerEvent& event) override;

    float Value() const { return value_; }
    void SetValue(float value);
    Event<float> changed;

    float lowest = 0, highest = 1;
    bool inSteps = false;  // whole numbers only
    bool interactable = true;

private:
    void Show();
    float value_ = 0;
    Ref<Image> fill_;   // its amount follows
    Ref<UiRect> knob_;  // its anchors follow
    std::vector<Binding> onChange_;
};
