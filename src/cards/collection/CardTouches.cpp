/*
 * Turns what a finger does to a card into taps and drags. A tap passes from TouchCardHandler to
 * the collection's or the deck's own answer; a drag goes through Begin, Drag and then Drop or
 * Cancel, while Update moves the card frame by frame. Both ways share the page's ItemBeingDragged
 * and its waiting card: while one card is carried, taps are ignored and no second drag begins.
 * Changes to the deck are left to the page, through SetSlot and SwapSlot.
 */
#include "cards/collection/CardTouches.h"

#include <algorithm>

#include "app/audio/AudioClipDefines.h"
#include "app/audio/AudioController.h"
#include "cards/collection/CardActionBars.h"
#include "cards/collection/CardTabGUIControllerNew.h"
#include "cards/collection/EquippmentSlotGUI.h"
#include "engine/ui/Label.h"

REGISTER_COMPONENT(TouchCollectionSlotGUIController);
REGISTER_COMPONENT(TouchEquipmentSlotGUIController);
REGISTER_COMPONENT(TouchHandler);
REGISTER_COMPONENT(DragHandelerCollection);
REGISTER_COMPONENT(DragCardInfoTxtController);

static CardTabGUIControllerNew& Tab() {
    return *CardTabGUIControllerNew::Instance;
}

static void PlayCardSound() {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_TAP_ON_BUTTON_SELECT_CARD, 1);
}

static void ClearMarks(EquippmentSlotGUI& card) {
    card.StopNewCardEffect();
    card.StopNewUpgradableCardEffect();
}

// The click is taken only so that the page behind does not get it.
bool TouchCardHandler::Handles(PointerKind kind) const {
    return kind == PointerKind::Down || kind == PointerKind::Up || kind == PointerKind::Click;
}

void TouchCardHandler::OnPointer(PointerEvent& event) {
    EquippmentSlotGUI& card = *Get<EquippmentSlotGUI>();
    if (event.kind == PointerKind::Click || Tab().ItemBeingDragged || Tab().IsChangingDeck()) return;
    if (event.kind == PointerKind::Down) return OnTapDownSlot(card);
    // The pressed look is undone before it is decided whether this was a tap, so a finger that
    // went on to scroll does not leave the card small.
    card.MakeCardNormal(true);
    if (event.isDragging || event.isCancelled) return;
    PlayCardSound();
    if (!IsEmpty(card.Card())) OnTapUpSlot(card);
}

void TouchCollectionSlotGUIController::OnTapDownSlot(EquippmentSlotGUI& card) {
    Log::Info("menu not Scrolling");
    // Noted before ClearCardActive closes the bar, since afterwards nothing tells a first tap from
    // a second. With the bar open on this card, the press closes it and the release does not open
    // it again.
    wasChosen_ = Tab().CollectionPanelScript->EquipmentSlot_ == &card;
    // Clearing would end the wait, and Handles lets a collection card be dragged only while it
    // waits.
    if (Tab().CardWaitingForSlot() == &card) return;  // it may be dragged next
    Tab().ClearCardActive();
    if (!wasChosen_) card.MakeCardTouchDownEffect();
}

void TouchCollectionSlotGUIController::OnTapUpSlot(EquippmentSlotGUI& card) {
    // For the waiting card this ends the wait, so tapping it again takes the choice back.
    Tab().ClearCardActive();
    ClearMarks(card);
    if (!wasChosen_) Tab().OpenCollectionBar(card);
}

void TouchEquipmentSlotGUIController::OnTapDownSlot(EquippmentSlotGUI& card) {
    wasChosen_ = Tab().EquipmentPanelScript->EquipmentSlot_ == &card;
    // The finger may be choosing the slot for the waiting card; clearing now would lose that card
    // before the release.
    if (Tab().CardWaitingForSlot()) return;
    Tab().ClearCardActive();
    if (!wasChosen_) card.MakeCardTouchDownEffect();
}

void TouchEquipmentSlotGUIController::OnTapUpSlot(EquippmentSlotGUI& card) {
    // With a card waiting, the tap means only the slot: a tap on slot 4 gives SetSlot(4, waiting),
    // and neither bar nor badges of the tapped card are touched.
    if (const Ref<EquippmentSlotGUI> waiting = Tab().CardWaitingForSlot())
        return Tab().SetSlot(card.BottomSlotIndex, *waiting);
    Tab().ClearCardActive();
    ClearMarks(card);
    if (!wasChosen_) Tab().EquipmentPanelScript->ShowBoardButton(card);
}

void TouchHandler::OnPointer(PointerEvent& event) {
    const bool isDown = event.kind == PointerKind::Down;
    if (isDown) AudioController::Instance->PlayButtonSound();
    EquippmentSlotGUI& card = *Get<EquippmentSlotGUI>();
    if (!card.IsOnScrollView) card.SetUseCardHighLight(isDown);
}

void DragCardInfoTxtController::Created() {
    VellGameObject::Created();
    Instance = this;
}

