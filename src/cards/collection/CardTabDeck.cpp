// The card tab's deck: its eight slots, putting cards into them, and the switch between the three decks.
#include <algorithm>

#include "app/audio/AudioController.h"
#include "cards/collection/CardActionBars.h"
#include "cards/collection/CardTabGUIControllerNew.h"
#include "cards/collection/CardTouches.h"
#include "cards/collection/EquippmentSlotGUI.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "menu/MenuGUIController.h"

bool CardTabGUIControllerNew::IsInDeckTable(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass) {
    return Decks::SlotOf({soldierRace, soldierClass}).has_value();
}

// Gives new data only to slots whose card differs from the active deck, and works out the average
// cost only if one did.
void CardTabGUIControllerNew::RefreshCardEquipmentDesk() {
    const Deck deck = Decks::Active();
    bool hasChanged = false;
    for (size_t slot = 0; slot < deck.size(); ++slot) {
        if (EquippmentSlots[slot]->Card() == deck[slot]) continue;
        EquippmentSlots[slot]->AssignData(deck[slot]);
        hasChanged = true;
    }
    if (hasChanged) UpdateAvarageText();
}

void CardTabGUIControllerNew::UpdateAvarageText() {
    AverageTxt->SetText(Decks::CostText(Decks::AverageCost()));
}

// Makes a view the one for this index: number, name and place in the row. Of eight slots the first
// is anchored at 0.0625 of the width and the last at 0.9375. Both anchors are the same point, so
// the view is not stretched with the row.
void CardTabGUIControllerNew::PlaceInSlot(int index) {
    EquippmentSlotGUI& view = *EquippmentSlots[size_t(index)];
    const Vec2 anchor{(float(index) + 0.5f) / float(EquippmentSlots.size()), 0.5f};
    view.BottomSlotIndex = index;
    view.object().SetName("Slot" + std::to_string(index + 1));
    view.Get<UiRect>()->SetAnchors(anchor, anchor);
}

CardTabGUIControllerNew::Slot CardTabGUIControllerNew::DeckCardAt(Vec2 point) const {
    for (const Slot& view : EquippmentSlots)
        if (view->Get<UiRect>()->Contains(point)) return view;
    return nullptr;
}

// Ends whatever has been begun with a card: the delayed opening of the bar, both bars, the wait
// for a slot and a drag. The other methods call it before they begin something new or change the
// deck.
void CardTabGUIControllerNew::ClearCardActive() {
    object().CancelAfter(barCall_);
    CollectionPanelScript->HideBoardButton();
    EquipmentPanelScript->HideBoardButton();
    SelectCardToBeReplaced->object().SetActive(false);
    // Emptied before the card is put back. The slots only shake while a card waits, so they are
    // stopped only here.
    if (const Slot card = std::exchange(waiting_, nullptr)) {
        card->HighLight(false, true);
        card->MakeCardNormal(true);
        for (const Slot& view : EquippmentSlots) view->StopShakeCardEffect();
    }
    if (ItemBeingDragged) ItemBeingDragged->Cancel();
}

// Fills the first empty slot at once. In a full deck the card has to wait until a slot is chosen
// for it.
void CardTabGUIControllerNew::Use(EquippmentSlotGUI& card) {
    if (const std::optional<int> slot = Decks::FirstEmptySlot())
        SetSlot(*slot, card);
    else
        WaitForSlot(card);
}

void CardTabGUIControllerNew::WaitForSlot(EquippmentSlotGUI& card) {
    // Must come before waiting_ is set, since it would empty it again and stop the shaking.
    ClearCardActive();
    waiting_ = &card;
    card.HighLight(true, true);
    card.MakeCardWaitSwap();
    for (const Slot& view : EquippmentSlots) view->ShowShakeCardEffect();

    // On the side where the raised card does not cover it.
    const bool isCardLeft = card.transform().Position().x < BottomEquipmentCardPnl->transform().Position().x;
    SelectCardToBeReplaced->SetAnchor(isCardLeft ? Anchor::Right : Anchor::Left);
    SelectCardToBeReplaced->object().SetActive(true);
}

// Puts the card into the slot, and lets it and the card it replaces fly to their new places. If
// Decks::Equip refuses, the selection is gone but the deck and the views stay as they were.
void CardTabGUIControllerNew::SetSlot(int indexSlot, EquippmentSlotGUI& card) {
    EquippmentSlotGUI& slot = *EquippmentSlots.at(size_t(indexSlot));
    // Looked up before the refresh, which overwrites the slot's card. For a slot without a card in
    // the collection it is none, and nothing flies back.
    const Slot leaving = FindCollectionCard(slot.Card());
    // Both places are read before ClearCardActive puts the cards back to normal and the layout
    // moves them; the flights start from here.
    const Vec2 cardWas = card.ContentPosition(), leavingWas = slot.ContentPosition();
    ClearCardActive();
    if (!Decks::Equip(indexSlot, card.Card())) return;

    RefreshCardGUIFollowDeck(true);
    object().After(EquippmentSlotGUI::FLIGHT_SECONDS, [this] { CardLanded(); });
    // Only after the refresh does the slot show the new card and the replaced one have its place,
    // so the flights can begin.
    slot.PlayEquipFromScrollViewAnim(cardWas);
    if (leaving && leaving->object().IsActive()) leaving->PlayEquipFromScrollViewAnim(leavingWas);
}

