// The coin promotion on the shop page, and in the dialog that asks before it is bought.
#pragma once

#include "shop/confirm/ShopConfirmSlot.h"
#include "shop/page/IShopItemElement.h"
#include "shop/rules/ShopItems.h"

class Image;

// What both show.
struct CoinPromotionView {
    Ref<Label> ItemNameTxt, ValueTxt, CostOldTxt;
    Ref<PriceButton> CostTxt;
    Ref<Image> IllustrationImg;

    void Describe(Fields& f);
    void Show(const CoinPromotionShopItem& item) const;
};

class ShopCoinPromotionItemSlot : public ShopSlotOf<CoinPromotionShopItem> {
public:
    CoinPromotionView view;

    void Describe(Fields& f) override;
    void Refresh(bool) override { view.Show(Item); }
    void OnConfirmBuyItem() override {}
    void OnTriggerEvent();
};

class ShopConfirmCoinPromotionItemSlot : public ShopConfirmSlot {
public:
    CoinPromotionShopItem Item;

    void Describe(Fields& f) override;
    void Initialize(const CoinPromotionShopItem& parameter, Callback callBack);

private:
    void OnConfirmBuyItem() override;

    CoinPromotionView view_;
    Ref<Label> SaleText;
};
