// What a finger does to a card of the card tab. There is no time limit on a tap.
#pragma once

#include "engine/ui/Pointer.h"
#include "foundation/VellGameObject.h"

class EquippmentSlotGUI;

class TouchCardHandler : public VellGameObject, public PointerHandler {
public:
    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerEvent& event) override;

protected:
    virtual void OnTapDownSlot(EquippmentSlotGUI& card) = 0;
    virtual void OnTapUpSlot(EquippmentSlotGUI& card) = 0;
    bool wasChosen_ = false;  // when the finger came down: the tap closes its bar
};

class TouchCollectionSlotGUIController : public TouchCardHandler {
    void OnTapDownSlot(EquippmentSlotGUI& card) override;
    void OnTapUpSlot(EquippmentSlotGUI& card) override;
};

class TouchEquipmentSlotGUIController : public TouchCardHandler {
    void OnTapDownSlot(EquippmentSlotGUI& card) override;
    void OnTapUpSlot(EquippmentSlotGUI& card) override;
};

// For a card of the deck that is only looked at: it stands out while a finger rests on it.
class TouchHandler : public Component, public PointerHandler {
public:
    bool Handles(PointerKind kind) const override { return kind == PointerKind::Down || kind == PointerKind::Up; }
    void OnPointer(PointerEvent& event) override;
};

// A text that could go with a dragged card. It begins empty and above the screen.
class DragCardInfoTxtController : public VellGameObject {
public:
    static inline Ref<DragCardInfoTxtController> Instance;
    void Created() override;
    void Start() override;
};

// Cards of the deck can be picked up; of the collection only the one that waits for a slot. On all others a finger
// scrolls.
class DragHandelerCollection : public VellGameObject, public PointerHandler {
public:
    bool Handles(PointerKind kind) const override;
    void OnPointer(PointerEvent& event) override;
    void Update(float dt) override;
    void Disabled() override { Cancel(); }

    void Cancel();  // the card flies home

private:
    void Begin(const PointerEvent& event);
    void Drag(Vec2 finger);
    void Drop();
    void SetTarget(Ref<EquippmentSlotGUI> target);
    bool IsCarried() const;

    Ref<EquippmentSlotGUI> card_, HighLightSlot;
    int finger_ = 0;
    Vec2 grip_, position_;  // from the finger to the card's middle; where that is
    float trail_ = 0;       // an x that lags behind: the card leans into its way
};
