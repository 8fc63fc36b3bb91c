/*
 * Draws the coin promotion in two places with one CoinPromotionView: on the shop page, where a
 * touch opens the confirm dialog, and in that dialog, where the button buys. The page slot wraps
 * its item in a Purchase, and the confirm slot keeps its own copy. The answer of
 * ShopCoinPromotionController then decides whether the dialog stays with a notice, closes as over,
 * or pays out the coins.
 */
#include "shop/offers/CoinPromotionSlots.h"

#include "app/audio/AudioController.h"
#include "app/widgets/PriceButton.h"
#include "engine/core/Text.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/VellUtil.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "menu/top/MenuTopPanelController.h"
#include "online/AnalyticGoogleController.h"
#include "shop/offers/ShopOffers.h"
#include "shop/rules/ShopCoinPromotionController.h"
#include "shop/rules/WarePictures.h"

REGISTER_COMPONENT(ShopCoinPromotionItemSlot);
REGISTER_COMPONENT(ShopConfirmCoinPromotionItemSlot);

// The view is a plain struct and no component, so each slot calls this from its own Describe. Both
// templates must therefore use these field names.
void CoinPromotionView::Describe(Fields& f) {
    f("ItemNameTxt", ItemNameTxt, Needed);
    f("ValueTxt", ValueTxt, Needed);
    f("CostTxt", CostTxt, Needed);
    f("CostOldTxt", CostOldTxt, Needed);
    f("IllustrationImg", IllustrationImg, Needed);
}

void CoinPromotionView::Show(const CoinPromotionShopItem& item) const {
    ItemNameTxt->SetText(Text::Upper(item.Name));
    ValueTxt->SetText(VellUtil::ConvertMoney(item.CoinValue, ',', true));
    CostTxt->ShowGems(item.Price);
    CostOldTxt->SetText(VellUtil::ConvertMoney(item.PriceOld, ',', true));
    IllustrationImg->SetSprite(WarePictures::CloseUp(WarePictures::OfCoins(item.RealShopId)));
}

void ShopCoinPromotionItemSlot::Describe(Fields& f) {
    view.Describe(f);
    // The template reaches the touch handler by this name, so the two must be renamed together.
    f.Operation("OnTriggerEvent", [this] { OnTriggerEvent(); });
}

void ShopCoinPromotionItemSlot::OnTriggerEvent() {
    DialogController& dialogs = *MenuGUI().DialogPnl;
    // Stored before the dialog opens, as the place on the page from which the confirm slots that
    // read it let their icons fly.
    dialogs.SelectedPackPosition = view.IllustrationImg->transform().Position().xy();
    AudioController::Instance->PlayButtonSound();
    dialogs.Show(Purchase{Item});
}

void ShopConfirmCoinPromotionItemSlot::Describe(Fields& f) {
    view_.Describe(f);
    f("SaleText", SaleText, Needed);
}

void ShopConfirmCoinPromotionItemSlot::Initialize(const CoinPromotionShopItem& parameter, Callback callBack) {
    Item = parameter;
    BuyCallback = std::move(callBack);
    view_.Show(Item);
    view_.IllustrationImg->SetSprite(WarePictures::CloseUp(WarePictures::OfCoins(Item.RealShopId)));
    SaleText->SetText(Item.SaleText);
    // Sets a known start: if the stamp were active in the template, IsSold would be true and the
    // button would do nothing.
    ShowOwned(false);
}

void ShopConfirmCoinPromotionItemSlot::OnConfirmBuyItem() {
    using Sale = ShopCoinPromotionController::Sale;
    using Top = MenuTopPanelController;
    const Sale sale = MenuController::Instance->Offers->ShopCoinPromotionController_GO->Buy(Item);
    // Too dear leaves the dialog open for another try; Over closes it, since a second press could
    // not succeed.
    if (sale == Sale::TooDear) return Refuse(Shortage::GEM);
    if (sale == Sale::Over) return CloseAsGone();

    Top& top = *MenuGUI().TopGUIPanel_GC;
    // The coins start from the picture in this dialog, not from SelectedPackPosition, so the place
    // is read before the dialog is told to hide.
    top.AnimateIconToTopPnl(view_.IllustrationImg->transform().Position().xy(), Item.CoinValue, Top::DropType::Coin,
                            Top::ApproximateLevel::Approximate);
    top.ProcessGainCoin(Item.CoinValue, Top::ALREADY_ADDED);
    ShowSold();
    MenuGUI().DialogPnl->HideDialog({}, true);
    AnalyticGoogleController::LogEventShopItem(Item.Name, "Coin_Offer", true);
}
