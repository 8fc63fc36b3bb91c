// The slots of what is always on sale. They only show and ask: the confirm dialog or the store does the selling.
#pragma once

#include "shop/page/IShopItemElement.h"
#include "shop/rules/ShopItems.h"

class Button;
class Label;
class PriceButton;
class SkeletonRenderer;

// A slot with a GoodsView beside it.
template <class Record>
class GoodsSlotOf : public ShopSlotOf<Record> {
public:
    void Describe(Fields& f) override {
        f.Operation("OnTriggerEvent", [this] { OnTriggerEvent(); });
    }
    void OnConfirmBuyItem() override {}  // it never runs out
    virtual void OnTriggerEvent() = 0;
};

class ShopRoyalChestItemSlot : public GoodsSlotOf<RoyalChestShopItem> {
public:
    void Refresh(bool isFirstTime) override;
    void OnTriggerEvent() override;
};

// Coins for gems.
class ShopPremiumTradingItemSlot : public GoodsSlotOf<TradingShopItem> {
public:
    void Refresh(bool isFirstTime) override;
    void OnTriggerEvent() override;
};

// Gems for money.
class ShopPremiumItemSlot : public GoodsSlotOf<InAppPurchaseShopItem> {
public:
    void Describe(Fields& f) override;
    void Refresh(bool isFirstTime) override;
    std::string GetStoreId() const override { return Item.IDInStore; }
    void OnTriggerEvent() override;

private:
    Ref<Object> glitter_, sackGlitter_;
};

class ShopStickerSlot : public ShopSlotOf<StickerShopItem> {
public:
    void Describe(Fields& f) override;
    void Refresh(bool isFirstTime) override;
    std::string GetStoreId() const override { return Item.IDInStore; }
    void OnConfirmBuyItem() override;  // shows that the set has come
    bool IsOutOfStock() const override { return IsOutOfStock_; }

private:
    void OnTouchEvent();
    void ShowOwned(bool isOwned);

    Ref<SkeletonRenderer> IconImg;
    Ref<Label> NameTxt;
    Ref<PriceButton> PriceTxt;
    Ref<Object> OwnedPnl, BottomPnl;
    Ref<Button> MainBtn;
    const Template* floatingIcon_ = nullptr;
    bool IsOutOfStock_ = false;
};
