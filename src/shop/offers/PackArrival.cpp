#include "shop/offers/PackArrival.h"

#include "app/audio/AudioController.h"
#include "app/loading/LoadingController.h"
#include "dialogs/DialogController.h"
#include "engine/ui/Image.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "shop/offers/ShopOffers.h"
#include "shop/page/ShopTabGUI.h"
#include "shop/rules/PackGrant.h"
#include "shop/rules/PackOffers.h"

constexpr float SOLD_PACK_STAYS = 0.65f;  // seconds

static Routine TakePackOffPage(Ref<TimedOffer> offer) {
    offer->StopUpdateCoroutine();  // the next pack would push the sold one aside
    co_await Seconds{SOLD_PACK_STAYS};
    offer->Withdrawn();
    offer->StartUpdateCoroutine();
}

static Routine RevealChestOfPack(BoughtPack pack) {
    co_await Seconds{SOLD_PACK_STAYS};
    // A late delivery finds the player anywhere.
    while (DialogController::Instance->IsDialogActive() || LoadingController::Instance->IsOverlayActive())
        co_await NextFrame{};
    DialogController::Instance->ShowGrantedChest(pack.chestTypeId, pack.chest);
}

void ShowPackArrival(const BoughtPack& pack) {
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFECT_TAP_ON_BUTTON_SHOP_BUY, 1);
    MenuGUIController& menu = MenuGUI();
    menu.RefreshTopGUI();

    ShopOffers& offers = *MenuController::Instance->Offers;
    Ref<TimedOffer> offer = offers.ShopPromotionLandPackController_GO;
    if (pack.kind == userdata::PROMOTION_LEVEL_PACK) {
        offer = offers.ShopPromotionLevelPackController_GO;
        if (menu.OfferHolder->object().IsActive()) menu.OnBtnSkipOffer();
    }
    if (menu.GetTabShopGUI()->IapPurchaseSuccess(pack.productId)) StartRoutine(offers, TakePackOffPage(offer));
    StartRoutine(menu, RevealChestOfPack(pack));
}
