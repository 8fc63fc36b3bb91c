/*
 * Runs the card page from creation to closing. Initialize builds the collection and the cards
 * still to be found over several frames; after that FollowProfile compares the views with the
 * profile on each update while the page is open. IsInit, IsActive and isChangingDeck_ hold that
 * work back while the views are not in a state to be compared. Badges are given out on opening, or
 * at the end of the build if the page was opened too early, from lists of marked cards that the
 * profile keeps.
 */
#include "cards/collection/CardTabGUIControllerNew.h"

#include <algorithm>

#include "cards/collection/CardActionBars.h"
#include "cards/collection/EquippmentHideSlotGUI.h"
#include "cards/collection/EquippmentSlotGUI.h"
#include "cards/collection/ScrollRectCardDesk.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/MenuLesson.h"
#include "profile/PlayerData.h"
#include "save/StoredCard.h"

REGISTER_COMPONENT(CardTabGUIControllerNew);

void CardTabGUIControllerNew::Describe(Fields& f) {
    TabGUI::Describe(f);
    f("EquippmentSlots", EquippmentSlots, Needed);
    f("BottomEquipmentCardPnl", BottomEquipmentCardPnl, Needed);
    f("DeckActiveImgs", DeckActiveImgs, Needed);
    f("DeckAnimTotalDuration", DeckAnimTotalDuration);
    f("AverageTxt", AverageTxt, Needed);
    f("EquippedScrollview", EquippedScrollview, Needed);
    f("CardEquipmentPnlCanvasGroup", CardEquipmentPnlCanvasGroup, Needed);
    f("cardTemplate", cardTemplate_, Needed);
    f("hiddenCardTemplate", hiddenCardTemplate_, Needed);
    f("emptyCard", emptyCard_, Needed);
    f("FoundsCardText", FoundsCardText, Needed);
    f("SortTypeTxt", SortTypeTxt, Needed);
    f("SelectCardToBeReplaced", SelectCardToBeReplaced, Needed);
    f("CollectionPanelScript", CollectionPanelScript, Needed);
    f("EquipmentPanelScript", EquipmentPanelScript, Needed);
    // The buttons count from 1, the decks from 0: the third button asks for deck 2.
    f.Operation("OnDeck1Pressed", [this] { OnDeckPressed(0); });
    f.Operation("OnDeck2Pressed", [this] { OnDeckPressed(1); });
    f.Operation("OnDeck3Pressed", [this] { OnDeckPressed(2); });
    f.Operation("OnBtnSwitchFilter", [this] { OnBtnSwitchFilter(); });
    f.Operation("OnBtnRarityFilter", [this] { ArrangeEquippmentScrollView(Filter::RARITY); });
    f.Operation("OnBtnLevelFilter", [this] { ArrangeEquippmentScrollView(Filter::LEVEL); });
    f.Operation("OnBtnEnergyFilter", [this] { ArrangeEquippmentScrollView(Filter::ENERGY); });
    f.Operation("BtnCardCollectionAction", [this] { BtnCardCollectionAction(); });
    f.Operation("BtnCardBeFoundAction", [this] { BtnCardBeFoundAction(); });
    // The check sits on the button alone. Calls from code, such as those in Close and OnBackKey,
    // clear the page even while scrolling is off.
    f.Operation("ClearCardActive", [this] {
        if (EquippedScrollview->IsEnabled()) ClearCardActive();  // not while a lesson points at a card
    });
}

void CardTabGUIControllerNew::Created() {
    TabGUI::Created();
    Instance = this;
    EquippedScrollview->changed.Add(this, &CardTabGUIControllerNew::ListenerMethod);
    // Taking hold of the collection to scroll it also closes an open bar and ends the wait for a
    // slot.
    EquippedScrollview->grabbed.Add(this, &CardTabGUIControllerNew::ClearCardActive);
}

void CardTabGUIControllerNew::Initialize() {
    // Falls before anything is rebuilt, so that Open and FollowProfile keep away from half-made
    // lists.
    IsInit = false;
    object().SetActive(true);
    TabGUI::Initialize();
    // A second call may come while the first build still waits for a frame; without the stop, both
    // would fill the same lists.
    initializing_.Stop();
    initializing_ = StartRoutine(*this, InitializeRoutine());
}

