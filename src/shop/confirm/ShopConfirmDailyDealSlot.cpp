/*
 * Shows the deal of the day through DailyDealView and hands it over when the button is pressed.
 * After the purchase the type of the deal splits the path: card pieces are celebrated in place and
 * the dialog stays open, while a gift flies to the top panel and the dialog closes.
 */
#include "shop/confirm/ShopConfirmDailyDealSlot.h"

#include "engine/ui/Label.h"
#include "foundation/LocalizeService.h"
#include "menu/MenuGUIController.h"
#include "menu/top/MenuTopPanelController.h"
#include "shop/offers/DailyDealView.h"
#include "shop/rules/DailyDeals.h"

REGISTER_COMPONENT(ShopConfirmDailyDealSlot);

void ShopConfirmDailyDealSlot::Describe(Fields& f) {
    f("view", view_, Needed);
}

void ShopConfirmDailyDealSlot::Initialize(const userdata::DailyDealShopItem& parameter, const Callback& callback) {
    Item = parameter;
    BuyCallback = callback;
    Refresh();
}

void ShopConfirmDailyDealSlot::Refresh() {
    // Must return before ShowOwned, which would switch BottomPnl on again for a deal that is not
    // bought.
    if (DailyDeals::IsLocked(Item)) {
        BottomPnl->SetActive(false);
        return view_->ShowLocked(Item);
    }
    NameTxt->SetText(DailyDealView::NameOf(Item));
    view_->Show(Item);
    // IsSold reads this stamp, so a deal bought earlier ignores the button from the start.
    ShowOwned(DailyDeals::IsBought(Item));
}

void ShopConfirmDailyDealSlot::OnConfirmBuyItem() {
    const DailyDeals::Outcome outcome = DailyDeals::Buy(Item);
    if (outcome == DailyDeals::Outcome::TooDear) return Refuse(Shortage::COIN);
    if (outcome == DailyDeals::Outcome::Gone) return CloseAsGone();
    if (Item.type() == userdata::CARD) {
        view_->Celebrate(Item);
        return ShowSold();
    }
    SendGiftToPurse();
    ShowSold();
    PurchaseTxt->SetText(LocalizeService::Instance->GetText("shop_collected"));
    DialogController::Instance->HideDialog({}, true);
}

void ShopConfirmDailyDealSlot::SendGiftToPurse() const {
    using Top = MenuTopPanelController;
    Top& top = *MenuGUI().TopGUIPanel_GC;
    // Cards have returned before this call; whatever is not GEMS is counted as coins.
    const bool isGems = Item.type() == userdata::GEMS;
    top.AnimateIconToTopPnl(DialogController::Instance->SelectedPackPosition, Item.value(),
                            isGems ? Top::DropType::Gem : Top::DropType::Coin, Top::ApproximateLevel::Approximate);
    if (isGems)
        top.ProcessGainGem(Item.value(), Top::ALREADY_ADDED);
    else
        top.ProcessGainCoin(Item.value(), Top::ALREADY_ADDED);
}
