/*
 * Connects the timed offers with the shop tab and the promotion strip, and starts them in turn.
 * Start adds the listeners and fills offers_, the list that StartPolling walks, so Start has to
 * come first. From then on the offers' events drive the page, while news of delivered gems goes
 * the other way, from the till to the gem offer.
 */
#include "shop/offers/ShopOffers.h"

#include "engine/ui/Image.h"
#include "menu/MenuController.h"
#include "menu/MenuGUIController.h"
#include "shop/offers/MenuPromotionManager.h"
#include "shop/page/ShopTabGUI.h"
#include "shop/rules/DailyDealCountDownManager.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/PackOffers.h"
#include "shop/rules/ShopCoinPromotionController.h"
#include "shop/rules/ShopGemPromotionController.h"
#include "shop/rules/ShopGoldenCardController.h"

REGISTER_COMPONENT(ShopOffers);

void ShopOffers::Describe(Fields& f) {
    f("ShopGemPromotionController_GO", ShopGemPromotionController_GO, Needed);
    f("ShopCoinPromotionController_GO", ShopCoinPromotionController_GO, Needed);
    f("ShopPromotionLandPackController_GO", ShopPromotionLandPackController_GO, Needed);
    f("ShopPromotionLevelPackController_GO", ShopPromotionLevelPackController_GO, Needed);
    f("ShopGoldenCardController_GO", ShopGoldenCardController_GO, Needed);
    f("DailyDealCountdownManager_GO", DailyDealCountdownManager_GO, Needed);
}

void ShopOffers::Start() {
    using enum MenuPromotionController::enumPromotionId;
    Follow(*ShopGemPromotionController_GO, PROMOTION_ID_GEM, &ShopTabGUI::AddGemPromotionItem,
           &ShopTabGUI::RemoveGemPromotionItem);
    Follow(*ShopCoinPromotionController_GO, PROMOTION_ID_COIN, &ShopTabGUI::AddCoinPromotionItem,
           &ShopTabGUI::RemoveCoinPromotionItem);
    Follow(*ShopPromotionLandPackController_GO, PROMOTION_ID_LANDPACK, &ShopTabGUI::AddPromotionLandPackItem,
           &ShopTabGUI::RemovePromotionLandPackItem);
    Follow(*ShopPromotionLevelPackController_GO, PROMOTION_ID_LEVELPACK, &ShopTabGUI::AddPromotionLevelPackItem,
           &ShopTabGUI::RemovePromotionLevelPackItem);
    // Makes the same call as Published does through Follow, but with false in place of true.
    ShopPromotionLevelPackController_GO->StillOnSale.Add(
        [] { MenuGUI().GetTabShopGUI()->AddPromotionLevelPackItem(false); });
    // Joins the Withdrawn listener that Follow has added: if the offer holder is open when the
    // pack goes, the handler of its skip button runs as well.
    ShopPromotionLevelPackController_GO->Withdrawn.Add([] {
        if (MenuGUI().OfferHolder->object().IsActive()) MenuGUI().OnBtnSkipOffer();
    });
    FollowGoldenCard();
    gemsDelivered_ = IAPManagerController::Instance->GemsDelivered.Add(this, &ShopOffers::OnGemsDelivered);
}

void ShopOffers::Destroyed() {
    // The till may be gone before this object, hence the test. Without the removal it would go on
    // calling a destroyed listener.
    if (IAPManagerController::Instance) IAPManagerController::Instance->GemsDelivered.Remove(gemsDelivered_);
}

// The member pointers let one function serve four offers. The listeners look the tab up when the
// event comes and do not hold on to it.
void ShopOffers::Follow(TimedOffer& offer, MenuPromotionController::enumPromotionId button,
                        void (ShopTabGUI::*put)(bool), void (ShopTabGUI::*takeAway)()) {
    offers_.push_back(&offer);
    offer.Published.Add([put] { std::invoke(put, *MenuGUI().GetTabShopGUI(), true); });
    offer.Withdrawn.Add([takeAway] { std::invoke(takeAway, *MenuGUI().GetTabShopGUI()); });
    offer.TimeLeft.Add([button](const std::string& text) {
        MenuController::Instance->menuPromotionManager->UpdateTimeRemain(button, text);
    });
}

// Golden cards rebuild their items on the page and have no listener for a withdrawal or for the
// time left, so Follow does not fit them. They still join offers_, as the last to start.
void ShopOffers::FollowGoldenCard() {
    ShopGoldenCardController& golden = *ShopGoldenCardController_GO;
    offers_.push_back(&golden);
    golden.Published.Add([] { MenuGUI().GetTabShopGUI()->ReInitGoldenAvatarSkinItems(); });
    golden.LessonOffered.Add([] { MenuGUI().GetTabShopGUI()->ReInitGoldenAvatarSkinItemTutorial(); });
}

void ShopOffers::StartPolling() {
    // Ends a run still under way, so a second call begins again at the first offer and two runs
    // never overlap.
    StopRoutines(*this);
    StartRoutine(*this, StartOneByOne());
}

Routine ShopOffers::StartOneByOne() {
    for (size_t i = 0; i < offers_.size(); ++i) {
        offers_[i]->StartUpdateCoroutine();
        // Spreads the work of starting: with the five offers from Start, the last begins four
        // frames after the first.
        co_await NextFrame{};
    }
}

// The amount is ignored: a delivery of any size is passed on to the gem offer.
void ShopOffers::OnGemsDelivered(int) {
    ShopGemPromotionController_GO->SetRemoveCurrentGemPromotionItem();
}
