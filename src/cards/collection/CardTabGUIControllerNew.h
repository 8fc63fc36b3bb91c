// The menu's page of cards: the active deck above, the collection below. It owns no cards. Decks.h changes the deck, at
// once, and the views catch up; whatever else happens to the profile's cards is noticed while the page is open.
#pragma once

#include <vector>

#include "cards/rules/Decks.h"
#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "menu/tabs/TabGUI.h"

class CollectionPanel;
class DragHandelerCollection;
class EquipmentPanel;
class EquippmentHideSlotGUI;
class EquippmentSlotGUI;
class Image;
class Label;
class ScrollRectCardDesk;

class CardTabGUIControllerNew : public TabGUI {
public:
    static inline Ref<CardTabGUIControllerNew> Instance;
    enum class Filter { RARITY = 0, LEVEL = 1, ENERGY = 2 };
    using Slot = Ref<EquippmentSlotGUI>;

    std::vector<Slot> EquippmentSlots;  // the deck, slot by slot
    std::vector<Slot> ScrollViewSlots;  // every owned card, as last sorted; those of the deck are not shown
    std::vector<Ref<EquippmentHideSlotGUI>> HideSlots;
    Ref<ScrollRectCardDesk> EquippedScrollview;
    Ref<CollectionPanel> CollectionPanelScript;
    Ref<EquipmentPanel> EquipmentPanelScript;
    Ref<DragHandelerCollection> ItemBeingDragged;

    void Describe(Fields& f) override;
    void Created() override;
    void Update(float) override { FollowProfile(); }
    void Initialize() override;
    void Open(const Callback& callback, bool isAnim) override;
    void Close(const Callback& callback, bool isAnim) override;
    int BadgeNumber() const override { return CountEquippmentUpgradableCard(); }
    bool AllowsSwipe() const override { return !ItemBeingDragged; }
    bool OnBackKey() override;

    int CountEquippmentUpgradableCard() const;
    void DisplayNewUnitCards(bool isShow);
    void DisplayNewUnitEffect(bool isShow);  // the same, and the cards that have become upgradable

    // The deck: CardTabDeck.cpp.
    static Deck EquippedCharacters() { return Decks::Active(); }
    static int SelectedDeckIndex() { return Decks::ActiveIndex(); }
    static bool IsInDeckTable(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass);
    void RefreshCardEquipmentDesk();
    void Use(EquippmentSlotGUI& card);  // into the first empty slot; in a full deck it waits to be given one
    Slot CardWaitingForSlot() const { return waiting_; }
    void SetSlot(int indexSlot, EquippmentSlotGUI& card);
    void SwapSlot(int index1, int index2);
    void OnDeckPressed(int deckIndex);
    void ChangeBottomDeck(int deckIndex, bool isAnim);
    bool IsChangingDeck() const { return isChangingDeck_; }
    void ClearCardActive();  // no bar is open, no card waits or is carried
    Slot DeckCardAt(Vec2 point) const;

    // The collection: CardTabCollection.cpp.
    void ArrangeEquippmentScrollView(Filter filter);
    void OnBtnSwitchFilter();
    void UnlockHideCardSlot(const CharacterSoldierKind& kind);
    void RefreshCardCollectionGui();
    void RefreshCardScrollview();
    void RefreshSkinSlot(const CharacterSoldierKind& kind);
    void OpenCollectionBar(EquippmentSlotGUI& card);
    void BtnCardCollectionAction();
    void BtnCardBeFoundAction();
    void OnEnableScroll();
    void OnDisableScroll();
    Slot CollectionCardAt(Vec2 point) const;

    // For the lessons: CardTabLessons.cpp.
    enum class Lesson { Upgrade, GoldenSkin };
    Event<> NewLabelsRefreshed;  // the moment to choose a card
    Event<> CardLanded;          // in the deck, after its flight
    void RefreshEquippmentNewLabel();
    Slot PointAtCollectionCard(
        Lesson lesson);  // brings it into sight and holds the collection still. None: ask the deck
    Slot RefreshCardEquipmentDeskTutorial(Lesson lesson) const;

private:
    Routine InitializeRoutine();
    void FollowProfile();
    bool ShowsOnlyOwnedCards() const;

    void PlaceInSlot(int index);
    void ShowDeckButtons();
    void UpdateAvarageText();
    void ChangeDeck(bool isAnim);
    void DealDeck();
    void WaitForSlot(EquippmentSlotGUI& card);

    void InitializeEquippmentScrollView();
    void InitializeHideEquippmentScrollView();
    Ref<EquippmentHideSlotGUI> CreateHideEquippmentSlotGUI(SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass);
    Slot AddCollectionCard(const CharacterSoldierKind& card);
    Slot FindCollectionCard(const CharacterSoldierKind& card) const;
    void RefreshCardGUIFollowDeck(bool glide);
    void RefreshLayout(bool glide);
    void ShowFoundCounter();
    void ShowFirstCards();
    void ListenerMethod(Vec2 position);

    const Template *cardTemplate_ = nullptr, *hiddenCardTemplate_ = nullptr;
    Ref<UiRect> BottomEquipmentCardPnl, SelectCardToBeReplaced, emptyCard_;
    Ref<Group> CardEquipmentPnlCanvasGroup;
    std::vector<Ref<Image>> DeckActiveImgs;
    Ref<Label> AverageTxt, FoundsCardText, SortTypeTxt;
    float DeckAnimTotalDuration = 0.4f;

    Filter currentFilter = Filter::LEVEL;
    Slot waiting_;
    RoutineHandle initializing_;
    uint32_t barCall_ = 0, deckCall_ = 0;
    int shownDeck_ = 0;
    bool isChangingDeck_ = false;
};