void CardTabGUIControllerNew::SwapSlot(int index1, int index2) {
    if (isChangingDeck_ || !Decks::Swap(index1, index2)) return;
    // The views change places, not their data, so each card keeps its view. As Decks::Swap has
    // done the same in the deck, the two orders still agree.
    std::swap(EquippmentSlots[size_t(index1)], EquippmentSlots[size_t(index2)]);
    for (const int index : {index1, index2}) {
        EquippmentSlotGUI& view = *EquippmentSlots[size_t(index)];
        // Read before PlaceInSlot moves the view, as the animation starts from the old place.
        const Vec2 was = view.ContentPosition();
        PlaceInSlot(index);
        // The view being dragged is left out, so that this animation does not compete with the
        // drag.
        if (!ItemBeingDragged || &ItemBeingDragged->object() != &view.object()) view.PlaySwapAnimation(was);
    }
}

void CardTabGUIControllerNew::OnDeckPressed(int deckIndex) {
    AudioController::Instance->PlayButtonSound();
    ChangeBottomDeck(deckIndex, true);
}

void CardTabGUIControllerNew::ChangeBottomDeck(int deckIndex, bool isAnim) {
    // If Decks::Select returns false, nothing is redrawn and the selection stays.
    if (Decks::Select(deckIndex)) ChangeDeck(isAnim);
}

void CardTabGUIControllerNew::ShowDeckButtons() {
    shownDeck_ = Decks::ActiveIndex();
    // The comparison gives the alpha: 1 for the active deck, 0 for the others.
    for (size_t deck = 0; deck < DeckActiveImgs.size(); ++deck) DeckActiveImgs[deck]->SetAlpha(int(deck) == shownDeck_);
}

// Without animation the new deck is shown at once. With it the old cards fade out first, and
// DealDeck puts in the new ones only when that is over, so the change of data is not seen.
void CardTabGUIControllerNew::ChangeDeck(bool isAnim) {
    ClearCardActive();
    ShowDeckButtons();
    if (!isAnim) return RefreshCardGUIFollowDeck(false);

    const float fadeOut = 0.35f * DeckAnimTotalDuration;
    // Keeps SwapSlot and RefreshCardScrollview from touching the slots until the last card is
    // dealt; only DealDeck's final call clears it.
    isChangingDeck_ = true;
    MenuGUI().DisplayDeActiveDialog(true);
    Tween::DropAll(*CardEquipmentPnlCanvasGroup);
    CardEquipmentPnlCanvasGroup->FadeTo(0, fadeOut).Ease(Ease::Linear);
    for (const Slot& view : EquippmentSlots) view->FadeOutSlot(fadeOut);
    // A change during another one calls off the pending step, so only the newest goes on to the
    // end.
    object().CancelAfter(deckCall_);
    deckCall_ = object().After(fadeOut, [this] { DealDeck(); });
}

// From the last slot to the first.
void CardTabGUIControllerNew::DealDeck() {
    // For a DeckAnimTotalDuration of 1 the phase is 0.65, the pause 0.13 and the flight 0.52.
    const float phase = 0.65f * DeckAnimTotalDuration, pause = 0.2f * phase, flight = 0.8f * phase;
    const size_t count = EquippmentSlots.size();
    // The slots get their new cards here, before the row fades in again.
    RefreshCardGUIFollowDeck(false);
    Tween::DropAll(*CardEquipmentPnlCanvasGroup);
    CardEquipmentPnlCanvasGroup->FadeTo(1, 0.9f * phase).From(0).Ease(Ease::Linear);
    // The last of eight slots waits one pause, 0.13 in that example, and the first waits eight,
    // 1.04.
    for (size_t slot = 0; slot < count; ++slot) EquippmentSlots[slot]->DealIn(pause * float(count - slot), flight);
    // Due when the first slot, the last to start, has landed: 1.04 + 0.52 = 1.56 in the example.
    // Kept in deckCall_ as well, so that a new change can call it off.
    deckCall_ = object().After(pause * float(count) + flight, [this] {
        isChangingDeck_ = false;
        MenuGUI().DisplayDeActiveDialog(false);
    });
}
