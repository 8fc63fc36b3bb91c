#include "shop/rules/PackGrant.h"

#include "design/Lookup.h"
#include "design/ShopTables.h"
#include "foundation/TimeService.h"
#include "online/AnalyticGoogleController.h"
#include "profile/ChangeProfile.h"
#include "profile/NewProfile.h"
#include "profile/Player.h"
#include "shop/rules/Offers.h"
#include "shop/rules/PackOffers.h"

namespace {

struct Pack {
    userdata::SHOP_ITEM_ID kind;
    int promotionId;  // its row in the kind's table
};

std::optional<Pack> FindPack(std::string_view productId) {
    if (productId.empty()) return std::nullopt;
    if (const auto& pack = Player().currentpromotionlandpackshopitem(); pack.idstore() == productId)
        return Pack{userdata::PROMOTION_LAND_PACK, pack.promotionid()};
    if (const auto& pack = Player().currentpromotionlevelpackshopitem(); pack.idstore() == productId)
        return Pack{userdata::PROMOTION_LEVEL_PACK, pack.promotionid()};
    if (const auto* row = design::FirstRow(&design::promo_land_pack::id_store, productId))
        return Pack{userdata::PROMOTION_LAND_PACK, int(row - &design::Rows<design::promo_land_pack>()[0])};
    if (const auto* row = design::FirstRow(&design::promo_exp_offer::id_store, productId))
        return Pack{userdata::PROMOTION_LEVEL_PACK, int(row - &design::Rows<design::promo_exp_offer>()[0])};
    return std::nullopt;
}

userdata::OrderTerms TermsAsOffered(const auto& pack) {
    userdata::OrderTerms terms;
    terms.set_name(pack.name());
    terms.set_coins(pack.rewardcoin());
    terms.mutable_soldpack()->set_chesttypeid(pack.chesttypeid());
    *terms.mutable_soldpack()->mutable_chest() = pack.rewarditems();
    return terms;
}

userdata::OrderTerms TermsAsDesigned(const auto& row, std::string_view name, Random& chance) {
    const int land = static_cast<int>(PlayerData::Instance->GetCurrentMap());
    const ChestDesignInfo chest = DesignHelper::GetDesignPromotionLandPackRewardItem(row.treasure_id, land, chance);
    userdata::OrderTerms terms;
    terms.set_name(std::string(name));
    terms.set_coins(row.coin);
    terms.mutable_soldpack()->set_chesttypeid(chest._chest_type_id);
    for (const userdata::RewardItem& item : chest._reward_item_list) *terms.mutable_soldpack()->add_chest() = item;
    return terms;
}

// The saved pack is what the player sees. Any other is rolled now.
userdata::OrderTerms ContentsOf(const Pack& pack, std::string_view productId, Random& chance) {
    if (pack.kind == userdata::PROMOTION_LAND_PACK) {
        const auto& offered = Player().currentpromotionlandpackshopitem();
        if (offered.idstore() == productId) return TermsAsOffered(offered);
        const auto& row = design::Rows<design::promo_land_pack>()[size_t(pack.promotionId)];
        return TermsAsDesigned(row, row.pack_name, chance);
    }
    const auto& offered = Player().currentpromotionlevelpackshopitem();
    const bool isOffered = offered.idstore() == productId;
    const auto* row = isOffered ? nullptr : &design::Rows<design::promo_exp_offer>()[size_t(pack.promotionId)];
    userdata::OrderTerms terms = isOffered ? TermsAsOffered(offered) : TermsAsDesigned(*row, row->name, chance);
    terms.set_gems(isOffered ? offered.rewardgem() : row->gem);
    return terms;
}

void MarkLandPackSold(int promotionId) {
    PlayerData& profile = *PlayerData::Instance;
    userdata::SavedPlayerData& player = ChangeProfile();
    if (!profile.IsPromotionLandPackPurchased(promotionId)) player.add_promotionlandpackowneditems(promotionId);
    if (player.currentpromotionlandpackshopitem().promotionid() != promotionId) return;
    *player.mutable_currentpromotionlandpackshopitem() = InitPromotionLandPackShopItem();
}

void MarkLevelPackSold(int promotionId) {
    PlayerData& profile = *PlayerData::Instance;
    userdata::SavedPlayerData& player = ChangeProfile();
    if (!profile.IsPromotionLevelPackPurchased(promotionId)) player.add_promotionlevelpackowneditems(promotionId);
    userdata::PromotionLevelPackShopItem& saved = *player.mutable_currentpromotionlevelpackshopitem();
    if (saved.promotionid() != promotionId) return;
    saved.set_currentstate(PACK_STATE::COOL_DOWN);
    saved.set_begintimecount(TimeService::GetCurrentTimeStamp());
}

}  // namespace

bool PackGrant::IsOwned(std::string_view productId) {
    const std::optional<Pack> pack = FindPack(productId);
    if (!pack) return false;
    const PlayerData& profile = *PlayerData::Instance;
    return pack->kind == userdata::PROMOTION_LAND_PACK ? profile.IsPromotionLandPackPurchased(pack->promotionId)
                                                       : profile.IsPromotionLevelPackPurchased(pack->promotionId);
}

std::optional<userdata::OrderTerms> PackGrant::TermsOf(std::string_view productId, Random& chance) {
    const std::optional<Pack> pack = FindPack(productId);
    if (!pack) return std::nullopt;
    userdata::OrderTerms terms = ContentsOf(*pack, productId, chance);
    terms.mutable_soldpack()->set_kind(pack->kind);
    terms.mutable_soldpack()->set_promotionid(pack->promotionId);
    terms.mutable_soldpack()->set_landid(static_cast<int>(PlayerData::Instance->GetCurrentMap()));
    return terms;
}

BoughtPack PackGrant::Grant(std::string_view productId, const userdata::OrderTerms& terms, Random& chance) {
    const userdata::OrderTerms::Pack& pack = terms.soldpack();
    PlayerData& profile = *PlayerData::Instance;
    const bool isLandPack = pack.kind() == userdata::PROMOTION_LAND_PACK;
    isLandPack ? MarkLandPackSold(pack.promotionid()) : MarkLevelPackSold(pack.promotionid());
    if (terms.coins() > 0) profile.AddCoin(terms.coins());
    if (terms.gems() > 0) profile.AddGems(terms.gems());
    RewardItems contents{pack.chest().begin(), pack.chest().end()};
    ChestOpening::Chest sold(pack.chesttypeid(), std::move(contents), pack.landid());
    sold.isPaidFor = true;
    auto chest = ChestOpening::Grant(std::move(sold), chance);  // saves it all

    AnalyticGoogleController::LogEventShopItem(terms.name(), isLandPack ? "Land_Pack" : "Level_Pack", false);
    return BoughtPack{pack.kind(),  std::string(productId), terms.coins(),
                      terms.gems(), pack.chesttypeid(),     std::move(chest)};
}
