// Designs that come with every bundle and that the game does not read.
#pragma once

#include "design/Tables.h"

namespace design {

// One number for each outcome: defeat, draw, victory.
DESIGN_TABLE(Drop_Rate, 0, int ID, rank, rank_lv; Text currency; int lose_, draw_, win_);
// Like treasure_16 but for the gem column at its end, so the two cannot share one declaration. The
// first column is called treasure_1_id in both; only the table tells them apart.
DESIGN_TABLE(treasure_15, 0, int treasure_1_id, chest_id, land_id, unlock_hour, min_coin, max_coin, common_piece,
             rare_piece, epic_piece, immortal_piece, split_common, split_rare, split_epic, split_immortal, gem);
DESIGN_TABLE(treasure_16, 0, int treasure_1_id, chest_id, land_id, unlock_hour, min_coin, max_coin, common_piece,
             rare_piece, epic_piece, immortal_piece, split_common, split_rare, split_epic, split_immortal);
// The item is a Text here, while the chest tables below name their rewards by number.
DESIGN_TABLE(treasure_achievement, 0, int id; Text item; int min_amount, max_amount, chance);
// Rewards come in pairs of reward and value. Only the first has a range, from min to max; the
// other three have one fixed value.
DESIGN_TABLE(winning_chest, 0, int winning_chest_id, chest_image_id, minute, reward_1, value_1_min, value_1_max,
             reward_2, value_2, reward_3, value_3, reward_4, value_4);
// Five pairs of reward and value, all with fixed values.
DESIGN_TABLE(royal_chest, 0, int ID, chest, reward_1, value_1, reward_2, value_2, reward_3, value_3, reward_4, value_4,
             reward_5, value_5);
DESIGN_TABLE(match_treasure, 0, int id, Result, Gem);
DESIGN_TABLE(open_chest_screen, 0, int screen_id, item_quantity_, row_1, row_2);
DESIGN_TABLE(price_parameters, 0, int id; Text name; int value; Text desc);
DESIGN_TABLE(coin_reserve, 0, int piggy_id, max_coin; float dolla_price; int quantity_trophy_multiply);
DESIGN_TABLE(item_list, 0, int ID; Text name);
DESIGN_TABLE(ads_reward, 0, int ads_reward_id, no_purchase_day, minute_till_next_ads, treasure);
// Three main items and three bonuses, each a pair of item and value. The ID is a Text, unlike that
// of most tables here.
DESIGN_TABLE(promotion_price, 0, Text ID, name;
             int main_item_1, main_value_1, main_item_2, main_value_2, main_item_3, main_value_3, bonus_1,
             bonus_value_1, bonus_2, bonus_value_2, bonus_3, bonus_value_3;
             float price, worth, off; Text price_type);
// All columns are Text, duration too, so a reader would have to parse it before counting with it.
DESIGN_TABLE(promotion_trigger, 0, Text ID, name, duration, time_type, same_pack, trigger);
DESIGN_TABLE(golden_avatar_rule, 0, int golden_avatar_rule_id; Text rule; int value; Text describe);
DESIGN_TABLE(daily_deal_freeoffer, 0, int free_offer_id; Text reward; int min_time_reset_require_to_appear);
// The third reward depends on the land, with a column for each of lands 0 to 2; the first two are
// the same everywhere.
DESIGN_TABLE(daily_gift_new, 0, int daily_reward_id, day, wait_time; Text reward_1, reward_2;
             int reward_3_land_0, reward_3_land_1, reward_3_land_2);
DESIGN_TABLE(daily_special, 0, Text Vip; int xp, xp_amount, trophy, trophy_amount);
DESIGN_TABLE(daily_spin_piece, 0, int ID; Text piece_type; int coin_per_piece; Text min_rank_require;
             int reset_per_sale);
// Has the same columns as price_parameters, but is a table and a row type of its own.
DESIGN_TABLE(invest_parameters, 0, int id; Text name; int value; Text desc);
DESIGN_TABLE(invest_human_price, 0, int id; Text name; int investment_price, iap_price; Text desc);
// The three other races repeat the columns of the human prices, so a column added there appears in
// all four.
DESIGN_TABLE_LIKE(invest_human_price, invest_elf_price, 0);
DESIGN_TABLE_LIKE(invest_human_price, invest_orc_price, 0);
DESIGN_TABLE_LIKE(invest_human_price, invest_undead_price, 0);

}  // namespace design
