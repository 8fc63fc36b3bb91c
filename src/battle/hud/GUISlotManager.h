// The hand of one side: four cards to play, the others waiting behind them in a row, and a preview of the next one.
#pragma once

#include <string>
#include <vector>

#include "battle/hud/GUISlot.h"

class ClientKingdom;
class GUIStaminaType2;
class TitanCardEffectController;

class GUISlotManager : public VellGameObject {
public:
    std::string ClientID;
    Ref<GUIStaminaType2> energyBar;           // what its cards are paid from; none for the other side
    std::vector<Ref<GUISlot>> CurrentSlots;   // in the hand
    std::vector<Ref<GUISlot>> WaittingSlots;  // the front one comes next; empty cards stand at the end

    void Initialize(std::string_view clientID, Ref<GUIStaminaType2> bar);
    void AddNewSlot(const GUISlotInfo& info) { slotInfos_.push_back(info); }
    void RandomCardToSlots();  // deals what was added
    void DealOut();            // shows the hand card by card
    void UpdateGUISlot(float updateTime, float currentStamina);
    void Upgrade(int level);
    void AddTitanCardSlot(const ClientKingdom& kingdom, int level);  // it comes next, once
    void ResetSlots();  // at the end of the battle: the last look is for the field

    // A card is selected. With isActive its squad's placement begins.
    void SetSlotEquippment(const GUISlot& card, bool isHasInput, bool isActive);
    void UpdateActiveDeploySlot(const GUISlot& card);  // lowers all others
    void ClearSlotEquipment() { selected_ = {}; }

    // The card whose placement ends now; the answer exchanges it within the same call.
    void SetSwapCard(Ref<GUISlot> card) { pendingSwapCard_ = card; }
    void SetOnDeploySuccess(bool isSuccess);

    void SetOnDeploySuccessBOT(SOLDIER_CLASS soldierClass);  // of a deploy that no finger has made

    void ShowNextSlot(bool isShow);
    void HighlightCardForTutorial(bool isShow);  // the one that the lesson wants; the others don't glow
    Ref<GUISlot> GetTutCard() const;
    void OnTitanCardEffectDone();

    Ref<GUISlot> FindRandomSlot() const;                        // in the hand, but never its last one
    Ref<GUISlot> FindSmallestCostSlot() const;                  // in the hand; the first of equal ones
    std::vector<SOLDIER_SKIN_TYPE> GetAllSkinFromSlot() const;  // the hand, then the waiting row

    void Describe(Fields& f) override;

private:
    void ArrangeAsPlayed();
    Ref<GUISlot> CreateCard(Ref<UiRect> parent, const GUISlotInfo& info);
    void SwapCard(GUISlot& card);
    Ref<GUISlot> AddSlotToWaittingListFILO(Ref<GUISlot> card);
    void AddSlotToWaittingListAtFirst(Ref<GUISlot> card);
    void SortWaitingList();
    void SetNextSlot();
    void AddTitanCardEffect(SOLDIER_CLASS titanClass);
    void RemoveTitanCardEffect();

    Ref<UiRect> mainPanel_, upgradePanel_, titanCardShow_, waitingPanel_;
    std::vector<Ref<UiRect>> places_;
    Ref<GUISlot> nextSlot_;
    const Template* slotTemplate_ = nullptr;
    const Template* titanCardEffect_ = nullptr;

    std::vector<GUISlotInfo> slotInfos_;  // not dealt yet
    Ref<GUISlot> pendingSwapCard_;
    struct Selection {
        SOLDIER_RACE race{};
        SOLDIER_CLASS soldierClass{};
    } selected_;
    Ref<TitanCardEffectController> currentCardEffect_;
};
