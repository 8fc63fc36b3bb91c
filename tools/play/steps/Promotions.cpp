// Puts the coin promotion and the gem promotion on sale, whatever their rules would say.
#include "Script.h"
#include "foundation/TimeService.h"
#include "menu/MenuController.h"
#include "profile/ChangeProfile.h"
#include "shop/offers/ShopOffers.h"
#include "shop/rules/Offers.h"
#include "shop/rules/ShopCoinPromotionController.h"
#include "shop/rules/ShopGemPromotionController.h"

namespace {

// Takes the offer down and brings it up again, so that it starts over from the profile. Callers
// must therefore have written the promotion's row and state into the profile before.
void ShowOfferAnew(TimedOffer& offer, Driver& game) {
    offer.Withdrawn();
    offer.StartUpdateCoroutine();
    offer.Published();
    game.Wait(0.5f);
}

}  // namespace

PLAY_STEP(coin_offer, "ROW PERCENT: puts that row of the table coin_offer on sale") {
    userdata::SavedPlayerData& player = ChangeProfile();
    player.set_currentcoinpromotionid(words.Int(0));
    player.set_currentcoinpromotionrate(words.Int(1));
    player.set_currentcoinpromotionstate(ShopCoinPromotionController::RUNNING);
    // The promotion counts as begun just now, so none of its time has passed yet.
    player.set_timebegincoinpromotionstate(TimeService::GetCurrentTimeStamp());
    ShowOfferAnew(*MenuController::Instance->Offers->ShopCoinPromotionController_GO, game);
}

PLAY_STEP(gem_offer, "ROW: puts that row of the table gem_offer_cycle on sale; 0 to 3 are first purchases") {
    userdata::SavedPlayerData& player = ChangeProfile();
    *player.mutable_currentgempromotionitem() = DesignHelper::GetDesignNextGemPromotionItem(words.Int(0), -1, -1);
    // The line above replaces the whole item, including its time, so the beginning can only be set
    // after it.
    player.mutable_currentgempromotionitem()->set_timebegincount(TimeService::GetCurrentTimeStamp());
    player.set_currentgempromotionstate(ShopGemPromotionController::RUNNING);
    // Comes last, as everything the offer shows has to be in the profile by now.
    ShowOfferAnew(*MenuController::Instance->Offers->ShopGemPromotionController_GO, game);
}
