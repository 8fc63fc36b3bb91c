// What the shop sells, and the offers that come and go.
#pragma once

#include "design/Tables.h"

namespace design {

// Wares are found by their position (IAP_DESIGN_INDEX_ID); offers name them by `id`, which differs from 52 on.
DESIGN_TABLE(iap, 89, int id; Text name, id_store; int value; float price);

DESIGN_TABLE(coin_offer, 1, int coin_offer_id, coin_id, min_off_rate, max_off_rate, min_trophy_require,
             max_trophy_require, min_user_coin_require, max_user_coin_require, hour_duration, hour_available_again);
DESIGN_TABLE(gem_offer_general, 1, int gem_offer_general_id, min_level_require, first_offer_id; float gem_multiply_;
             int offer_1_id, off_rate, duration_hour);
// The columns branch on whether an offer was bought: steps 2 and 3 each have an offer and a day
// for either outcome, and the next cycle depends on it too. Two names begin with an underscore,
// and code must spell them so.
DESIGN_TABLE(gem_offer_cycle, 1, int gem_offer_cycle_id, offer_1, offer_2buy_id, offer_2buy_day, _offer_2notbuy_id,
             offer_2notbuy_day, _offer_3buy_id, offer_3buy_day, offer_3notbuy_id, offer_3notbuy_day, buy_next_cycle,
             notbuy_next_cycle);
DESIGN_TABLE(promo_land_pack, 1, int land_pack_id, land_require; Text pack_name; float cost_dolla;
             int hour_duration_, hour_duration_per_week, rate_offer_at_higher_land; Text treasure_id; int coin;
             Text id_store);
DESIGN_TABLE(promo_exp_offer, 1, int exp_offer_id; Text name;
             int min_offer_level_, max_offer_level_, hour_duration, hour_available_again; float dolla_price, worth;
             Text treasure_id; int gem, coin; Text id_store);
DESIGN_TABLE(daily_deal_free_offer, 1, int free_offer_id, slot, min_level_require; Text reward; int appear_rate);
DESIGN_TABLE(daily_deal_chest_offer, 1, int daily_deal_offer_id, slot, land_require; Text offer_treasure;
             int cost_coin, cost_gem, min_users_coin_require, min_users_gem_require);
// The bounds for lands 0 to 3 are spelled out as four pairs of columns; a fifth land needs two
// more here and in whatever reads them.
DESIGN_TABLE(daily_deal_piece, 1, int Daily_Spin_Piece_id, slot, level_require; Text piece_type;
             int coin_per_piece, min_land_0, max_land_0, min_land_1, max_land_1, min_land_2, max_land_2, min_land_3,
             max_land_3);

// Positions in the table `iap`.
struct IAP_DESIGN_INDEX_ID {
    // Being unscoped, the names serve directly as int, as in STORE_PRODUCTS, while the struct
    // keeps them out of namespace design. A name without a number counts on from the one before,
    // so a new one in the middle moves those after it, up to the next explicit number.
    enum : int {
        HANDFUL_OF_GEMS = 0,
        BUNDLE_OF_GEMS,
        SACK_OF_GEMS,
        BOX_OF_GEMS,
        CHEST_OF_GEMS,
        MEGA_CHEST_OF_GEMS,
        TOME_OF_KNOWLEDGE_1,
        TOME_OF_KNOWLEDGE_2,
        TOME_OF_KNOWLEDGE_3,
        TOME_OF_KNOWLEDGE_4,
        TOME_OF_KNOWLEDGE_5,
        TOME_OF_GLORY_1,
        TOME_OF_GLORY_2,
        TOME_OF_GLORY_3,
        TOME_OF_GLORY_4,
        TOME_OF_GLORY_5,
        TREASURE_OF_KNOWLEDGE,
        TREASURE_OF_GLORY,
        GOLDEN_SWORDMAN_AVATAR,
        GOLDEN_AXE_AVATAR,
        GOLDEN_CAVALRY_AVATAR,
        GOLDEN_GIANT_AVATAR,
        GOLDEN_HUNTRESS_AVATAR,
        GOLDEN_LANCER_AVATAR,
        GOLDEN_INFANTRY_AVATAR,
        GOLDEN_BOOM_BAT_AVATAR,
        GOLDEN_GUNNER_AVATAR,
        GOLDEN_DRUID_AVATAR,
        GOLDEN_RIDER_AVATAR,
        GOLDEN_SKELETON_ARMY_AVATAR,
        GOLDEN_GOBLINS_AVATAR,
        GOLDEN_BALLOON_AVATAR,
        GOLDEN_PRIEST_AVATAR,
        GOLDEN_WIND_RIDER_AVATAR,
        GOLDEN_BONE_ARCHER_AVATAR,
        GOLDEN_SHAMAN_AVATAR,
        GOLDEN_BUSH_AVATAR,
        GOLDEN_SUMMONER_AVATAR,
        GOLDEN_AXE_THROWER_AVATAR,
        GOLDEN_DARK_WINGS_AVATAR,
        GOLDEN_TREANT_AVATAR,
        GOLDEN_GUARDIAN_AVATAR,
        GOLDEN_CENTAUR_AVATAR,
        GOLDEN_BEAST_AVATAR,
        GOLDEN_BOOM_SHIP_AVATAR,
        AXE_STICKER,
        TREANT_STICKER,
        QUEEN_STICKER,
        FROZEN_ISLAND,
        OUTPOST,
        FIRELAND,
        // FIRELAND is 50, so counting on would give 51 here. The explicit number leaves position
        // 51 unnamed and starts a new run.
        HANDFUL_OF_COINS = 52,
        BUNDLE_OF_COINS,
        SACK_OF_COINS,
        BOX_OF_COINS,
        CHEST_OF_COINS,
        MEGA_CHEST_OF_COINS,
        HANDFUL_OF_TALENT_STONES,
        BUNDLE_OF_TALENT_STONES,
        SACK_OF_TALENT_STONES,
        BOX_OF_TALENT_STONES,
        CHEST_OF_TALENT_STONES,
        MEGA_CHEST_OF_TALENT_STONES,
        SILVER_CHEST,
        GOLDEN_CHEST,
        RUBY_CHEST,
        BUNDLE_OF_GEMS_SALE,
        SACK_OF_GEMS_SALE,
        BOX_OF_GEMS_SALE,
        CHEST_OF_GEMS_SALE,
        MEGA_CHEST_OF_GEMS_SALE,
        BUNDLE_OF_GEMS_SALE_2 = 86,
        BUNDLE_OF_GEMS_SALE_3
    };
    // 72 to 74 follow right after MEGA_CHEST_OF_GEMS_SALE at 71, but 88 stands apart, hence a list
    // and not a range. These are plain numbers and do not follow when names above move.
    static constexpr int ROYAL_CHESTS[] = {72, 73, 74, 88};
    static constexpr int FIRST_GEM_GIFT = 75, LAST_GEM_GIFT = 77;
    // Gems, stickers and gem sales, by position and not by `id`: BUNDLE_OF_GEMS_SALE_2 stands for
    // 86. Coins, talent stones, tomes and golden avatars are not among them.
    static constexpr int STORE_PRODUCTS[] = {
        HANDFUL_OF_GEMS,    BUNDLE_OF_GEMS,          SACK_OF_GEMS,          BOX_OF_GEMS,
        CHEST_OF_GEMS,      MEGA_CHEST_OF_GEMS,      AXE_STICKER,           TREANT_STICKER,
        QUEEN_STICKER,      BUNDLE_OF_GEMS_SALE,     SACK_OF_GEMS_SALE,     BOX_OF_GEMS_SALE,
        CHEST_OF_GEMS_SALE, MEGA_CHEST_OF_GEMS_SALE, BUNDLE_OF_GEMS_SALE_2, BUNDLE_OF_GEMS_SALE_3};
};
// Checks the run that counts on from HANDFUL_OF_COINS at 52: one name more in it would push this
// one to 72, which ROYAL_CHESTS uses. The run from 0 to 50 is counted apart from it.
static_assert(IAP_DESIGN_INDEX_ID::MEGA_CHEST_OF_GEMS_SALE == 71);

}  // namespace design

namespace GAME_SETTING {
// The slot indices below run from 0 to 5, so an array of this size has a place for each. A further
// slot needs this raised along with its own index.
constexpr int MAX_DAILY_DEAL_SLOT = 6;
constexpr int DAILY_DEAL_FREE_OFFER_SLOT_INDEX = 0;
constexpr int DAILY_DEAL_OFFER_CHEST_SLOT_INDEX = 1;
constexpr int DAILY_DEAL_OFFER_CARD_COMMON_SLOT_INDEX = 2;
constexpr int DAILY_DEAL_OFFER_CARD_RARE_SLOT_INDEX = 3;
constexpr int DAILY_DEAL_OFFER_CARD_EPIC_SLOT_INDEX = 4;
constexpr int DAILY_DEAL_OFFER_CARD_IMMORTAL_SLOT_INDEX = 5;
constexpr int SHOP_CARD_GOLDEN_MAX_ITEM_IN_CYCLE = 10;
}  // namespace GAME_SETTING