void DragCardInfoTxtController::Start() {
    Label& label = *Get<Label>();
    label.SetText("");
    label.SetAlpha(0);
    transform().SetLocalPosition({0, 1000, 0});
}

bool DragHandelerCollection::Handles(PointerKind kind) const {
    if (kind != PointerKind::BeginDrag && kind != PointerKind::Drag && kind != PointerKind::EndDrag) return false;
    // A carried card goes on taking events whatever else has changed, or it would miss the end of
    // its own drag.
    if (IsCarried()) return true;
    if (Tab().ItemBeingDragged || Tab().IsChangingDeck()) return false;
    const Ref<EquippmentSlotGUI> card = Get<EquippmentSlotGUI>(), waiting = Tab().CardWaitingForSlot();
    return card->IsOnScrollView ? waiting == card : !waiting && !IsEmpty(card->Card());
}

// card_ stays set after a drag, so only the page's ItemBeingDragged tells whether this card is in
// the air. Instance is tested because Disabled leads here too, possibly without a page.
bool DragHandelerCollection::IsCarried() const {
    return card_ && CardTabGUIControllerNew::Instance && Tab().ItemBeingDragged == this;
}

void DragHandelerCollection::OnPointer(PointerEvent& event) {
    if (event.kind == PointerKind::BeginDrag && !IsCarried()) return Begin(event);
    // A second finger on the same card neither moves nor drops it.
    if (!IsCarried() || event.finger != finger_) return;
    if (event.kind == PointerKind::Drag) Drag(event.position);
    if (event.kind == PointerKind::EndDrag) event.isCancelled ? Cancel() : Drop();
}

void DragHandelerCollection::Begin(const PointerEvent& event) {
    card_ = Get<EquippmentSlotGUI>();
    // A collection card is the waiting one and must go on waiting, so only a deck card clears the
    // page. This has to precede the next line, because clearing also puts down a carried card.
    if (!card_->IsOnScrollView) Tab().ClearCardActive();
    Tab().ItemBeingDragged = this;
    finger_ = event.finger;
    position_ = card_->ContentPosition();
    // Measured from where the finger came down, so the card does not jump when the drag begins:
    // middle at 300, press at 280, grip 20; with the finger at 290 the card stands at 310.
    grip_ = position_ - event.pressPosition;
    trail_ = position_.x;
    card_->HighLight(false, true);
    PlayCardSound();
}

void DragHandelerCollection::Drag(Vec2 finger) {
    position_ = finger + grip_;
    const Ref<EquippmentSlotGUI> slot = Tab().DeckCardAt(finger);
    if (card_->IsOnScrollView) return SetTarget(slot);
    // Within the deck, cards change places while the finger passes over them, not at the drop.
    // Only a collection card becomes a target for a deck card.
    if (slot) Tab().SwapSlot(card_->BottomSlotIndex, slot->BottomSlotIndex);
    SetTarget(Tab().CollectionCardAt(finger));
}

void DragHandelerCollection::Update(float dt) {
    if (!IsCarried()) return;
    constexpr float CATCH_UP = 14, DEGREES_A_UNIT = 0.12f, STEEPEST = 12;
    // At 60 frames a second the trail closes about 23 percent of the gap each frame; the clamp
    // keeps a long frame from overshooting. A card 50 units ahead of its trail leans 6 degrees,
    // and from 100 units on the lean stays at 12. When the finger rests, the card straightens by
    // itself.
    trail_ = Lerp(trail_, position_.x, Clamp01(CATCH_UP * dt));
    card_->Carry(position_, std::clamp((trail_ - position_.x) * DEGREES_A_UNIT, -STEEPEST, STEEPEST));
}

void DragHandelerCollection::SetTarget(Ref<EquippmentSlotGUI> target) {
    // Drag asks on each movement; without this, the fade and the scaling would start over each
    // time.
    if (target == HighLightSlot) return;
    if (HighLightSlot) HighLightSlot->HighLight(false, true);
    HighLightSlot = target;
    if (target) target->HighLight(true, true);
    card_->SetOverTarget(bool(target));
}

void DragHandelerCollection::Drop() {
    const Ref<EquippmentSlotGUI> target = HighLightSlot;
    if (!target) return Tab().ClearCardActive();
    PlayCardSound();
    const bool isFromCollection = card_->IsOnScrollView;
    // The deck side gives the slot and the collection side the card, whichever was carried. Deck
    // slot 2 dropped on card X and X dropped on deck slot 2 both end as SetSlot(2, X).
    Tab().SetSlot((isFromCollection ? target : card_)->BottomSlotIndex, isFromCollection ? *card_ : *target);
}

void DragHandelerCollection::Cancel() {
    if (!IsCarried()) return;
    // Let go first: IsCarried is false from here on, so a Cancel reached again further down
    // returns at once.
    Tab().ItemBeingDragged = nullptr;
    // Before FlyHome, because it scales the card to its carried size, which the flight home then
    // replaces.
    SetTarget(nullptr);
    card_->FlyHome();
    Tab().ClearCardActive();
}
