#include "shop/rules/OffersOnSale.h"

#include "foundation/TimeService.h"
#include "profile/PlayerData.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/PackOffers.h"

// An offer's rules may have yet to see that its time is up.
static bool IsInTime(int beginStamp, int hours) {
    return TimeService::GetTotalSecondsFromNow(beginStamp) < int64_t{hours} * 3600;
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
    return isShown || IsInTime(pack.begintimecount(), pack.normalshowduration()) ? &pack : nullptr;
}

const userdata::PromotionLevelPackShopItem* LevelPack(bool isShown) {
    const auto& pack = PlayerData::Instance->PlayerDataFile->currentpromotionlevelpackshopitem();
    if (pack.currentstate() != PACK_STATE::SHOWING) return nullptr;
    return isShown || IsInTime(pack.begintimecount(), pack.hoursduration()) ? &pack : nullptr;
}

}  // namespace OffersOnSale
