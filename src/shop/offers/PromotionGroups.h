// The stalls of the coin promotion and the gem promotion: a slot, the saving, and the time that is left.
#pragma once

#include "shop/page/ShopItemGroupGUI.h"

class Label;
class TimedOffer;

// Base of both stalls. It needs a derived class to say which offer's time it shows.
class PromotionGroup : public ShopOfferGroupGUI {
public:
    void Describe(Fields& f) override;
    // Writes the time at once, so that no old text is seen before the first Update.
    void Enabled() override { ShowTime(); }
    void Update(float) override { ShowTime(); }

protected:
    // Returns a reference, so it may be called only while MenuController::Instance exists.
    virtual const TimedOffer& Offer() const = 0;
    // Adds the time and the saving to the picture that the derived stall picks.
    ButtonFace FaceWith(const std::string& sprite) const;

    Ref<Label> TimeText, SaleText;

private:
    void ShowTime();
};

class ShopPromotionCoinController : public PromotionGroup {
public:
    void Initialize() override { ShopItemGroupGUI::Initialize(SHOP_GROUP::PROMOTION_COIN); }
    void OnSlotAdded() override;
    ButtonFace Face() const override;

private:
    const TimedOffer& Offer() const override;
};

class ShopPromotionGemController : public PromotionGroup {
public:
    void Initialize() override { ShopItemGroupGUI::Initialize(SHOP_GROUP::PROMOTION_GEM); }
    void OnSlotAdded() override;
    ButtonFace Face() const override;

private:
    const TimedOffer& Offer() const override;
};
