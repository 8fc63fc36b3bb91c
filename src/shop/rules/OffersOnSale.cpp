#include "shop/rules/OffersOnSale.h"

#include "foundation/TimeService.h"
#include "online/RemoteConfigController.h"
#include "profile/PlayerData.h"
#include "profile/RewardCards.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/PackOffers.h"
#include "shop/rules/StorePurchaseService.h"

// An offer's rules may have yet to see that its time is up. `lessMinutes` is the operator's.
static bool IsInTime(int beginStamp, int hours, int lessMinutes) {
    const int64_t seconds = int64_t{hours} * 3600 - int64_t{lessMinutes} * 60;
    return TimedOffer::AreSettingsAwaited() || TimeService::GetTotalSecondsFromNow(beginStamp) < seconds;
}

// Its product may have been withdrawn since the offer began. Of its goods, what counts most are the pieces.
static bool IsWorthOffering(const auto& pack) {
    return !StorePurchaseService::PriceText(pack.idstore()).empty() &&
           DesignHelper::CanUsePieces(int(PlayerData::Instance->GetCurrentMap()));
}

namespace OffersOnSale {

std::optional<AvatarShopItem> GoldenAvatar() {
    const AvatarShopItem skin = DesignHelper::GetDesignShopGoldenAvatarSkinItem();
    if (skin.ShopItemID == userdata::GOLDEN_CARD_NONE) return std::nullopt;
    if (PlayerData::Instance->IsUnlockGoldenSkin(skin.Kind.SoldierRace, skin.Kind.SoldierClass)) return std::nullopt;
    return skin;
}

const userdata::PromotionLandPackShopItem* LandPack(bool isShown) {
    const auto& pack = PlayerData::Instance->PlayerDataFile->currentpromotionlandpackshopitem();
    if (pack.currentstate() != PACK_STATE::SHOWING && pack.currentstate() != PACK_STATE::SHOWING_AGAIN) return nullptr;
    if (!IsWorthOffering(pack)) return nullptr;
    const int lessMinutes = RemoteConfigController::GetLandPackPromotionInfos().ReduceTimeAvailable;
    return isShown || IsInTime(pack.begintimecount(), pack.normalshowduration(), lessMinutes) ? &pack : nullptr;
}

const userdata::PromotionLevelPackShopItem* LevelPack(bool isShown) {
    const auto& pack = PlayerData::Instance->PlayerDataFile->currentpromotionlevelpackshopitem();
    if (pack.currentstate() != PACK_STATE::SHOWING || !IsWorthOffering(pack)) return nullptr;
    const int lessMinutes = RemoteConfigController::GetLevelPackPromotionInfos().ReduceTimeAvailable;
    return isShown || IsInTime(pack.begintimecount(), pack.hoursduration(), lessMinutes) ? &pack : nullptr;
}

}  // namespace OffersOnSale
