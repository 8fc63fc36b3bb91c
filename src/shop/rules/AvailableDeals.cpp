// The shop's deals of the day: a gift, a chest, and card pieces of each rarity.
#include <algorithm>

#include "design/Cards.h"
#include "design/ChestTables.h"
#include "design/Lookup.h"
#include "design/ShopTables.h"
#include "profile/PlayerData.h"
#include "profile/RewardCards.h"
#include "save/StoredCard.h"
#include "shop/rules/Catalogue.h"
#include "shop/rules/Offers.h"

using design::daily_deal_chest_offer;
using userdata::DailyDealShopItem;

namespace {

// Ties a piece type, as the design table spells it, to the rarity to draw from and the id and name
// of the deal.
struct PieceDeal {
    std::string_view pieceType;
    SOLDIER_RARITY_TYPE rarity;
    userdata::SHOP_ITEM_ID id;
    std::string_view name;
};
// clang-format off
constexpr PieceDeal PIECE_DEALS[] = {
    {"common",   SOLDIER_RARITY_TYPE::COMMON,   userdata::DAILY_DEAL_OFFER_COMMON_PIECE,   "Card Common"},
    {"rare",     SOLDIER_RARITY_TYPE::RARE,     userdata::DAILY_DEAL_OFFER_RARE_PIECE,     "Card Rare"},
    {"epic",     SOLDIER_RARITY_TYPE::EPIC,     userdata::DAILY_DEAL_OFFER_EPIC_PIECE,     "Card Epic"},
    {"immortal", SOLDIER_RARITY_TYPE::IMMORTAL, userdata::DAILY_DEAL_OFFER_IMMORTAL_PIECE, "Card Immortal"},
};
// clang-format on

void Label(DailyDealShopItem& deal, userdata::SHOP_ITEM_ID id, std::string_view name) {
    deal.set_shopitemid(id);
    deal.set_name(std::string(name));
    deal.set_engname(std::string(name));
}

int DrawPieces(const design::daily_deal_piece& row, MINI_MAP land, Random& chance) {
    switch (land) {
        case MINI_MAP::HOLLY: return chance.Int(row.min_land_0, row.max_land_0);
        case MINI_MAP::ICE: return chance.Int(row.min_land_1, row.max_land_1);
        case MINI_MAP::MARSH: return chance.Int(row.min_land_2, row.max_land_2);
        // The last two lands share one range.
        case MINI_MAP::VOLCANO:
        case MINI_MAP::SPACETOWN: return chance.Int(row.min_land_3, row.max_land_3);
    }
    return 0;
}

bool HasCoinsFor(const daily_deal_chest_offer& offer) {
    // Compares with the row's own threshold, not with cost_coin; the two are separate columns.
    return PlayerData::Instance->PlayerDataFile->coin() >= offer.min_users_coin_require;
}
bool HasGemsFor(const daily_deal_chest_offer& offer) {
    return PlayerData::Instance->PlayerDataFile->money() >= offer.min_users_gem_require;
}

// Those that the player can pay for, else the cheapest.
std::vector<daily_deal_chest_offer> ChestsToOffer(std::string_view currentTreasure, MINI_MAP land) {
    std::vector<daily_deal_chest_offer> offers;
    for (const daily_deal_chest_offer& offer : design::Rows<daily_deal_chest_offer>())
        if (offer.offer_treasure != currentTreasure && offer.land_require == static_cast<int>(land))
            offers.push_back(offer);
    // std::ranges::min must not be given an empty range.
    if (offers.empty()) return offers;
    // Copied before the filter, which may erase that very row. Cheapest means the lowest coin
    // threshold, not the lowest price. If the rows ask for 500 and 800 coins and the player has
    // 300, and too few gems for either, both are erased and the 500 row is put back.
    const auto cheapest = std::ranges::min(offers, {}, &daily_deal_chest_offer::min_users_coin_require);
    std::erase_if(offers, [](const auto& offer) { return !HasCoinsFor(offer) && !HasGemsFor(offer); });
    if (offers.empty()) offers.push_back(cheapest);
    return offers;
}

}  // namespace

