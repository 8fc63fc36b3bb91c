/*
 * Opens a frame of buttons around a chosen card, keeps it there while the card moves, and closes
 * it again. ShowBoardButton closes the former frame, stores the card in EquipmentSlot_ and sets
 * the buttons and the price. FollowCard then places the frame, again at each LateUpdate, for as
 * long as a card is stored. HideBoardButton empties EquipmentSlot_ and puts the card back to
 * normal, so whoever still needs the card must take it beforehand.
 */
#include "cards/collection/CardActionBars.h"

#include "app/audio/AudioController.h"
#include "app/widgets/PriceButton.h"
#include "cards/collection/CardTabGUIControllerNew.h"
#include "cards/collection/EquippmentSlotGUI.h"
#include "design/Cards.h"
#include "engine/ui/Graphic.h"
#include "menu/MenuGUIController.h"

REGISTER_COMPONENT(EquipmentPanel);
REGISTER_COMPONENT(CollectionPanel);

constexpr float CARD_ROOM = 344, RIM = 20;

void CardActionBar::Describe(Fields& f) {
    f("ButtonGroup", ButtonGroup_, Needed);
    f("buttons", buttons_, Needed);
    f("ButtonInfo", ButtonInfo_, Needed);
    f("ButtonUpgrade", ButtonUpgrade_, Needed);
    f("price", price_, Needed);
    // Not Needed, unlike the others: Dim does nothing without it.
    f("MaskHideEffect", MaskHideEffect);
    f.Operation("ShowCardInfoDialog", [this] { ShowCardInfoDialog(); });
}

void CardActionBar::ShowBoardButton(EquippmentSlotGUI& slotUI) {
    // Gives the former card back its normal look before its reference is overwritten.
    HideBoardButton();
    EquipmentSlot_ = &slotUI;
    slotUI.SetUseCardHighLight(true);
    const float room = transform().ToLocal(slotUI.transform().Position().xy()).y - C_RectTransform->Local().y;
    // The card needs 192 below its position: half of 344 and the rim of 20. With only 150 above
    // the bar's lower edge, it is raised by 42.
    if (room < CARD_ROOM / 2 + RIM) slotUI.Raise(CARD_ROOM / 2 + RIM - room);
    ButtonUpgrade_->object().SetActive(slotUI.IsReadyForUpgrade());
    ButtonInfo_->object().SetActive(!slotUI.IsReadyForUpgrade());
    price_->ShowCoins(DesignHelper::GetDesignSoldierUpgradeInfo(slotUI.Card())._unlock_price);

    ButtonGroup_->object().SetActive(true);
    Tween::DropAll(ButtonGroup_->transform());
    Tween::Scale(&ButtonGroup_->object(), 1, 0.16f).From(0.8f).Ease(Ease::OutBack);
    FollowCard();
    Dim(0.55f);
    Shown(slotUI);
}

void CardActionBar::HideBoardButton() {
    // EquipmentSlot_ is emptied first, so FollowCard has nothing to follow any more while the card
    // goes back.
    if (const Ref<EquippmentSlotGUI> card = std::exchange(EquipmentSlot_, nullptr)) {
        card->SetUseCardHighLight(false);
        card->MakeCardNormal(true);
    }
    // A frame that is already hidden does not start the fading of the mask again.
    if (!ButtonGroup_->object().IsActiveSelf()) return;
    ButtonGroup_->object().SetActive(false);
    Dim(0);
}

void CardActionBar::Dim(float alpha) {
    if (!MaskHideEffect) return;
    Tween::DropAll(*MaskHideEffect);
    MaskHideEffect->FadeTo(alpha, 0.16f);
}

// The buttons hang below the card, or stand above it where the page ends too soon.
void CardActionBar::FollowCard() {
    if (!EquipmentSlot_) return;
    const Vec2 card = transform().ToLocal(EquipmentSlot_->ContentPosition());
    const float buttons = buttons_->Size().y, height = CARD_ROOM + buttons + RIM;
    // The side is chosen by where the card rests, not by where its content is now, so raising the
    // card does not make the buttons change sides.
    const float restingY = transform().ToLocal(EquipmentSlot_->transform().Position().xy()).y;
    const bool isBelow = restingY + CARD_ROOM / 2 - height >= C_RectTransform->Local().y;
    const float cardFromEnd = CARD_ROOM / 2 / height;
    ButtonGroup_->SetHeight(height);
    // The pivot lies at the card's middle, 172 from the frame's end. With buttons 76 high the
    // frame is 440 high and cardFromEnd is about 0.39, so the pivot is 0.61 when the buttons are
    // below and 0.39 when they are above.
    ButtonGroup_->SetPivot({0.5f, isBelow ? 1 - cardFromEnd : cardFromEnd});
    ButtonGroup_->SetAnchoredPosition(card);
    // With the same sizes the buttons sit at -164 below the card or at 166 above it.
    buttons_->SetAnchoredY((height - buttons - RIM * 2 + (isBelow ? 4 : 8)) / (isBelow ? -2 : 2));
}

void CardActionBar::ShowCardInfoDialog() {
    // A copy, because HideBoardButton empties EquipmentSlot_ before the card is asked to open its
    // dialog.
    const Ref<EquippmentSlotGUI> card = EquipmentSlot_;
    if (!card) return;
    HideBoardButton();
    MenuGUI().cardSelected = &card->object();
    card->OnBtnInfoPressed();
}

void EquipmentPanel::Created() {
    CardActionBar::Created();
    Instance = this;
}

void CollectionPanel::Describe(Fields& f) {
    CardActionBar::Describe(f);
    f("ButtonUse", ButtonUse_, Needed);
    f.Operation("BtnUseAction", [this] { BtnUseAction(); });
}

void CollectionPanel::Created() {
    CardActionBar::Created();
    Instance = this;
}

void CollectionPanel::BtnUseAction() {
    AudioController::Instance->PlayButtonSound();
    // Keeps its own reference: Use ends the selection, and that empties EquipmentSlot_ while the
    // card is still being worked on. Without a chosen card only the sound is heard.
    if (const Ref<EquippmentSlotGUI> card = EquipmentSlot_) CardTabGUIControllerNew::Instance->Use(*card);
}
