// Gems from the store at better terms: more of them in a first purchase, else for less. The offers form a chain, which
// forks by whether the last one was bought.
#pragma once

#include <optional>

#include "online/RemoteConfigController.h"
#include "shop/rules/ShopItems.h"
#include "shop/rules/TimedOffer.h"

class ShopGemPromotionController : public TimedOffer {
public:
    enum GemPromotionState { INIT, RUNNING, IDLE };  // running: on show, or bought
    enum OfferState { ON_SHOW, BOUGHT, EXPIRED };    // of the saved offer
    static constexpr int FirstStartCycleId = 0;

    static std::optional<InAppPurchaseShopItem> OnSale();
    // For the till, in any scene, which gives the gems and saves. The offer may have run out since it was ordered.
    static void MarkBought(const userdata::GemPromotionItemData& ordered);
    void SetRemoveCurrentGemPromotionItem();  // after a delivery: withdraws the offer if that was it

    void ReadTimings() override;
    void Check() override { CheckGemPromotionState(); }
    int GetTimeAvailable() const override;
    int GetTimeWaitting() const;  // seconds from a purchase to the next offer

private:
    void CheckGemPromotionState();
    void Begin(const userdata::GemPromotionItemData& next);
    void BeginNext();
    void Expire();

    RemoteConfigController::GemPromotionInfos timings_ = RemoteConfigController::GetGemPromotionInfos();
};
