/*
 * Deals one side's cards into a hand and a waiting row, and exchanges a played card for the front
 * waiting one. The calls go Initialize, AddNewSlot for each card, RandomCardToSlots and then, if
 * wanted, DealOut. The row keeps real cards ahead of empty ones, so its front tells what comes
 * next, and SetNextSlot copies that into the preview. A deploy ends in SetOnDeploySuccess, which
 * passes the pending card to SwapCard. Titan cards enter at the front of the row and turn empty
 * once they are swapped out.
 */
#include "battle/hud/GUISlotManager.h"

#include <algorithm>

#include "app/audio/AudioController.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/client/SpawnController.h"
#include "battle/hud/BattleLesson.h"
#include "battle/hud/GUIController.h"
#include "battle/hud/ReplayBattleController.h"
#include "battle/hud/TitanCardEffectController.h"
#include "battle/units/TitanSpawnController.h"
#include "design/DesignHelper.h"
#include "engine/core/Random.h"
#include "engine/scene/Template.h"
#include "foundation/PlayerSceneData.h"

REGISTER_COMPONENT(GUISlotManager);

constexpr float EFFECT_ENDS_AFTER = 0.1f;

static size_t HandSize() {
    return size_t(PLAYER_SCENE_DATA::GAME_PLAY_DECK_CARD_NUM);
}

// Places behind the hand. A deck of 8, a hand of 4 and 2 titan slots would give 8 - 4 + 2 = 6;
// places without a real card are filled with empty ones.
static size_t WaitingSize() {
    const int titans = PLAYER_SCENE_DATA::IS_PLAY_TITAN_TYPE_B ? PLAYER_SCENE_DATA::TITAN_TYPE_B_MAX_SLOT : 0;
    return size_t(PLAYER_SCENE_DATA::DECK_MAX_CARD - PLAYER_SCENE_DATA::GAME_PLAY_DECK_CARD_NUM + titans);
}

void GUISlotManager::Describe(Fields& f) {
    f("mainPanel", mainPanel_);
    f("upgradePanel", upgradePanel_);
    f("titanCardShow", titanCardShow_);
    f("waiting", waitingPanel_, Needed);
    f("places", places_, Needed);
    f("next", nextSlot_);
    f("card", slotTemplate_, Needed);
    f("titanCardEffect", titanCardEffect_);
}

void GUISlotManager::Initialize(std::string_view clientID, Ref<GUIStaminaType2> bar) {
    ClientID = clientID;
    energyBar = bar;
    slotInfos_.clear();
    CurrentSlots.clear();
    WaittingSlots.clear();
    ClearSlotEquipment();
}

// ---- the deal ----

// A replay's hand holds each card by the time it is played.
void GUISlotManager::ArrangeAsPlayed() {
    // The sort key is the card's index among the first plays; a class that was not played gets
    // played.size() and goes to the end. Plays B, A and cards A, C, B give the keys 1, 2, 0, so
    // the order becomes B, A, C. Unplayed cards stay as they were added.
    const std::vector<SOLDIER_CLASS> played = ReplayBattleController::Instance->FirstPlays(ClientID);
    std::ranges::stable_sort(slotInfos_, {}, [&](const GUISlotInfo& card) {
        return std::ranges::find(played, card.SoldierClass) - played.begin();
    });
}

