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

struct PackContents {
    userdata::SHOP_ITEM_ID kind;
    int promotionId;
    std::string name;
    int coins, gems;
    int chestTypeId;
    RewardItems rewards;
};

PackContents ContentsAsOffered(const auto& pack, int gems) {
    return {pack.shopitemid(),
            pack.promotionid(),
            pack.name(),
            pack.rewardcoin(),
            gems,
            pack.chesttypeid(),
            {pack.rewarditems().begin(), pack.rewarditems().end()}};
}

template <class Row>
PackContents ContentsAsDesigned(userdata::SHOP_ITEM_ID kind, const Row& row, std::string_view name, int gems,
                                Random& chance) {
    const int land = static_cast<int>(PlayerData::Instance->GetCurrentMap());
    const ChestDesignInfo chest = DesignHelper::GetDesignPromotionLandPackRewardItem(row.treasure_id, land, chance);
    const int position = static_cast<int>(&row - &design::Rows<Row>()[0]);
    return {kind, position, std::string(name), row.coin, gems, chest._chest_type_id, chest._reward_item_list};
}

// The saved pack is what the player saw. One that has given way to another since is rolled anew.
std::optional<PackContents> FindPackContents(std::string_view productId, Random& chance) {
    if (productId.empty()) return std::nullopt;
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    if (const auto& pack = player.currentpromotionlandpackshopitem(); pack.idstore() == productId)
        return ContentsAsOffered(pack, 0);
    if (const auto& pack = player.currentpromotionlevelpackshopitem(); pack.idstore() == productId)
        return ContentsAsOffered(pack, pack.rewardgem());
    if (const auto* row = design::FirstRow(&design::promo_land_pack::id_store, productId))
        return ContentsAsDesigned(userdata::PROMOTION_LAND_PACK, *row, row->pack_name, 0, chance);
    if (const auto* row = design::FirstRow(&design::promo_exp_offer::id_store, productId))
        return ContentsAsDesigned(userdata::PROMOTION_LEVEL_PACK, *row, row->name, row->gem, chance);
    return std::nullopt;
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
    Random unused;
    return FindPackContents(productId, unused).has_value();
}

bool PackGrant::IsOwned(std::string_view productId) {
    Random unused;
    const std::optional<PackContents> pack = FindPackContents(productId, unused);
    if (!pack) return false;
    const PlayerData& profile = *PlayerData::Instance;
    return pack->kind == userdata::PROMOTION_LAND_PACK ? profile.IsPromotionLandPackPurchased(pack->promotionId)
                                                       : profile.IsPromotionLevelPackPurchased(pack->promotionId);
}

std::optional<BoughtPack> PackGrant::Grant(std::string_view productId, Random& chance) {
    const std::optional<PackContents> pack = FindPackContents(productId, chance);
    if (!pack) return std::nullopt;

    PlayerData& profile = *PlayerData::Instance;
    const bool isLandPack = pack->kind == userdata::PROMOTION_LAND_PACK;
    isLandPack ? MarkLandPackSold(pack->promotionId) : MarkLevelPackSold(pack->promotionId);
    if (pack->coins > 0) profile.AddCoin(pack->coins);
    if (pack->gems > 0) profile.AddGems(pack->gems);
    const int land = static_cast<int>(profile.GetCurrentMap());
    auto chest = ChestOpening::Grant(pack->chestTypeId, pack->rewards, land, false, chance);  // saves it all

    AnalyticGoogleController::LogEventShopItem(pack->name, isLandPack ? "Land_Pack" : "Level_Pack", false);
    return BoughtPack{pack->kind, std::string(productId), pack->coins, pack->gems, pack->chestTypeId, std::move(chest)};
}
