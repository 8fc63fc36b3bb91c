/*
 * Shows a card in its golden skin with a preview, and sells that skin for gems. Initialize keeps a
 * copy of the item, Refresh draws from it, and the purchase uses the same copy.
 */
#include "shop/confirm/ShopConfirmGoldenAvatarSlot.h"

#include "app/widgets/CardView.h"
#include "app/widgets/PriceButton.h"
#include "cards/rules/CardTexts.h"
#include "design/DesignTexts.h"
#include "engine/core/Text.h"
#include "engine/ui/Label.h"
#include "shop/offers/ShopGoldenAvatarPreviewController.h"
#include "shop/rules/ShopGoldenCardController.h"

REGISTER_COMPONENT(ShopConfirmGoldenAvatarSlot);

void ShopConfirmGoldenAvatarSlot::Describe(Fields& f) {
    f("IconImg", IconImg, Needed);
    f("DescTxt", DescTxt, Needed);
    f("SparkleEffect", SparkleEffect, Needed);
    f("burst", burst_, Needed);
    f("preview", preview_, Needed);
}

void ShopConfirmGoldenAvatarSlot::Initialize(const AvatarShopItem& parameter, const Callback& callback) {
    Item = parameter;
    BuyCallback = callback;
    Refresh();
}

void ShopConfirmGoldenAvatarSlot::Refresh() {
    NameTxt->SetText(Text::Upper(DesignHelper::GetUnitName(Item.Kind.SoldierClass)));
    DescTxt->SetText(CardTexts::Rarity(Item.Kind));
    // Built from race and class alone, so the picture is golden whatever skin Item.Kind carries.
    IconImg->Show({Item.Kind.SoldierRace, Item.Kind.SoldierClass, SOLDIER_SKIN_TYPE::Golden});
    preview_->Initialized(Item.Kind.SoldierClass);
    MainBtn->ShowGems(Item.Price);
}

void ShopConfirmGoldenAvatarSlot::OnConfirmBuyItem() {
    // A refusal returns before the effects change, so the sparkle goes on and the player can press
    // again.
    if (!ShopGoldenCardController::Buy(Item)) return Refuse(Shortage::GEM);
    SparkleEffect->Stop();
    burst_->Restart();
    ShowSold();
}
