// Sells a heap of coins for gems.
#pragma once

#include "shop/confirm/ShopConfirmSlot.h"
#include "shop/rules/ShopItems.h"

class ShopConfirmCoinSlot : public ShopConfirmSlot {
public:
    void Initialize(const TradingShopItem& item);

private:
    void OnConfirmBuyItem() override;

    TradingShopItem Item;
};