namespace DesignHelper {

DailyDeals GetDesignAllAvailableDailyDealFreeOfferItems(int userLevel) {
    DailyDeals deals;
    for (const design::daily_deal_free_offer& row : design::Rows<design::daily_deal_free_offer>()) {
        // Only coins and gems are given away: a row that names a chest is no gift.
        const std::optional<CurrencyGift> gift = GetDesignIapCoinGemValueFromId(row.reward);
        // The test for a missing gift has to stand before gift->value is read.
        if (userLevel < row.min_level_require || !gift || gift->value < 1) continue;
        DailyDealShopItem& deal = deals.emplace_back();
        Label(deal, userdata::DAILY_DEAL_FREE_OFFER, gift->realName);
        // Only carried along here: every row that passes becomes a deal, whatever its rate.
        deal.set_appearrate(row.appear_rate);
        deal.set_value(gift->value);
        deal.set_type(gift->type);
    }
    return deals;
}

DailyDeals GetDesignAllAvailableDailyDealChestOfferItems(std::string_view currentTreasure, MINI_MAP currentMapId,
                                                         Random& chance) {
    DailyDeals deals;
    for (const daily_deal_chest_offer& offer : ChestsToOffer(currentTreasure, currentMapId)) {
        DailyDealShopItem deal;
        // The chest's name serves as the deal's name. GetDesignDailyDealChestOfferRewardItem turns
        // a stored deal's name back into a chest id, so it must not become a display text.
        Label(deal, userdata::DAILY_DEAL_OFFER_CHEST, offer.offer_treasure);
        // Taken before the deal is added, so the indexes run 0, 1, 2 and match the positions in
        // the list.
        deal.set_index(static_cast<int>(deals.size()));
        deal.set_value(1);
        deal.set_type(userdata::CHEST);
        // Each deal gets one price. Enough coins means coins, and enough gems alone means gems.
        // Chance decides only when the player has neither, so in the other cases no random number
        // is drawn.
        if (HasCoinsFor(offer) || (!HasGemsFor(offer) && chance.Int(0, 2) == 0))
            deal.set_coinprice(offer.cost_coin);
        else
            deal.set_gemprice(offer.cost_gem);
        deals.push_back(std::move(deal));
    }
    return deals;
}

// Makes one deal for each row of the table, even if no card can be set. Such a deal still has its
// count, price and level but no soldierkind, and that absence is what marks it.
DailyDeals GetDesignAllAvailableDailyDealCardPieceItems(Random& chance) {
    const MINI_MAP land = PlayerData::Instance->GetCurrentMap();
    DailyDeals deals;
    Cards offered;
    for (const design::daily_deal_piece& row : design::Rows<design::daily_deal_piece>()) {
        DailyDealShopItem& deal = deals.emplace_back();
        const PieceDeal* kind = std::ranges::find(PIECE_DEALS, row.piece_type, &PieceDeal::pieceType);
        if (kind != std::end(PIECE_DEALS)) {
            Label(deal, kind->id, kind->name);
            // The cards drawn so far are passed in with each draw, and the result joins them for
            // the next row.
            offered.push_back(GetRandomRewardSolderPiece(kind->rarity, offered, static_cast<int>(land), false, chance));
            // A finished card is drawn only when all of this rarity are. Nothing could use its pieces: no deal.
            if (!PlayerData::Instance->IsMaxLevelCard(offered.back()))
                WriteCard(offered.back(), *deal.mutable_soldierkind());
        }
        // Has to come before the price, which reads the count back: 15 pieces at 20 coins each
        // cost 300.
        deal.set_value(DrawPieces(row, land, chance));
        deal.set_coinprice(row.coin_per_piece * deal.value());
        deal.set_type(userdata::CARD);
        deal.set_requirelevel(row.level_require);
    }
    return deals;
}

ChestDesignInfo GetDesignDailyDealChestOfferRewardItem(Random& chance) {
    const auto& deals = PlayerData::Instance->PlayerDataFile->dailydealslotdatas();
    // A profile with too few stored deals to reach the chest's slot gives an empty result.
    if (deals.size() <= GAME_SETTING::DAILY_DEAL_OFFER_CHEST_SLOT_INDEX) return {};
    const DailyDealShopItem& deal = deals[GAME_SETTING::DAILY_DEAL_OFFER_CHEST_SLOT_INDEX];
    // The land comes from the stored deal, not from where the player is now, so moving on does not
    // change which land's chest is opened.
    return GetDesignChestInfo(ConvertChestNameToId(deal.name()), deal.landid(), chance);
}

int GetDesignDailyDealChestID(std::string_view chestName) {
    const auto* chest = design::FirstRow(&design::gacha_chest::name, chestName);
    // 0 stands for a name that the chest table does not hold.
    return chest != nullptr ? chest->ID : 0;
}

}  // namespace DesignHelper
