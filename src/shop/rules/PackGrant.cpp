#include "shop/rules/PackGrant.h"

#include "design/Lookup.h"
#include "design/ShopTables.h"
#include "foundation/TimeService.h"
#include "online/AnalyticGoogleController.h"
#include "profile/NewProfile.h"
#include "profile/PlayerData.h"
#include "shop/rules/Offers.h"
#include "shop/rules/PackOffers.h"

namespace {

struct Pack {
    userdata::SHOP_ITEM_ID kind;
    int promotionId;  // its row in the kind's table
};

struct PackContents {
    std::string name;
    int coins, gems;
    int chestTypeId;
    RewardItems rewards;
};

const userdata::SavedPlayerData& PackOwner() {
    return *PlayerData::Instance->PlayerDataFile;
}

std::optional<Pack> FindPack(std::string_view productId) {
    if (productId.empty()) return std::nullopt;
    if (const auto& pack = PackOwner().currentpromotionlandpackshopitem(); pack.idstore() == productId)
        return Pack{userdata::PROMOTION_LAND_PACK, pack.promotionid()};
    if (const auto& pack = PackOwner().currentpromotionlevelpackshopitem(); pack.idstore() == productId)
        return Pack{userdata::PROMOTION_LEVEL_PACK, pack.promotionid()};
    if (const auto* row = design::FirstRow(&design::promo_land_pack::id_store, productId))
        return Pack{userdata::PROMOTION_LAND_PACK, int(row - &design::Rows<design::promo_land_pack>()[0])};
    if (const auto* row = design::FirstRow(&design::promo_exp_offer::id_store, productId))
        return Pack{userdata::PROMOTION_LEVEL_PACK, int(row - &design::Rows<design::promo_exp_offer>()[0])};
    return std::nullopt;
}

PackContents ContentsAsOffered(const auto& pack, int gems) {
    return {pack.name(),
            pack.rewardcoin(),
            gems,
            pack.chesttypeid(),
            {pack.rewarditems().begin(), pack.rewarditems().end()}};
}

PackContents ContentsAsDesigned(const auto& row, std::string_view name, int gems, Random& chance) {
    const int land = static_cast<int>(PlayerData::Instance->GetCurrentMap());
    const ChestDesignInfo chest = DesignHelper::GetDesignPromotionLandPackRewardItem(row.treasure_id, land, chance);
    return {std::string(name), row.coin, gems, chest._chest_type_id, chest._reward_item_list};
}

// The saved pack is what the player saw. One that has given way to another since is rolled anew.
PackContents ContentsOf(const Pack& pack, std::string_view productId, Random& chance) {
    if (pack.kind == userdata::PROMOTION_LAND_PACK) {
        const auto& offered = PackOwner().currentpromotionlandpackshopitem();
        if (offered.idstore() == productId) return ContentsAsOffered(offered, 0);
        const auto& row = design::Rows<design::promo_land_pack>()[size_t(pack.promotionId)];
        return ContentsAsDesigned(row, row.pack_name, 0, chance);
    }
    const auto& offered = PackOwner().currentpromotionlevelpackshopitem();
    if (offered.idstore() == productId) return ContentsAsOffered(offered, offered.rewardgem());
    const auto& row = design::Rows<design::promo_exp_offer>()[size_t(pack.promotionId)];
    return ContentsAsDesigned(row, row.name, row.gem, chance);
}

void MarkLandPackSold(int promotionId) {
    PlayerData& profile = *PlayerData::Instance;
    userdata::SavedPlayerData& player = *profile.PlayerDataFile;
    if (!profile.IsPromotionLandPackPurchased(promotionId)) player.add_promotionlandpackowneditems(promotionId);
    if (player.currentpromotionlandpackshopitem().promotionid() != promotionId) return;
    *player.mutable_currentpromotionlandpackshopitem() = InitPromotionLandPackShopItem();
}

void MarkLevelPackSold(int promotionId) {
    PlayerData& profile = *PlayerData::Instance;
    userdata::SavedPlayerData& player = *profile.PlayerDataFile;
    if (!profile.IsPromotionLevelPackPurchased(promotionId)) player.add_promotionlevelpackowneditems(promotionId);
    userdata::PromotionLevelPackShopItem& saved = *player.mutable_currentpromotionlevelpackshopitem();
    if (saved.promotionid() != promotionId) return;
    saved.set_currentstate(PACK_STATE::COOL_DOWN);
    saved.set_begintimecount(TimeService::GetCurrentTimeStamp());
}

}  // namespace

bool PackGrant::IsPack(std::string_view productId) {
    return FindPack(productId).has_value();
}

bool PackGrant::IsOwned(std::string_view productId) {
    const std::optional<Pack> pack = FindPack(productId);
    if (!pack) return false;
    const PlayerData& profile = *PlayerData::Instance;
    return pack->kind == userdata::PROMOTION_LAND_PACK ? profile.IsPromotionLandPackPurchased(pack->promotionId)
                                                       : profile.IsPromotionLevelPackPurchased(pack->promotionId);
}

std::optional<BoughtPack> PackGrant::Grant(std::string_view productId, Random& chance) {
    const std::optional<Pack> pack = FindPack(productId);
    if (!pack) return std::nullopt;
    const PackContents contents = ContentsOf(*pack, productId, chance);  // before the offer ends

    PlayerData& profile = *PlayerData::Instance;
    const bool isLandPack = pack->kind == userdata::PROMOTION_LAND_PACK;
    isLandPack ? MarkLandPackSold(pack->promotionId) : MarkLevelPackSold(pack->promotionId);
    if (contents.coins > 0) profile.AddCoin(contents.coins);
    if (contents.gems > 0) profile.AddGems(contents.gems);
    const int land = static_cast<int>(profile.GetCurrentMap());
    auto chest = ChestOpening::Grant({contents.chestTypeId, contents.rewards, land}, chance);  // saves it all

    AnalyticGoogleController::LogEventShopItem(contents.name, isLandPack ? "Land_Pack" : "Level_Pack", false);
    return BoughtPack{pack->kind,    std::string(productId), contents.coins,
                      contents.gems, contents.chestTypeId,   std::move(chest)};
}
