// Touch areas that act for others.
#pragma once

#include "engine/ui/Pointer.h"
#include "foundation/VellGameObject.h"

// Hands every touch that it gets to another object, which need not lie under the finger.
class TouchPass : public Component, public PointerHandler {
public:
    Ref<Object> objectToPassEvent;

    void Describe(Fields& f) override { f("target", objectToPassEvent); }
    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerEvent& event) override;
};

// Takes the finger's press, so that it reaches nothing behind.
class TouchDownButtonComponent : public VellGameObject, public PointerHandler {
public:
    bool Handles(PointerKind kind) const override { return kind == PointerKind::Down; }
    void OnPointer(PointerEvent&) override {}
};