// Draws until nothing is left to deal: real cards fill the hand first, later ones and the empty
// ones go to the row. A replay or a lesson takes the front card each time, which keeps the order.
void GUISlotManager::RandomCardToSlots() {
    const bool isReplay = ReplayBattleController::Instance && GUIController::Instance->IsWatchOnly();
    if (isReplay) ArrangeAsPlayed();
    const bool isInOrder = isReplay || Game().Setup.IsLesson();
    while (!slotInfos_.empty()) {
        const size_t pick = isInOrder ? 0 : size_t(Random::Shared().Int(0, int(slotInfos_.size())));
        const GUISlotInfo info = slotInfos_[pick];
        const bool isInHand = CurrentSlots.size() < HandSize() && info.SoldierClass != SOLDIER_CLASS::NoneClass;
        slotInfos_.erase(slotInfos_.begin() + ptrdiff_t(pick));
        if (!isInHand && WaittingSlots.size() == WaitingSize()) continue;  // empty places of a small deck
        std::vector<Ref<GUISlot>>& row = isInHand ? CurrentSlots : WaittingSlots;
        // The parent is picked before push_back, so CurrentSlots.size() is still the new card's
        // index: the first card goes to places_[0]. places_ needs an entry for each card of the
        // hand.
        row.push_back(CreateCard(isInHand ? places_[CurrentSlots.size()] : waitingPanel_, info));
    }
    while (WaittingSlots.size() < WaitingSize()) WaittingSlots.push_back(CreateCard(waitingPanel_, {}));
    // Empty cards may have been drawn before real ones, and the preview reads the front, so the
    // sorting comes first.
    SortWaitingList();
    SetNextSlot();
}

// One by one, while the start screen goes: the last one lies there when the fight begins.
void GUISlotManager::DealOut() {
    // Four cards appear 4.05, 4.35, 4.65 and 4.95 seconds after the call.
    constexpr float FIRST = 4.05f, NEXT = 0.3f, VOLUME = 0.5f;
    for (size_t i = 0; i < CurrentSlots.size(); ++i) {
        const Ref<GUISlot> card = CurrentSlots[i];
        card->object().SetActive(false);
        object().After(FIRST + NEXT * float(i), [this, card] {
            if (!card) return;
            card->object().SetActive(true);
            if (!nextSlot_) return;
            card->ComeFrom(nextSlot_->transform().Position().xy());
            AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_TAP_ON_BUTTON_SELECT_CARD, VOLUME);
        });
    }
}

Ref<GUISlot> GUISlotManager::CreateCard(Ref<UiRect> parent, const GUISlotInfo& info) {
    const Ref<GUISlot> card = Instantiate(slotTemplate_, &parent->object())->Get<GUISlot>();
    card->Initialize(info, this);
    card->ShowCard(false);
    if (!GameManagerController::GetIsHome(ClientID)) card->EnlargePrice();
    return card;
}

// ---- every frame, levels ----

void GUISlotManager::UpdateGUISlot(float updateTime, float currentStamina) {
    // A swap replaces an entry of CurrentSlots but leaves the size alone, so walking by index
    // stays valid.
    for (size_t i = 0; i < CurrentSlots.size(); ++i) CurrentSlots[i]->UpdateSlot(updateTime, currentStamina);
    for (size_t i = 0; i < CurrentSlots.size(); ++i) CurrentSlots[i]->TakeWaitingTouch();
}

void GUISlotManager::Upgrade(int level) {
    for (const std::vector<Ref<GUISlot>>& row : {CurrentSlots, WaittingSlots})
        for (const Ref<GUISlot>& card : row) card->Upgrade(level);
}

void GUISlotManager::ResetSlots() {
    constexpr float BELOW_THE_SCREEN = 360, SECONDS = 0.6f;
    for (const Ref<GUISlot>& card : CurrentSlots) card->Reset();
    for (const Ref<UiRect>& panel : {Get<UiRect>(), upgradePanel_})
        if (panel) panel->MoveTo(panel->AnchoredPosition() - Vec2{0, BELOW_THE_SCREEN}, SECONDS).Ease(Ease::InCubic);
}

// ---- selection ----

void GUISlotManager::SetSlotEquippment(const GUISlot& card, bool isHasInput, bool isActive) {
    // Another class ends the placement of the one selected before, even when isActive is false.
    // The same class again leaves it running.
    const GUISlotInfo& info = card.Info();
    if (selected_.soldierClass != SOLDIER_CLASS::NoneClass && selected_.soldierClass != info.SoldierClass)
        Game().Spawner_GC->EndSpawn(true);
    if (!isActive) return;
    selected_ = {info.SoldierRace, info.SoldierClass};
    Game().Client_GC->CreateSelectTeamCharacter(info.SoldierRace, info.SoldierClass, info.Cost, info.Level,
                                                info.CardUpgradeLevel, isHasInput);
}

