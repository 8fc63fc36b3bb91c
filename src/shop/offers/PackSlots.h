// The groups and slots of the two packs. They ask the store and show; what a purchase brings is in PackGrant.h.
#pragma once

#include "shop/page/ShopItemGroupGUI.h"

class Image;
class PackView;
class TimedOffer;

// What the slots of both packs share. A derived slot supplies Offer() and a Refresh that starts
// with ShowPack().
template <class Pack>
class PackSlot : public ShopSlotOf<Pack> {
public:
    // Public because the groups read their strip button's texts and icon from it.
    Ref<PackView> view;

    void Describe(Fields& f) override;
    // The time left is rewritten each frame, apart from Refresh, so the rest of the slot is not
    // rebuilt for it.
    void Update(float) override { ShowTime(); }

    std::string GetStoreId() const override { return this->Item.idstore(); }
    void OnTouchEvent();
    void OnConfirmBuyItem() override;

protected:
    void ShowPack();
    // May be null, so callers test it before use.
    virtual Ref<TimedOffer> Offer() const = 0;  // none outside the menu

private:
    void ShowTime();
};

class ShopPromotionLandPackSlot : public PackSlot<userdata::PromotionLandPackShopItem> {
public:
    void Describe(Fields& f) override;
    void Refresh(bool isFirstTime) override;

private:
    Ref<TimedOffer> Offer() const override;

    Ref<Image> land_;
};

class ShopPromotionLevelPackSlot : public PackSlot<userdata::PromotionLevelPackShopItem> {
public:
    void Refresh(bool isFirstTime) override;

private:
    Ref<TimedOffer> Offer() const override;
    // The price before the discount, from the store if it knows one, else the worth in dollars.
    std::string OldPrice() const;
};

class ShopPromotionLandPackController : public ShopOfferGroupGUI {
public:
    void Initialize() override { ShopItemGroupGUI::Initialize(SHOP_GROUP::PROMOTION_LAND_PACK); }
    ButtonFace Face() const override;
};

class ShopPromotionLevelPackController : public ShopOfferGroupGUI {
public:
    void Initialize() override { ShopItemGroupGUI::Initialize(SHOP_GROUP::PROMOTION_LEVEL_PACK); }
    // Unlike the land pack's, this face carries a sale text.
    ButtonFace Face() const override;
};
