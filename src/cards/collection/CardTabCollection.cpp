// The card tab's collection: the owned cards that are not in the deck, and behind them those not found yet.
#include <algorithm>

#include "app/audio/AudioController.h"
#include "cards/collection/CardActionBars.h"
#include "cards/collection/CardTabGUIControllerNew.h"
#include "cards/collection/EquippmentHideSlotGUI.h"
#include "cards/collection/EquippmentSlotGUI.h"
#include "cards/collection/ScrollRectCardDesk.h"
#include "cards/rules/Collection.h"
#include "design/Cards.h"
#include "engine/scene/Template.h"
#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "foundation/OutOf.h"
#include "profile/PlayerData.h"

namespace {

// One way to sort: the key of its name, and the card's method whose number decides.
struct Order {
    const char* textKey;
    int (EquippmentSlotGUI::*value)() const;
};
constexpr Order ORDERS[] = {
    // by Filter
    {"info_text_rarity", &EquippmentSlotGUI::Rarity},
    {"info_text_level", &EquippmentSlotGUI::Level},
    {"ENERGY", &EquippmentSlotGUI::CostNumber},
};
constexpr float timeToShowButton = 0.3f;  // after the collection has moved a half hidden card into sight

// "Sort: Level"
std::string Labelled(std::string_view key, std::string_view value) {
    const LocalizeService& texts = *LocalizeService::Instance;
    return texts.Join({texts.GetText(key), ":", " ", value});
}

}  // namespace

// Builds the owned cards and the deck anew and goes back to sorting by energy. Cards not found are
// only removed here; InitializeHideEquippmentScrollView has to add them afterwards.
void CardTabGUIControllerNew::InitializeEquippmentScrollView() {
    // First of all, since the bar, the waiting card and a pending call may still refer to views
    // that are destroyed below.
    ClearCardActive();
    // The scroll view lets go of its cards before they are destroyed.
    EquippedScrollview->Show({}, false);
    for (const Slot& view : std::exchange(ScrollViewSlots, {})) view->object().Destroy();
    for (const Ref<EquippmentHideSlotGUI>& view : std::exchange(HideSlots, {})) view->object().Destroy();
    // A kind that is listed twice still gets only one view.
    for (const CharacterSoldierKind& card : GetUnlockCharacterKinds())
        if (!FindCollectionCard(card)) AddCollectionCard(card);

    const Deck deck = Decks::Active();
    for (size_t slot = 0; slot < deck.size(); ++slot) {
        PlaceInSlot(int(slot));
        EquippmentSlots[slot]->AssignData(deck[slot]);
    }
    ShowDeckButtons();
    UpdateAvarageText();
    ShowFoundCounter();
    ArrangeEquippmentScrollView(Filter::ENERGY);
}

// Only adds, so HideSlots must be empty before it, or the cards would be there twice.
// InitializeEquippmentScrollView sees to that.
void CardTabGUIControllerNew::InitializeHideEquippmentScrollView() {
    for (const CharacterSoldierKind& card : CardsNotFound())
        HideSlots.push_back(CreateHideEquippmentSlotGUI(card.SoldierRace, card.SoldierClass));
    RefreshLayout(false);
}

Ref<EquippmentHideSlotGUI> CardTabGUIControllerNew::CreateHideEquippmentSlotGUI(SOLDIER_RACE soldierRace,
                                                                                SOLDIER_CLASS soldierClass) {
    const Ref<Object> made = Instantiate(hiddenCardTemplate_, &EquippedScrollview->content->object());
    made->SetName("Hidden" + std::string(NameOf(soldierClass)));
    const Ref<EquippmentHideSlotGUI> view = made->Get<EquippmentHideSlotGUI>();
    view->Initialize({soldierRace, soldierClass}, 0);
    view->SetLockCardSlot(true);
    return view;
}

// The new view is at the end of ScrollViewSlots and not yet sorted or shown; the caller has to
// call RefreshLayout.
CardTabGUIControllerNew::Slot CardTabGUIControllerNew::AddCollectionCard(const CharacterSoldierKind& card) {
    const Ref<Object> made = Instantiate(cardTemplate_, &EquippedScrollview->content->object());
    made->SetName("Card" + std::string(NameOf(card.SoldierClass)));
    const Slot view = made->Get<EquippmentSlotGUI>();
    view->AssignData(card);
    made->SetActive(false);  // until it is given a place
    ScrollViewSlots.push_back(view);
    return view;
}

// Also finds cards that are in the deck, because their views stay in ScrollViewSlots. None if the
// card is not owned.
CardTabGUIControllerNew::Slot CardTabGUIControllerNew::FindCollectionCard(const CharacterSoldierKind& card) const {
    for (const Slot& view : ScrollViewSlots)
        if (view->Card().IsSameCard(card)) return view;
    return nullptr;
}