void GUISlotManager::UpdateActiveDeploySlot(const GUISlot& card) {
    const Selection selected = selected_;
    for (const Ref<GUISlot>& other : CurrentSlots)
        if (other.get() != &card) other->SetActiveDeploySlot(false, true);
    selected_ = selected;  // lowering the others has forgotten it
}

// ---- a card was played ----

void GUISlotManager::SetOnDeploySuccess(bool isSuccess) {
    // Forgotten before the swap and after a failure too, so one pending card gets one answer; a
    // second answer without a new SetSwapCard does nothing.
    const Ref<GUISlot> card = pendingSwapCard_;
    pendingSwapCard_ = nullptr;
    if (card && isSuccess) SwapCard(*card);
}

void GUISlotManager::SetOnDeploySuccessBOT(SOLDIER_CLASS soldierClass) {
    const auto card =
        std::ranges::find(CurrentSlots, soldierClass, [](const Ref<GUISlot>& one) { return one->Info().SoldierClass; });
    if (card != CurrentSlots.end()) pendingSwapCard_ = *card;
    SetOnDeploySuccess(true);
}

void GUISlotManager::SwapCard(GUISlot& card) {
    // Stays valid to the end of the swap, because only the waiting row grows and shrinks below.
    const auto place = std::ranges::find(CurrentSlots, &card);
    if (place == CurrentSlots.end()) return;
    // The row is sorted, so an empty front means that no real card waits. The played card then
    // keeps its place in the hand.
    if (WaittingSlots.front()->IsEmpty()) return card.OnSwapCardDone();

    // With the hand A B C D and the row E F G, playing B leaves the row F G B, and E takes B's
    // place.
    const Ref<GUISlot> next = AddSlotToWaittingListFILO(&card);
    // A titan comes once; its card is empty from now on.
    if (card.Info().SoldierRace == SOLDIER_RACE::Titan) {
        // It went into the row as a real card. Emptied there, it has to be sorted behind the real
        // ones again, and the preview must not go on showing it.
        card.Initialize({}, this);
        SortWaitingList();
        SetNextSlot();
    }
    const UiRect& holder = *places_[size_t(place - CurrentSlots.begin())];
    card.object().SetParent(&waitingPanel_->object());
    card.OnSwapCardDone();
    *place = next;
    next->object().SetParent(&holder.object());
    next->OnSwapCardDone();
    if (nextSlot_) next->ComeFrom(nextSlot_->transform().Position().xy());
}

// ---- the waiting row ----

void GUISlotManager::SortWaitingList() {
    std::stable_partition(WaittingSlots.begin(), WaittingSlots.end(),
                          [](const Ref<GUISlot>& card) { return !card->IsEmpty(); });
}

// Works as a queue whatever its name says: the front leaves, the played card joins behind the real
// ones. From E, empty, empty the return of B makes B, empty, empty.
Ref<GUISlot> GUISlotManager::AddSlotToWaittingListFILO(Ref<GUISlot> card) {
    const Ref<GUISlot> front = WaittingSlots.front();
    WaittingSlots.erase(WaittingSlots.begin());
    WaittingSlots.push_back(card);
    SortWaitingList();
    SetNextSlot();
    return front;
}

void GUISlotManager::AddSlotToWaittingListAtFirst(Ref<GUISlot> card) {
    // Brings an empty card, if there is one, to the back, where the check below looks. The row
    // must not be without cards.
    SortWaitingList();
    // It takes the place of an empty card; with more titans unplayed than there are such, the row grows.
    if (WaittingSlots.back()->IsEmpty()) {
        WaittingSlots.back()->object().Destroy();
        WaittingSlots.pop_back();
    }
    WaittingSlots.insert(WaittingSlots.begin(), card);
}

// The preview holds a copy of the front card's info, so a change at the front shows only after
// this call.
void GUISlotManager::SetNextSlot() {
    if (nextSlot_ && !WaittingSlots.empty()) nextSlot_->ChangeInfo(WaittingSlots.front()->Info());
}

