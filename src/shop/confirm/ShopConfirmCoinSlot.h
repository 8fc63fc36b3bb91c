// Sells a heap of coins for gems.
#pragma once

#include "design/ShopItems.h"
#include "shop/confirm/ShopConfirmSlot.h"

class ShopConfirmCoinSlot : public ShopConfirmSlot {
public:
    void Initialize(const TradingShopItem& item);

private:
    void OnConfirmBuyItem() override;

    TradingShopItem Item;
};
