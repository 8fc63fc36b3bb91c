// Land packs, level packs, and coins and gems at a better price.
#include <algorithm>

#include "design/Cards.h"
#include "design/Lookup.h"
#include "design/Parameters.h"
#include "design/ShopTables.h"
#include "design/WareNames.h"
#include "engine/core/Text.h"
#include "foundation/LocalizeService.h"
#include "foundation/TimeService.h"
#include "profile/PlayerData.h"
#include "profile/RewardCards.h"
#include "save/StoredCard.h"
#include "shop/rules/Offers.h"

using design::gem_offer_general;
using design::iap;

namespace {

// New pack records get this as their state. It has the same value as PACK_STATE::NONE, so a pack
// fresh from the tables does not read as shown or cooling down.
constexpr int NOT_STARTED = -1;
// Has to stay equal to ShopGemPromotionController::BOUGHT, because the saved offer's state arrives
// here as a plain int. ON_SHOW and EXPIRED differ from it and so lead to the fork for an offer
// that was not bought.
constexpr int GEMS_WERE_BOUGHT = 1;

// Works for row types that have an id_store. The products keep the table's order, and repeated
// ones stay in.
template <class Pack>
std::vector<std::string> ProductsOf() {
    std::vector<std::string> products;
    for (const Pack& pack : design::Rows<Pack>()) products.emplace_back(pack.id_store);
    return products;
}

// Both ends count, so a player exactly at the lowest or the highest level still gets the pack. If
// lowest is above highest, nothing matches.
bool IsBetween(int value, int lowest, int highest) {
    return lowest <= value && value <= highest;
}

// A saved link may be one that newer tables lack: the chain then begins anew.
int NextLink(int link, bool wasBought) {
    const auto* row = design::RowAt<design::gem_offer_cycle>(link);
    if (row == nullptr) return 0;
    return wasBought ? row->buy_next_cycle : row->notbuy_next_cycle;
}

// The item's gemid must be set before this call: a first purchase copies it into
// firstpurchasegemid, which GetDesignGemPromotionIAPItem looks up in place of gemid.
void SetTerms(userdata::GemPromotionItemData& item, const gem_offer_general& terms, bool isFirstPurchase) {
    item.set_displayduration(terms.duration_hour);
    item.set_firstpurchasemultiply(terms.gem_multiply_);
    item.set_offeroffrate(terms.off_rate);
    item.set_isfirstpurchase(isFirstPurchase);
    if (isFirstPurchase) item.set_firstpurchasegemid(item.gemid());
}

}  // namespace