void GUISlotManager::ShowNextSlot(bool isShow) {
    if (nextSlot_) nextSlot_->SetActiveCard(isShow, true);
}

// ---- lessons ----

Ref<GUISlot> GUISlotManager::GetTutCard() const {
    const SOLDIER_CLASS wanted =
        BattleLesson::Current ? BattleLesson::Current->DeployTutClass() : SOLDIER_CLASS::NoneClass;
    for (const Ref<GUISlot>& card : CurrentSlots)
        if (card->Info().SoldierClass == wanted) return card;
    // Without a lesson, or while the wanted class is not in the hand, the first card stands in.
    return CurrentSlots.front();
}

void GUISlotManager::HighlightCardForTutorial(bool isShow) {
    const Ref<GUISlot> wanted = GetTutCard();
    for (const Ref<GUISlot>& card : CurrentSlots) card->SetTutorialHighlight(isShow, isShow && card == wanted);
}

// ---- titans ----

void GUISlotManager::AddTitanCardSlot(const ClientKingdom& kingdom, int level) {
    // Before the deal the row has no cards, and inserting the titan reads its back.
    if (!object().IsActive() || WaittingSlots.empty()) return;
    const SOLDIER_CLASS titanClass = TitanSpawnController::GetTitanSoldierClass(kingdom.MiniMap, level);
    GUISlotInfo info{.SoldierRace = SOLDIER_RACE::Titan, .SoldierClass = titanClass, .Level = level};
    info.Cost =
        DesignHelper::GetDesignSoldierData({.SoldierRace = info.SoldierRace, .SoldierClass = titanClass}, level).Cost;
    // The titan is next in the row from here on, even while the effect still runs and the preview
    // has not been renewed.
    AddSlotToWaittingListAtFirst(CreateCard(waitingPanel_, info));
    if (GUIController::Instance->IsWatchOnly())
        SetNextSlot();
    else
        AddTitanCardEffect(titanClass);
}

void GUISlotManager::AddTitanCardEffect(SOLDIER_CLASS titanClass) {
    RemoveTitanCardEffect();
    // With no effect to play or no preview to fly to, the preview changes at once.
    if (titanCardEffect_ == nullptr || !nextSlot_) return SetNextSlot();
    currentCardEffect_ = Instantiate(titanCardEffect_, &mainPanel_->object())->Get<TitanCardEffectController>();
    currentCardEffect_->Initialized(titanClass, this);
    const auto place = [](const Component& part) { return part.transform().Position().xy(); };
    currentCardEffect_->StartEffect(place(*upgradePanel_), place(*titanCardShow_), place(*nextSlot_));
}

void GUISlotManager::RemoveTitanCardEffect() {
    if (currentCardEffect_) currentCardEffect_->DestroyVellGameObject(EFFECT_ENDS_AFTER);
    currentCardEffect_ = nullptr;
}

void GUISlotManager::OnTitanCardEffectDone() {
    SetNextSlot();
    RemoveTitanCardEffect();
}

// ---- questions ----

Ref<GUISlot> GUISlotManager::FindRandomSlot() const {
    // Int leaves out its upper bound, as the deal relies on too: for 4 cards this gives 0 to 2.
    return CurrentSlots[size_t(Random::Shared().Int(0, int(CurrentSlots.size()) - 1))];
}

Ref<GUISlot> GUISlotManager::FindSmallestCostSlot() const {
    if (CurrentSlots.empty()) return nullptr;
    return std::ranges::min(CurrentSlots, {}, [](const Ref<GUISlot>& card) { return card->Info().Cost; });
}

// One entry for each card: repeated skins stay in, and so do those of empty cards.
std::vector<SOLDIER_SKIN_TYPE> GUISlotManager::GetAllSkinFromSlot() const {
    std::vector<SOLDIER_SKIN_TYPE> skins;
    for (const std::vector<Ref<GUISlot>>* row : {&CurrentSlots, &WaittingSlots})
        for (const Ref<GUISlot>& card : *row) skins.push_back(card->Info().SoldierSkinType);
    return skins;
}
