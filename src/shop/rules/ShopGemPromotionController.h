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
    // For the store, in any scene, which saves at once. The offer may have run out since it was ordered: what was
    // promised is given all the same. Returns the gems; 0: the tables know no such offer, and nothing has changed.
    static int Grant(const userdata::GemPromotionItemData& ordered);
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
