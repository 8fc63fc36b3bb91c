// The golden skin of the day on the shop page: a stage with the unit before and after, and the slot that sells it.
#pragma once

#include "shop/page/ShopItemGroupGUI.h"
#include "shop/rules/ShopItems.h"

class Button;
class CardView;
class Label;
class PriceButton;
class ShopGoldenAvatarPreviewController;

class ShopGoldenAvatarsGroupController : public ShopOfferGroupGUI {
public:
    void Describe(Fields& f) override;
    void Initialize() override { ShopItemGroupGUI::Initialize(SHOP_GROUP::GOLDEN_AVATAR_SKIN); }
    void OnSlotAdded() override;
    ButtonFace Face() const override;

private:
    void Refresh(SOLDIER_CLASS unit);

    Ref<ShopGoldenAvatarPreviewController> NormalAnimGraphic, GoldenAnimGraphic;
};

class ShopAvatarSlot : public ShopSlotOf<AvatarShopItem> {
public:
    void Describe(Fields& f) override;
    void Refresh(bool isFirstTime) override;
    void OnConfirmBuyItem() override;
    bool IsOutOfStock() const override;
    void OnTouchEvent();

private:
    Ref<CardView> IconImg;
    Ref<Label> NameTxt, DescTxt;
    Ref<PriceButton> BottomPnl;
    Ref<Object> OwnedPnl, SparkleEffect;
    Ref<Button> MainBtn;
};