CardTabGUIControllerNew::Slot CardTabGUIControllerNew::CollectionCardAt(Vec2 point) const {
    // Cards scrolled out of the window keep their place beyond its edge, so the window is asked
    // first; otherwise a point outside could hit them.
    if (!EquippedScrollview->rect().Contains(point)) return nullptr;
    for (const Slot& view : ScrollViewSlots)
        if (view->object().IsActive() && view->C_RectTransform->Contains(point)) return view;
    return nullptr;
}

// Sorts the views themselves, marks those in the deck and shows the rest. With 10 owned cards, 8
// of them in the deck, and 5 not found, the list gets 2 cards, then the 5 hidden ones, then
// emptyCard_, which is left out when nothing is hidden.
void CardTabGUIControllerNew::RefreshLayout(bool glide) {
    const auto value = ORDERS[size_t(currentFilter)].value;
    SortHighestFirst(ScrollViewSlots, [value](const Slot& view) { return (*view.*value)(); });
    std::vector<Ref<UiRect>> cards;
    for (const Slot& view : ScrollViewSlots) {
        // RefreshCardScrollview later compares this mark with the deck to see whether a card has
        // changed sides.
        view->IsEquippment = Decks::SlotOf(view->Card()).has_value();
        if (!view->IsEquippment) cards.push_back(view->Get<UiRect>());
    }
    for (const Ref<EquippmentHideSlotGUI>& view : HideSlots) cards.push_back(view->Get<UiRect>());
    if (!HideSlots.empty()) cards.push_back(emptyCard_);
    // Gliding is left out while the tab is not active.
    EquippedScrollview->Show(std::move(cards), glide && IsActive);
}

void CardTabGUIControllerNew::ArrangeEquippmentScrollView(Filter filter) {
    currentFilter = filter;
    SortTypeTxt->SetText(Labelled("SORT", LocalizeService::Instance->GetText(ORDERS[size_t(filter)].textKey)));
    RefreshLayout(true);
}

void CardTabGUIControllerNew::OnBtnSwitchFilter() {
    AudioController::Instance->PlayButtonSound();
    ClearCardActive();
    // Goes round: with three orders, 0 leads to 1, 1 to 2, and 2 back to 0.
    ArrangeEquippmentScrollView(Filter((size_t(currentFilter) + 1) % std::size(ORDERS)));
    ShowFirstCards();
}

void CardTabGUIControllerNew::RefreshCardGUIFollowDeck(bool glide) {
    RefreshCardEquipmentDesk();
    RefreshLayout(glide);
}

// Turns a hidden card into an owned one. Before the tab is set up, for an empty kind or for a card
// already there it does nothing, so the same card can be reported twice. A card without a hidden
// view is still added.
void CardTabGUIControllerNew::UnlockHideCardSlot(const CharacterSoldierKind& kind) {
    if (!IsInit || IsEmpty(kind) || FindCollectionCard(kind)) return;
    const auto hidden =
        std::ranges::find_if(HideSlots, [&](const auto& view) { return view->SoldierKind.IsSameCard(kind); });
    // Holds the object itself, since the iterator is of no use after the erase.
    const Ref<Object> found = hidden == HideSlots.end() ? nullptr : &(*hidden)->object();
    if (found) HideSlots.erase(hidden);

    ClearCardActive();
    const Slot view = AddCollectionCard(PlayerData::Instance->GetCard(kind.SoldierRace, kind.SoldierClass));
    RefreshLayout(true);
    // Only now, after RefreshLayout has given the scroll view a list without it.
    if (found) found->Destroy();
    ShowFoundCounter();
    EquippedScrollview->Reveal(*view->Get<UiRect>(), 0);
    if (!IsActive) return;
    // A card that is in the deck has no place in the collection and stays inactive, so it has
    // nothing to move in.
    if (view->object().IsActive()) view->MoveIn();
    DisplayNewUnitCards(true);
}

void CardTabGUIControllerNew::ShowFoundCounter() {
    const auto all = int64_t(ALL_AVAILABLE_CHARACTER_CARDS::CHARACTERS.size());
    // Counts the cards in the deck too, since ScrollViewSlots holds all owned ones.
    FoundsCardText->SetText(Labelled("FOUND", OutOf(int64_t(ScrollViewSlots.size()), all)));
}

