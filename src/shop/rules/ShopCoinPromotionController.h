// A coin pack for fewer gems, offered for a day to a player who is short of coins.
#pragma once

#include <optional>

#include "online/RemoteConfigController.h"
#include "shop/rules/ShopItems.h"
#include "shop/rules/TimedOffer.h"

class ShopCoinPromotionController : public TimedOffer {
public:
    enum CoinPromotionState { INIT, IDLE, RUNNING };
    enum class Sale { Bought, TooDear, Over };

    static std::optional<CoinPromotionShopItem> OnSale();
    // Pays, grants, ends the offer and saves. Over: what the player looks at is not on sale any more.
    Sale Buy(const CoinPromotionShopItem& shown);

    void ReadTimings() override;
    void Check() override { CheckCoinPromotionState(); }
    int GetTimeAvailable() const override;

private:
    void CheckCoinPromotionState();
    bool BeginNextAfter(int currentId);  // false: no pack fits the player
    void SetRemoveCurrentCoinPromotionItem();

    RemoteConfigController::CoinPromotionInfos timings_ = RemoteConfigController::GetCoinPromotionInfos();
};