// The two lists are built in different frames, which spreads their cost. IsInit rises only when
// both stand, and CheckTabGUIInit is called after that, so it finds this page ready.
Routine CardTabGUIControllerNew::InitializeRoutine() {
    co_await NextFrame{};
    InitializeEquippmentScrollView();
    co_await NextFrame{};
    InitializeHideEquippmentScrollView();
    IsInit = true;
    // Open returns early while IsInit is false, so a page opened during the build gets its badges
    // here.
    if (IsActive) {
        DisplayNewUnitEffect(true);
        RefreshEquippmentNewLabel();
    }
    if (MenuController::Instance) MenuController::Instance->CheckTabGUIInit();
}

void CardTabGUIControllerNew::Open(const Callback& callback, bool isAnim) {
    TabGUI::Open(callback, isAnim);
    if (!IsInit) return;
    // The views catch up before the badges are given out, because a badge can only go to a card
    // whose view is found.
    FollowProfile();
    DisplayNewUnitEffect(true);
    RefreshEquippmentNewLabel();
}

void CardTabGUIControllerNew::Close(const Callback& callback, bool isAnim) {
    ClearCardActive();
    TabGUI::Close(callback, isAnim);
    // The flag is read and lowered in one step, so a second Close does not process the same gain
    // again.
    if (std::exchange(MenuGUI().IsNeedSynData, false)) MenuController::Instance->ProcessGainXP();
}

// The key is used up only if there was something to put away: a waiting card, a carried one or an
// open bar. While a lesson leads, the answer is false and the page stays as it is.
bool CardTabGUIControllerNew::OnBackKey() {
    const bool isOpen =
        waiting_ || ItemBeingDragged || CollectionPanelScript->EquipmentSlot_ || EquipmentPanelScript->EquipmentSlot_;
    if (!isOpen || MenuLesson::Instance->IsLeading()) return false;
    ClearCardActive();
    return true;
}

int CardTabGUIControllerNew::CountEquippmentUpgradableCard() const {
    return PlayerData::Instance->CountAllUpgradableCard();
}

// Only what differs is drawn anew: a frame without news costs a few comparisons.
void CardTabGUIControllerNew::FollowProfile() {
    if (!IsInit || !IsActive || isChangingDeck_) return;
    if (!ShowsOnlyOwnedCards()) {  // another profile has taken this one's place
        InitializeEquippmentScrollView();
        InitializeHideEquippmentScrollView();
    }
    // Goes through the whole list, not only the news, so UnlockHideCardSlot is also called for
    // cards found long ago.
    for (const PlayerData::StoredCard& stored : PlayerData::Instance->PlayerDataFile->equippedskintypes())
        UnlockHideCardSlot(ReadCard(stored));
    RefreshCardCollectionGui();
    RefreshCardScrollview();
}

// Looks in one direction only: a view whose card the profile lacks. An owned card without a view
// does not count here, and an empty list passes.
bool CardTabGUIControllerNew::ShowsOnlyOwnedCards() const {
    return std::ranges::all_of(ScrollViewSlots,
                               [](const Slot& view) { return PlayerData::Instance->IsUnlockCard(view->Card()); });
}

void CardTabGUIControllerNew::DisplayNewUnitCards(bool isShow) {
    const auto marked = PlayerData::Instance->PlayerDataFile->newunits();  // a copy: stopping shortens the list
    for (const PlayerData::StoredCard& stored : marked)
        if (const Slot view = FindCollectionCard(ReadCard(stored)))
            isShow ? view->ShowNewCardEffect() : view->StopNewCardEffect();
}

// New cards come first, since a view that already shows the new badge refuses the upgrade badge.
void CardTabGUIControllerNew::DisplayNewUnitEffect(bool isShow) {
    DisplayNewUnitCards(isShow);
    const auto marked = PlayerData::Instance->PlayerDataFile->newupgradableunits();
    for (const PlayerData::StoredCard& stored : marked) {
        const CharacterSoldierKind card = ReadCard(stored);
        if (IsEmpty(card)) continue;
        // A card in slot 0 gives an optional that holds 0, which still counts as found and leads
        // to EquippmentSlots[0]. Only a card outside the deck is looked up in the collection.
        const std::optional<int> slot = Decks::SlotOf(card);
        if (const Slot view = slot ? EquippmentSlots[size_t(*slot)] : FindCollectionCard(card))
            isShow ? view->ShowNewUpgradableCardEffect() : view->StopNewUpgradableCardEffect();
    }
}
