/*
 * Plays the purchase sound, refreshes the menu's top bar and has the shop page show the sale. If
 * the page reports success, a routine leaves the sold pack in place for SOLD_PACK_STAYS, then
 * withdraws its offer and lets the offer update again.
 */
#include "shop/offers/PackArrival.h"

#include "app/audio/AudioController.h"
#include "engine/ui/Image.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "shop/offers/ShopOffers.h"
#include "shop/page/ShopTabGUI.h"
#include "shop/rules/PackGrant.h"
#include "shop/rules/PackOffers.h"

static Routine TakePackOffPage(Ref<TimedOffer> offer) {
    offer->StopUpdateCoroutine();  // the next pack would push the sold one aside
    co_await Seconds{SOLD_PACK_STAYS};
    offer->Withdrawn();
    offer->StartUpdateCoroutine();
}

void ShowPackArrival(const BoughtPack& pack) {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_SHOP_BUY, 1);
    MenuGUIController& menu = MenuGUI();
    menu.RefreshTopGUI();

    ShopOffers& offers = *MenuController::Instance->Offers;
    // The land pack is the default: a kind other than the level pack ends up here.
    Ref<TimedOffer> offer = offers.ShopPromotionLandPackController_GO;
    if (pack.kind == userdata::PROMOTION_LEVEL_PACK) {
        offer = offers.ShopPromotionLevelPackController_GO;
        if (menu.OfferHolder->object().IsActive()) menu.OnBtnSkipOffer();
    }
    // The routine is started on the offers, and it holds its own reference to the offer.
    if (menu.GetTabShopGUI()->IapPurchaseSuccess(pack.productId)) StartRoutine(offers, TakePackOffPage(offer));
}
