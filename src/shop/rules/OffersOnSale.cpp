#include "shop/rules/OffersOnSale.h"

#include "design/Catalogue.h"
#include "design/Offers.h"
#include "foundation/TimeService.h"
#include "profile/PlayerData.h"

namespace OffersOnSale {

std::optional<AvatarShopItem> GoldenAvatar() {
    const AvatarShopItem skin = DesignHelper::GetDesignShopGoldenAvatarSkinItem();
    if (skin.ShopItemID == userdata::GOLDEN_CARD_NONE) return std::nullopt;
    if (PlayerData::Instance->IsUnlockGoldenSkin(skin.Kind.SoldierRace, skin.Kind.SoldierClass)) return std::nullopt;
    return skin;
}

std::optional<CoinPromotionShopItem> Coins() {
    constexpr int RUNNING = 2;
    const userdata::SavedPlayerData& saved = *PlayerData::Instance->PlayerDataFile;
    if (saved.currentcoinpromotionstate() != RUNNING || saved.currentcoinpromotionid() < 0) return std::nullopt;
    return DesignHelper::GetDesignCoinPromotionInfo(saved.currentcoinpromotionid(), saved.currentcoinpromotionrate());
}

std::optional<InAppPurchaseShopItem> Gems(bool isShown) {
    constexpr int IDLE = 2;
    const userdata::SavedPlayerData& saved = *PlayerData::Instance->PlayerDataFile;
    const userdata::GemPromotionItemData& offer = saved.currentgempromotionitem();
    if (offer.cycleid() < 0 || offer.currentstate() != 0) return std::nullopt;
    if (!isShown && saved.currentgempromotionstate() == IDLE) return std::nullopt;
    return DesignHelper::GetDesignGemPromotionIAPItem(offer);
}

const userdata::PromotionLandPackShopItem* LandPack(bool isShown) {
    const auto& pack = PlayerData::Instance->PlayerDataFile->currentpromotionlandpackshopitem();
    if (pack.currentstate() != 0 && pack.currentstate() != 2) return nullptr;
    return isShown || TimeService::GetTotalHoursFromNow(pack.begintimecount()) <= pack.normalshowduration() ? &pack
                                                                                                            : nullptr;
}

const userdata::PromotionLevelPackShopItem* LevelPack(bool isShown) {
    const auto& pack = PlayerData::Instance->PlayerDataFile->currentpromotionlevelpackshopitem();
    if (pack.currentstate() != 0) return nullptr;
    return isShown || TimeService::GetTotalHoursFromNow(pack.begintimecount()) <= pack.hoursduration() ? &pack
                                                                                                       : nullptr;
}

}  // namespace OffersOnSale