namespace DesignHelper {

// Takes the packs of the given land and of lower ones, in table order. Bought packs stay in the
// list, unlike in the level pack list below, so a caller who wants unbought ones has to filter
// them.
std::vector<userdata::PromotionLandPackShopItem> GetDesignAllAvailablePromotionLandPackItems(int currentLandId) {
    const auto& rows = design::Rows<design::promo_land_pack>();
    std::vector<userdata::PromotionLandPackShopItem> packs;
    for (int id = 0; id < rows.size(); ++id) {
        const design::promo_land_pack& row = rows[id];
        if (row.land_require > currentLandId) continue;
        userdata::PromotionLandPackShopItem& pack = packs.emplace_back();
        pack.set_shopitemid(userdata::PROMOTION_LAND_PACK);
        pack.set_promotionid(id);
        pack.set_currentstate(NOT_STARTED);
        pack.set_name(std::string(row.pack_name));
        pack.set_landrequire(row.land_require);
        pack.set_rewardtreasure(std::string(row.treasure_id));
        pack.set_rewardcoin(row.coin);
        pack.set_dollaprice(row.cost_dolla);
        pack.set_firsttimeshowduration(row.hour_duration_);
        pack.set_normalshowduration(row.hour_duration_per_week);
        pack.set_appearrateathigherland(row.rate_offer_at_higher_land);
        pack.set_idstore(std::string(row.id_store));
    }
    return packs;
}

// A row must fit the level, be unbought and not be the pack now saved. The chest of each row that
// passes is made at once from chance, not just that of the pack the caller picks in the end.
std::vector<userdata::PromotionLevelPackShopItem> GetDesignAllAvailablePromotionLevelPackItems(int currentLevel,
                                                                                               int currentLandId,
                                                                                               Random& chance) {
    const PlayerData& profile = *PlayerData::Instance;
    const auto& rows = design::Rows<design::promo_exp_offer>();
    std::vector<userdata::PromotionLevelPackShopItem> packs;
    for (int id = 0; id < rows.size(); ++id) {
        const design::promo_exp_offer& row = rows[id];
        if (!IsBetween(currentLevel, row.min_offer_level_, row.max_offer_level_)) continue;
        // Purchases are looked up by row index, the number that also goes into promotionid.
        // Reordering the table would therefore assign old purchases to other packs.
        if (profile.IsPromotionLevelPackPurchased(id)) continue;
        // The product is compared, not the row, so another row selling the same product as the
        // current pack drops out too.
        if (row.id_store == profile.PlayerDataFile->currentpromotionlevelpackshopitem().idstore()) continue;
        userdata::PromotionLevelPackShopItem& pack = packs.emplace_back();
        pack.set_shopitemid(userdata::PROMOTION_LEVEL_PACK);
        pack.set_promotionid(id);
        pack.set_currentstate(NOT_STARTED);
        pack.set_name(std::string(row.name));
        pack.set_minlevel(row.min_offer_level_);
        pack.set_maxlevel(row.max_offer_level_);
        pack.set_rewardtreasure(std::string(row.treasure_id));
        pack.set_rewardcoin(row.coin);
        pack.set_rewardgem(row.gem);
        pack.set_dollaprice(row.dolla_price);
        pack.set_worthprice(row.worth);
        pack.set_hoursduration(row.hour_duration);
        pack.set_hoursavailableagain(row.hour_available_again);
        pack.set_idstore(std::string(row.id_store));

        // The chest's contents are copied into the record, so whoever reads the record later sees
        // these rewards without a new draw.
        const ChestDesignInfo chest = GetDesignPromotionLevelPackRewardItem(row.treasure_id, currentLandId, chance);
        pack.set_chesttypeid(chest._chest_type_id);
        pack.set_chestname(std::string(GetRewardUnlocalizeChestNameFromID(chest._chest_type_id)));
        pack.mutable_rewarditems()->Add(chest._reward_item_list.begin(), chest._reward_item_list.end());
    }
    return packs;
}

// Builds the chest first and then goes through its rewards, turning those that stand for pieces of
// some rarity into pieces of a concrete card. The chest is made for currentLandId, but the cards
// are drawn for the map the player is on.
ChestDesignInfo GetDesignPromotionLandPackRewardItem(std::string_view treasureId, int currentLandId, Random& chance) {
    ChestDesignInfo chest = GetDesignChestInfo(ConvertChestNameToId(treasureId), currentLandId, chance);
    const int playersLand = static_cast<int>(PlayerData::Instance->GetCurrentMap());
    Cards named;
    for (userdata::RewardItem& reward : chest._reward_item_list) {
        const std::optional<SOLDIER_RARITY_TYPE> rarity = RarityOfPieces(reward.id());
        // A reward without a rarity is not made of pieces and stays as the chest gave it.
        if (!rarity) continue;
        // Each draw is handed the cards already named for this chest, so the new card must be
        // added to the list before the next draw.
        named.push_back(GetRandomRewardSolderPiece(*rarity, named, playersLand, false, chance));
        WriteCard(named.back(), *reward.mutable_soldierkind());
    }
    return chest;
}

std::vector<std::string> GetDesignLevelPackiAPStoreIDs() {
    return ProductsOf<design::promo_land_pack>();
}
std::vector<std::string> GetDesignLandPackiAPStoreIDs() {
    return ProductsOf<design::promo_exp_offer>();
}

// The first row in table order that fits wins, so the order of rows is their priority. The id
// returned is a row index, and the caller takes a negative one to mean that nothing fits.
NextCoinPromotion GetNextCoinPromotionShopId(int currentId, int now, int waitingMinutes, Random& chance) {
    const userdata::SavedPlayerData& player = *PlayerData::Instance->PlayerDataFile;
    const auto& offers = design::Rows<design::coin_offer>();
    // The index reads both the table and the saved show times, so the loop stops at the shorter of
    // the two. An offer without a saved time is not considered.
    for (int id = 0; id < std::min(offers.size(), player.coinpromotionlastshowtimes_size()); ++id) {
        const design::coin_offer& offer = offers[id];
        // Widened to 64 bits before subtracting, so that an odd saved time cannot overflow an int.
        const int64_t minutes = (int64_t{now} - player.coinpromotionlastshowtimes(id)) / TimeService::MINUTE_SECONDS;
        // The wait holds back just the offer that matches currentId; the others are judged by
        // trophies and coins alone.
        if (offer.coin_offer_id == currentId && minutes < waitingMinutes) continue;
        if (!IsBetween(player.trophyexp(), offer.min_trophy_require, offer.max_trophy_require)) continue;
        if (!IsBetween(player.coin(), offer.min_user_coin_require, offer.max_user_coin_require)) continue;
        return {id, chance.Int(offer.min_off_rate, offer.max_off_rate)};
    }
    return {};
}

// An unknown offer or coin pack gives a default item, which OnSale in the coin controller rejects
// by its CoinValue. The discount multiplies before it divides, since 85 / 100 alone would be 0 in
// integers: a full price of 250 at 15 percent off becomes 250 * 85 / 100 = 212, with the half
// dropped.
CoinPromotionShopItem GetDesignCoinPromotionInfo(int currentId, int currentSaleOffRate) {
    const auto* offer = design::RowAt<design::coin_offer>(currentId);
    if (offer == nullptr) return {};
    const iap* pack = nullptr;
    for (const iap& ware : design::Rows<iap>())
        if (ware.id == offer->coin_id) pack = &ware;  // of two the last
    if (pack == nullptr) return {};
    const int fullPrice = static_cast<int>(pack->price);
    return {.ShopItemID = userdata::PROMOTION_COIN,
            .Name = LocalizeCoinPackName(pack->name).value_or(std::string(pack->name)),
            .EngName = std::string(pack->name),
            .Price = fullPrice * (100 - currentSaleOffRate) / 100,
            .CoinValue = pack->value,
            .RealShopId = pack->id,
            .SaleText = SaleTextOf(std::to_string(currentSaleOffRate)),
            .PriceOld = fullPrice};
}

std::string SaleTextOf(std::string_view percent) {
    return LocalizeService::Instance->Join({"-", std::string(percent) + "%"});
}

// Returns the highest requirement of all rows, not the lowest: with rows asking for 3, 8 and 5 the
// result is 8. An empty table gives 1.
int GetDesignMinLevelBeginGemPromotion() {
    int level = 1;
    for (const gem_offer_general& terms : design::Rows<gem_offer_general>())
        level = std::max(level, terms.min_level_require);
    return level;
}

// A gemid of -1 covers both a link that the table lacks and, by the table's own value, a link
// without an offer. The search below skips either kind.
GemPromotionCycleInfo GetDesignGemPromotionCycleInfo(int cycleid) {
    const auto* link = design::RowAt<design::gem_offer_cycle>(cycleid);
    return {.gemid = link != nullptr ? link->offer_1 : -1};
}

// A negative step starts the chain at cycleId itself; otherwise the search begins at the link
// after it. Links without an offer are passed along the same fork: if link 2 was bought and leads
// to 5, and 5 has no offer but leads to 6 when bought, the result is link 6. If no link has an
// offer, the item comes back with a negative gemid.
userdata::GemPromotionItemData GetDesignNextGemPromotionItem(int cycleId, int step, int state) {
    const bool isFreshStart = step < 0;
    if (isFreshStart) state = 0;
    const bool wasBought = state == GEMS_WERE_BOUGHT;
    int link = isFreshStart ? cycleId : NextLink(cycleId, wasBought);
    // One pass meets every link that can be reached.
    const int links = design::Rows<design::gem_offer_cycle>().size();
    for (int skipped = 0; skipped < links && GetDesignGemPromotionCycleInfo(link).gemid < 0; ++skipped)
        link = NextLink(link, wasBought);

    const GemPromotionCycleInfo offer = GetDesignGemPromotionCycleInfo(link);
    userdata::GemPromotionItemData item;
    item.set_cycleid(link);
    item.set_currentstate(state);
    item.set_gemid(offer.gemid);
    item.set_waitingduration(offer.waitingdays);
    // A gem pack listed as a sale takes precedence over the same pack listed as a first offer, so
    // the order of these lookups decides its terms.
    if (const auto* sale = design::FirstRow(&gem_offer_general::offer_1_id, offer.gemid))
        SetTerms(item, *sale, false);
    else if (const auto* first = design::FirstRow(&gem_offer_general::first_offer_id, offer.gemid))
        SetTerms(item, *first, true);
    else
        item.set_isfirstpurchase(!PlayerData::Instance->IsGemPromotionHasFirstPurchase(offer.gemid));
    return item;
}

// An unknown pack gives an item with an empty IDInStore, which OnSale in the gem controller takes
// as nothing to sell.
InAppPurchaseShopItem GetDesignGemPromotionIAPItem(const userdata::GemPromotionItemData& promotionItem) {
    const bool isFirst = promotionItem.isfirstpurchase();
    const iap* pack = design::FirstRow(&iap::id, isFirst ? promotionItem.firstpurchasegemid() : promotionItem.gemid());
    if (pack == nullptr) return {};
    InAppPurchaseShopItem item{.ShopItemID = userdata::PROMOTION_GEM,
                               .IDInStore = std::string(pack->id_store),
                               .Name = LocalizeGemPackName(pack->name),
                               .Price = pack->price,
                               .Value = pack->value,
                               .EngName = std::string(pack->name)};
    if (isFirst) {
        // A first purchase keeps the price and raises the gems, and ValueOld is the former number
        // of gems: 100 gems at a multiplier of 2 give Value 200 and ValueOld 100.
        item.SalePercent = promotionItem.firstpurchasemultiply();
        item.ValueOld = static_cast<float>(pack->value);
        item.Value = static_cast<int>(item.ValueOld * item.SalePercent);
    } else {
        item.SalePercent = static_cast<float>(promotionItem.offeroffrate());
        // Here ValueOld is a price, not a number of gems. The rate's sign is turned round: a price
        // of 10 with a rate of -50 gives 10 * 1.5 = 15.
        item.ValueOld = pack->price * (1 + item.SalePercent * -0.01f);
    }
    return item;
}

int GetDesignTimeAutoScrollNextItem() {
    return design::Value(design::ParameterRow::TIME_AUTO_SCROLL_NEXT);
}

}  // namespace DesignHelper
