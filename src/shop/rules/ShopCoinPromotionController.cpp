/*
 * Runs one discounted coin offer at a time, through states kept in the player's profile. Periodic
 * checks lead from the first wait to a running offer, then to an idle pause and on to the next
 * offer; a purchase ends a running offer early. The saved start time is shared by the states: it
 * marks when the offer began while running, and when it ended while idle. Choosing an offer and
 * working out its price are left to DesignHelper.
 */
#include "shop/rules/ShopCoinPromotionController.h"

#include "foundation/TimeService.h"
#include "foundation/TutorialSteps.h"
#include "profile/ChangeProfile.h"
#include "shop/rules/IAPManagerController.h"
#include "shop/rules/Offers.h"

REGISTER_COMPONENT(ShopCoinPromotionController);

std::optional<CoinPromotionShopItem> ShopCoinPromotionController::OnSale() {
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    if (player.currentcoinpromotionstate() != RUNNING) return std::nullopt;
    CoinPromotionShopItem item =
        DesignHelper::GetDesignCoinPromotionInfo(player.currentcoinpromotionid(), player.currentcoinpromotionrate());
    if (item.CoinValue < 1) return std::nullopt;
    return item;
}

// The offer is read again at the moment of purchase, since it may have ended or changed while the
// page was open. Comparing the price as well catches the same pack at another discount. If the
// payment fails, the offer stays on sale.
ShopCoinPromotionController::Sale ShopCoinPromotionController::Buy(const CoinPromotionShopItem& shown) {
    const std::optional<CoinPromotionShopItem> item = OnSale();
    if (!item || item->RealShopId != shown.RealShopId || item->Price != shown.Price) return Sale::Over;
    if (!IAPManagerController::Instance->BuyTradingCoin(item->Price, item->CoinValue)) return Sale::TooDear;
    SetRemoveCurrentCoinPromotionItem();
    PlayerData::Instance->SavePlayerData(true);
    Withdraw();
    return Sale::Bought;
}

void ShopCoinPromotionController::ReadTimings() {
    timings_ = RemoteConfigController::GetCoinPromotionInfos();
    UseTimings("Coin promotion",
               {{"WaitingMinutesForItemAvailable", timings_.WaitingMinutesForItemAvailable},
                {"ItemAvailableMinutes", timings_.ItemAvailableMinutes},
                {"WaitingMinutesForNextCoinPromotion", timings_.WaitingMinutesForNextCoinPromotion},
                {"WaitingMinutesForFirstCoinPromotion", timings_.WaitingMinutesForFirstCoinPromotion}},
               timings_.UpdateDuration);
}

// Means something only while an offer runs, because in the pause the same saved time marks the end
// of the last one.
int ShopCoinPromotionController::GetTimeAvailable() const {
    return SecondsLeft(PlayerData::Instance->PlayerDataFile->timebegincoinpromotionstate(),
                       timings_.ItemAvailableMinutes);
}

void ShopCoinPromotionController::CheckCoinPromotionState() {
    if (!IsTutorialPast(TUTORIAL_MAIN_STEP::BATTLE_5)) return;
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    const int lastId = player.currentcoinpromotionid();
    const int minutes = TimeService::GetTotalMinutesFromNow(player.timebegincoinpromotionstate());
    switch (player.currentcoinpromotionstate()) {
        case INIT:
            // If no pack fits, the state becomes idle with id -1, and each later check then tries
            // again without waiting.
            if (minutes < timings_.WaitingMinutesForFirstCoinPromotion || BeginNextAfter(lastId)) return;
            ChangeProfile().set_currentcoinpromotionid(-1);
            ChangeProfile().set_currentcoinpromotionrate(0);
            ChangeProfile().set_currentcoinpromotionstate(IDLE);
            return;
        case IDLE:
            if (lastId >= 0 && !PlayerData::Instance->RetriggerCoinPromotion) return;  // one in a run of the game
            // The full wait is tested first, as it lifts the ban on repeating the last pack. With
            // waits of 1440 and 480 minutes, after 500 minutes any fitting pack but the last may
            // come, after 1500 the last one too.
            if (lastId < 0 || minutes >= timings_.WaitingMinutesForItemAvailable)
                BeginNextAfter(-1);
            else if (minutes >= timings_.WaitingMinutesForNextCoinPromotion)
                BeginNextAfter(lastId);
            return;
        case RUNNING:
            if (CountDown()) return;
            SetRemoveCurrentCoinPromotionItem();
            return Withdraw();
    }
}

bool ShopCoinPromotionController::BeginNextAfter(int currentId) {
    const int now = TimeService::GetCurrentTimeStamp();
    const DesignHelper::NextCoinPromotion next =
        DesignHelper::GetNextCoinPromotionShopId(currentId, now, timings_.WaitingMinutesForItemAvailable, *chance);
    if (next.id < 0) return false;
    userdata::SavedPlayerData& player = ChangeProfile();
    player.set_currentcoinpromotionid(next.id);
    player.set_currentcoinpromotionrate(next.promotionRate);
    player.set_timebegincoinpromotionstate(now);
    player.set_currentcoinpromotionstate(RUNNING);
    // Published once id, rate, start and state are all written, so that whoever reacts finds the
    // complete offer.
    Publish();
    return true;
}

// The id stays in the profile, because the idle state needs it to avoid repeating the same pack.
// It may be -1 or beyond the saved show times, hence the range check.
void ShopCoinPromotionController::SetRemoveCurrentCoinPromotionItem() {
    userdata::SavedPlayerData& player = ChangeProfile();
    const int now = TimeService::GetCurrentTimeStamp(), id = player.currentcoinpromotionid();
    if (id >= 0 && id < player.coinpromotionlastshowtimes_size()) player.set_coinpromotionlastshowtimes(id, now);
    player.set_timebegincoinpromotionstate(now);
    player.set_currentcoinpromotionstate(IDLE);
}
