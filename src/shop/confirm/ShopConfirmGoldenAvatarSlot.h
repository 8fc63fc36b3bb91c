// Sells the golden skin of the day, which the card wears at once. The dialog stays open.
#pragma once

#include "shop/confirm/ShopConfirmSlot.h"
#include "shop/rules/ShopItems.h"

class CardView;
class ShopGoldenAvatarPreviewController;

class ShopConfirmGoldenAvatarSlot : public ShopConfirmSlot {
public:
    AvatarShopItem Item;

    void Describe(Fields& f) override;
    void Initialize(const AvatarShopItem& parameter, const Callback& callback);

private:
    void Refresh();
    void OnConfirmBuyItem() override;

    Ref<CardView> IconImg;
    Ref<Label> DescTxt;
    Ref<Effect> SparkleEffect, burst_;
    Ref<ShopGoldenAvatarPreviewController> preview_;
};
