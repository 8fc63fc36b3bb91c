// The frame that opens around a tapped card, with its buttons: Info, or Upgrade when the pieces are there; in the
// collection also Use.
#pragma once

#include "engine/core/Event.h"
#include "foundation/VellGameObject.h"

class EquippmentSlotGUI;
class Graphic;
class PriceButton;

class CardActionBar : public VellGameObject {
public:
    Ref<EquippmentSlotGUI> EquipmentSlot_;  // the chosen card; none while the bar is hidden
    Ref<UiRect> ButtonInfo_, ButtonUpgrade_;
    Event<EquippmentSlotGUI&> Shown;

    void Describe(Fields& f) override;
    void LateUpdate(float) override { FollowCard(); }

    void ShowBoardButton(EquippmentSlotGUI& slotUI);
    void HideBoardButton();
    void ShowCardInfoDialog();  // both Info and Upgrade: cards are upgraded there

private:
    void FollowCard();
    void Dim(float alpha);

    Ref<UiRect> ButtonGroup_, buttons_;
    Ref<PriceButton> price_;
    Ref<Graphic> MaskHideEffect;  // over the other cards
};

class EquipmentPanel : public CardActionBar {
public:
    static inline Ref<EquipmentPanel> Instance;
    void Created() override;
};

class CollectionPanel : public CardActionBar {
public:
    static inline Ref<CollectionPanel> Instance;
    Ref<UiRect> ButtonUse_;

    void Describe(Fields& f) override;
    void Created() override;
    void BtnUseAction();
};
