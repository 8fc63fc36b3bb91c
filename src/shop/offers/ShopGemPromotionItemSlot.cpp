/*
 * Shows one gem offer in one of two forms and sends a tap on to the till. Refresh fills the labels
 * from Item, so the record has to be in place first. The tap does not order from Item: it hands
 * over the promotion that Player() holds at that moment.
 */
#include "shop/offers/ShopGemPromotionItemSlot.h"

#include "app/audio/AudioController.h"
#include "app/widgets/PriceButton.h"
#include "dialogs/DialogController.h"
#include "engine/core/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/VellUtil.h"
#include "profile/Player.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/WarePictures.h"

REGISTER_COMPONENT(ShopGemPromotionItemSlot);

void ShopGemPromotionItemSlot::Describe(Fields& f) {
    f("ItemNameTxt", ItemNameTxt, Needed);
    f("ValueTxt", ValueTxt, Needed);
    f("ValueOldTxt", ValueOldTxt, Needed);
    f("CostTxt", CostTxt, Needed);
    f("CostOldTxt", CostOldTxt, Needed);
    f("IllustrationImg", IllustrationImg, Needed);
    f.Operation("OnTriggerEvent", [this] { OnTriggerEvent(); });
}

void ShopGemPromotionItemSlot::Refresh(bool isFirstTime) {
    isFirstPurchase_ = isFirstTime;
    ItemNameTxt->SetText(Text::Upper(Item.Name));
    IllustrationImg->SetSprite(WarePictures::CloseUp(WarePictures::OfGems(Item.EngName)));
    ValueTxt->SetText(VellUtil::ConvertMoney(Item.Value, ',', true));
    CostTxt->ShowText(IAPManagerController::PriceText(Item.IDInStore, Item.Price));

    // Both old labels are filled in either form and only their visibility differs, so a slot that
    // changes form shows no stale text.
    ValueOldTxt->SetText(VellUtil::ConvertMoney(int(Item.ValueOld), ',', true));
    ValueOldTxt->object().SetActive(isFirstTime);
    CostOldTxt->SetText(StorePurchaseService::PriceTextBeforeDiscount(Item.IDInStore, int(Item.SalePercent)));
    // With a whole price of 0 for this store id, a repeat purchase shows neither old label.
    CostOldTxt->object().SetActive(!isFirstTime && StorePurchaseService::WholePrice(Item.IDInStore) > 0);
}

void ShopGemPromotionItemSlot::OnTriggerEvent() {
    AudioController::Instance->PlayButtonSound();
    IAPManagerController& till = *IAPManagerController::Instance;
    // The till and the dialogs both get the picture's position, and get it before the purchase
    // starts.
    till.selectedPackPosition = IllustrationImg->transform().Position().xy();
    DialogController::Instance->SelectedPackPosition = till.selectedPackPosition;
    till.BuyGemPromotion(Player().currentgempromotionitem());
}