// Fetches each card's present data and gives it to the views that differ. The layout follows once
// at the end, as a new level can change the order, and sorting within the loop would move the
// views being walked through.
void CardTabGUIControllerNew::RefreshCardCollectionGui() {
    bool hasChanged = false;
    for (const Slot& view : ScrollViewSlots) {
        const CharacterSoldierKind card =
            PlayerData::Instance->GetCard(view->Card().SoldierRace, view->Card().SoldierClass);
        if (card == view->Card()) continue;
        view->AssignData(card);
        hasChanged = true;
    }
    if (hasChanged) RefreshLayout(true);
}

// Brings the tab in line with a deck that may have changed elsewhere. During an animated change it
// does nothing, because DealDeck refreshes cards and layout itself.
void CardTabGUIControllerNew::RefreshCardScrollview() {
    if (!IsInit || isChangingDeck_) return;
    for (const Ref<EquippmentHideSlotGUI>& view : HideSlots) view->UpdateInfo();
    const auto isMisplaced = [](const Slot& view) {
        // The mark is from the last layout. A card taken out of the deck since then is still
        // marked, but has no slot any more, and so is misplaced.
        return view->IsEquippment != Decks::SlotOf(view->Card()).has_value();
    };
    // Another deck or a misplaced card needs slots and layout redone, without animation. Otherwise
    // it is enough to compare the slots.
    if (shownDeck_ != Decks::ActiveIndex() || std::ranges::any_of(ScrollViewSlots, isMisplaced))
        ChangeDeck(false);
    else
        RefreshCardEquipmentDesk();
}

// A card in the deck has two views, one in its slot and one kept inactive in the collection. Both
// get the skin, as does a hidden card.
void CardTabGUIControllerNew::RefreshSkinSlot(const CharacterSoldierKind& kind) {
    if (const Slot view = FindCollectionCard(kind)) view->ChangeSkin(kind.SoldierSkinType);
    for (const Slot& view : EquippmentSlots)
        if (view->Card().IsSameCard(kind)) view->ChangeSkin(kind.SoldierSkinType);
    for (const Ref<EquippmentHideSlotGUI>& view : HideSlots)
        if (view->SoldierKind.IsSameCard(kind)) view->ChangeSkin(kind.SoldierSkinType);
}

void CardTabGUIControllerNew::OpenCollectionBar(EquippmentSlotGUI& card) {
    EquippedScrollview->Stop();
    // False means that nothing had to move, so the bar opens at once. Otherwise the movement takes
    // 0.25 seconds and the bar follows at 0.3, when the card is at rest.
    if (!EquippedScrollview->Reveal(*card.C_RectTransform, timeToShowButton - 0.05f))
        return CollectionPanelScript->ShowBoardButton(card);
    // Kept in barCall_ so that ClearCardActive can call it off. The card is held by a reference
    // that is checked, as it may be gone or out of sight by then.
    barCall_ = object().After(timeToShowButton, [this, chosen = Slot(&card)] {
        if (chosen && chosen->object().IsActive()) CollectionPanelScript->ShowBoardButton(*chosen);
    });
}

// What is lifted out of the collection would not stay within its window. The spring at its ends does not count.
void CardTabGUIControllerNew::ListenerMethod(Vec2 position) {
    constexpr float NEAR_AN_END = 0.005f;
    const float way = std::abs(position.x);
    // Ignored are positions within 0.005 of 0, on both sides, and those from 1 to just under
    // 1.005. So -0.003 and 1.002 leave the chosen card alone, while 0.5 ends the choice.
    if (way < NEAR_AN_END || (way >= 1 && way < 1 + NEAR_AN_END)) return;
    if (CollectionPanelScript->EquipmentSlot_ || waiting_) ClearCardActive();
}

void CardTabGUIControllerNew::ShowFirstCards() {
    // With all owned cards in the deck and none hidden, the list is empty and has no front.
    if (!EquippedScrollview->Shown().empty()) EquippedScrollview->Reveal(*EquippedScrollview->Shown().front(), 0.4f);
}

void CardTabGUIControllerNew::BtnCardCollectionAction() {
    AudioController::Instance->PlayButtonSound();
    ClearCardActive();
    ShowFirstCards();
}

void CardTabGUIControllerNew::BtnCardBeFoundAction() {
    AudioController::Instance->PlayButtonSound();
    ClearCardActive();
    EquippedScrollview->Reveal(*emptyCard_, 0.4f);
}

void CardTabGUIControllerNew::OnEnableScroll() {
    EquippedScrollview->horizontal = true;
    EquippedScrollview->SetHintsShown(true);
}

// The counterpart of OnEnableScroll: the hints go along with the scrolling, so none is shown while
// the list cannot move.
void CardTabGUIControllerNew::OnDisableScroll() {
    EquippedScrollview->horizontal = false;
    EquippedScrollview->SetHintsShown(false);
}
