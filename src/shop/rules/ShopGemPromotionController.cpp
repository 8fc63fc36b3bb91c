/*
 * Leads the player along a chain of gem offers, one at a time. Two saved states work together:
 * that of the promotion, and that of the offer within it. A bought offer leaves the promotion
 * running until a wait is over, while an expired one makes it idle for a different wait; either
 * way BeginNext then asks DesignHelper for the next link, which depends on whether the last was
 * bought. MarkBought is static and changes just the saved data, so the page is updated separately
 * by SetRemoveCurrentGemPromotionItem.
 */
#include "shop/rules/ShopGemPromotionController.h"

#include <algorithm>

#include "foundation/TimeService.h"
#include "foundation/TutorialSteps.h"
#include "profile/ChangeProfile.h"
#include "shop/rules/Offers.h"

REGISTER_COMPONENT(ShopGemPromotionController);

namespace {

const userdata::GemPromotionItemData& SavedGemOffer() {
    return PlayerData::Instance->PlayerDataFile->currentgempromotionitem();
}

// State and time change together, since the one stamp serves each state in turn: the time left on
// show, the wait after a purchase, and the pause after expiry.
void SetGemOfferState(ShopGemPromotionController::OfferState state) {
    userdata::GemPromotionItemData& offer = *ChangeProfile().mutable_currentgempromotionitem();
    offer.set_currentstate(state);
    offer.set_timebegincount(TimeService::GetCurrentTimeStamp());
}

// False: the list is full.
bool UseUpFirstPurchase(int gemId) {
    // A pack already used up counts as success, so repeated calls take no second place.
    if (PlayerData::Instance->IsGemPromotionHasFirstPurchase(gemId)) return true;
    auto& used = *ChangeProfile().mutable_currentgempromotionfirstpurchaseitems();
    // The list has a fixed number of places, and -1 marks a free one.
    const auto free = std::find(used.begin(), used.end(), -1);
    if (free == used.end()) return false;
    *free = gemId;
    return true;
}

}  // namespace

std::optional<InAppPurchaseShopItem> ShopGemPromotionController::OnSale() {
    const userdata::GemPromotionItemData& offer = SavedGemOffer();
    if (offer.cycleid() < 0 || offer.currentstate() != ON_SHOW) return std::nullopt;
    if (PlayerData::Instance->PlayerDataFile->currentgempromotionstate() == IDLE) return std::nullopt;
    InAppPurchaseShopItem item = DesignHelper::GetDesignGemPromotionIAPItem(offer);
    if (item.IDInStore.empty()) return std::nullopt;
    return item;
}

// Works from the ordered record, not the saved one, so a first purchase is used up even if another
// offer has since taken its place. If the same offer has merely expired, it still becomes bought,
// and the chain later takes the bought fork.
void ShopGemPromotionController::MarkBought(const userdata::GemPromotionItemData& ordered) {
    const bool isUsedUp = ordered.isfirstpurchase() && UseUpFirstPurchase(ordered.gemid());
    if (SavedGemOffer().cycleid() != ordered.cycleid()) return;
    SetGemOfferState(BOUGHT);
    if (isUsedUp) ChangeProfile().mutable_currentgempromotionitem()->set_isfirstpurchase(false);
}

// Relies on MarkBought having run before, as that is what makes OnSale come back empty. If the
// delivery belonged to an earlier offer, the current one stays.
void ShopGemPromotionController::SetRemoveCurrentGemPromotionItem() {
    if (!OnSale()) Withdraw();
}

void ShopGemPromotionController::ReadTimings() {
    timings_ = RemoteConfigController::GetGemPromotionInfos();
    UseTimings("Gem promotion",
               {{"WaitingMinutesForNextGemPromotion", timings_.WaitingMinutesForNextGemPromotion},
                {"WaitingMinutesForFirstGemPromotion", timings_.WaitingMinutesForFirstGemPromotion},
                {"ReduceTimeAvailable", timings_.ReduceTimeAvailable},
                {"ReduceWaitingDuration", timings_.ReduceWaitingDuration}},
               timings_.UpdateDuration);
}

int ShopGemPromotionController::GetTimeAvailable() const {
    if (PlayerData::Instance->PlayerDataFile->currentgempromotionstate() != RUNNING) return 0;
    return SecondsLeft(SavedGemOffer().timebegincount(), timings_.ReduceTimeAvailable);
}

int ShopGemPromotionController::GetTimeWaitting() const {
    return SecondsLeft(SavedGemOffer().timebegincount(), timings_.ReduceWaitingDuration);
}

void ShopGemPromotionController::CheckGemPromotionState() {
    if (!IsTutorialPast(TUTORIAL_MAIN_STEP::BATTLE_5)) return;
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    const userdata::GemPromotionItemData& offer = SavedGemOffer();
    const bool isFirstInThisRun = PlayerData::Instance->RetriggerGemPromotion;
    const auto havePassed = [](int minutes, int since) {
        return TimeService::GetTotalMinutesFromNow(since) >= minutes;
    };
    switch (player.currentgempromotionstate()) {
        case INIT:
            if (player.level() >= DesignHelper::GetDesignMinLevelBeginGemPromotion() &&
                havePassed(timings_.WaitingMinutesForFirstGemPromotion, player.timebeginforfirstpromo()))
                Begin(DesignHelper::GetDesignNextGemPromotionItem(FirstStartCycleId, -1, -1));
            return;
        case RUNNING:
            if (offer.currentstate() == ON_SHOW) {
                if (!CountDown()) Expire();
            } else if (isFirstInThisRun && GetTimeWaitting() <= 0) {
                BeginNext();
            }
            return;
        case IDLE:
            if (offer.cycleid() < 0 ||
                (isFirstInThisRun && havePassed(timings_.WaitingMinutesForNextGemPromotion, offer.timebegincount())))
                BeginNext();
            return;
    }
}

void ShopGemPromotionController::BeginNext() {
    const userdata::GemPromotionItemData& last = SavedGemOffer();
    Begin(DesignHelper::GetDesignNextGemPromotionItem(last.cycleid(), last.offerstep(), last.currentstate()));
}

// The state has to be set after the copy, which would otherwise bring in the last offer's state
// and no fresh start time.
void ShopGemPromotionController::Begin(const userdata::GemPromotionItemData& next) {
    *ChangeProfile().mutable_currentgempromotionitem() = next;
    SetGemOfferState(ON_SHOW);
    ChangeProfile().set_currentgempromotionstate(RUNNING);
    Publish();
}

// An offer that ran out unbought also uses up the first purchase of its gem pack. Withdraw comes
// last, when the saved states already say that nothing is on sale.
void ShopGemPromotionController::Expire() {
    ChangeProfile().set_currentgempromotionstate(IDLE);
    SetGemOfferState(EXPIRED);
    UseUpFirstPurchase(SavedGemOffer().gemid());
    Withdraw();
}
