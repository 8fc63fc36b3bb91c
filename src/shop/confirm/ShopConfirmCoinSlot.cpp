/*
 * Shows one coin offer, trades gems for it, sends the coins to the top panel and closes the
 * dialog.
 */
#include "shop/confirm/ShopConfirmCoinSlot.h"

#include "menu/MenuGUIController.h"
#include "menu/top/MenuTopPanelController.h"
#include "online/AnalyticGoogleController.h"
#include "shop/page/GoodsView.h"
#include "shop/rules/IAPManagerController.h"

REGISTER_COMPONENT(ShopConfirmCoinSlot);

void ShopConfirmCoinSlot::Initialize(const TradingShopItem& item) {
    Item = item;
    Get<GoodsView>()->ShowTrade(Item);
}

void ShopConfirmCoinSlot::OnConfirmBuyItem() {
    using Top = MenuTopPanelController;
    // The amount is tested first, so an item with less than 1 coin never reaches the purchase.
    if (Item.CoinValue < 1 || !IAPManagerController::Instance->BuyTradingCoin(Item.Price, Item.CoinValue))
        return Refuse(Shortage::GEM);

    DialogController& dialogs = *DialogController::Instance;
    MenuGUI().TopGUIPanel_GC->AnimateIconToTopPnl(dialogs.SelectedPackPosition, Item.CoinValue, Top::DropType::Coin,
                                                  Top::ApproximateLevel::Approximate);
    // BuyTradingCoin has already been given CoinValue, so the top panel is told ALREADY_ADDED.
    MenuGUI().ProcessGainCoin(Item.CoinValue, Top::ALREADY_ADDED);
    ShowSold();
    dialogs.HideDialog({}, true);
    AnalyticGoogleController::LogEventShopItem(Item.Name, Item.Name, true);
}
