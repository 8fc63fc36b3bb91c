// The gem promotion on the shop page. It only orders: the till pays out.
#pragma once

#include "shop/page/IShopItemElement.h"
#include "shop/rules/ShopItems.h"

class Image;
class Label;
class PriceButton;

class ShopGemPromotionItemSlot : public ShopSlotOf<InAppPurchaseShopItem> {
public:
    Ref<Image> IllustrationImg;

    void Describe(Fields& f) override;
    void Refresh(bool isFirstTime) override;  // a first purchase strikes the old amount out, a sale the old price
    std::string GetStoreId() const override { return Item.IDInStore; }
    void OnConfirmBuyItem() override {}
    bool IsFirstPurchase() const { return isFirstPurchase_; }
    void OnTriggerEvent();

private:
    Ref<Label> ItemNameTxt, ValueTxt, ValueOldTxt, CostOldTxt;
    Ref<PriceButton> CostTxt;
    bool isFirstPurchase_ = false;
};
