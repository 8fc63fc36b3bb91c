// Match parameters, player levels, prices, ranks, lands and chests.
#pragma once

#include "design/Tables.h"

namespace design {

DESIGN_TABLE(parameters, 37, int id; Text parameter; int value; Text description);
DESIGN_TABLE(exp_upgrade, 1, int exp_upgrade_id, level, exp_require_, plus_main_base_hp, plus_main_base_damage,
             plus_main_tower_hp, plus_main_tower_damage, plus_titan_hp, plus_titan_damage);
DESIGN_TABLE(Unlock_Pool, 1, int id, level; Text const_unit, Pool_1, Pool_2, Pool_3, Pool_4);
DESIGN_TABLE(upgrade_common_price, 1, int id; Text rarity; int level, piece_require, coin_require, xp_gain);
DESIGN_TABLE_LIKE(upgrade_common_price, upgrade_rare_price, 1);
DESIGN_TABLE_LIKE(upgrade_common_price, upgrade_epic_price, 1);
DESIGN_TABLE_LIKE(upgrade_common_price, upgrade_immortal_price, 1);
DESIGN_TABLE(Time_Upgrade, 3, int id, level, time; float stamina; int cost, upg_point_require_);
DESIGN_TABLE(Rank, 9, int ID; Text name; int min_trophy_1, min_trophy_2, min_trophy_3, max_trophy);
DESIGN_TABLE(land_unlock, 1, int land_id; Text name; int trophy_require);
DESIGN_TABLE(Land_Name, 1, int id; Text name; int price; Text English);
DESIGN_TABLE(Unlock, 1, int id, level, exp_upgrade, exp_for_wall, exp_for_castle, Group, Rank, Max_Energy, Min_AI,
             Max_AI);
DESIGN_TABLE(Drop, 1, int drop_id, land_id; Text result;
             int plus_coin_1, reduce_trophy_1, plus_trophy_1, plus_coin_2, reduce_trophy_2, plus_trophy_2);
DESIGN_TABLE(Daily_Reward, 1, int ID; Text Day; int Talent_Stone, Coin, Tome_Trophy_1, Tome_Trophy_2, Tome_Trophy_3,
                                                Tome_Trophy_4, Tome_Trophy_5, Gem, Treasure_Chest);

// Chests: what each kind holds in each land, and the order in which victories bring them.
DESIGN_TABLE(treasure_1, 1, int treasure_1_id, chest_id, land_id; float unlock_hour;
             int min_coin, max_coin, common_piece, rare_piece, epic_piece, immortal_piece);
#define TREASURE_TABLE(Name, id_column)                                                                                \
    DESIGN_TABLE(Name, 1, int id_column, chest_id, land_id, unlock_hour, min_coin, max_coin, common_piece, rare_piece, \
                 epic_piece, immortal_piece, split_common, split_rare, split_epic, split_immortal)
TREASURE_TABLE(treasure_2, treasure_2_id);
TREASURE_TABLE(treasure_3, treasure_3_id);
TREASURE_TABLE(treasure_4, treasure_4_id);
TREASURE_TABLE(treasure_5, treasure_5_id);
TREASURE_TABLE(treasure_6, treasure_6_id);
TREASURE_TABLE(treasure_7, treasure_7_id);
TREASURE_TABLE(treasure_8, treasure_8_id);
TREASURE_TABLE(treasure_9, treasure_9_id);
TREASURE_TABLE(treasure_10, treasure_10_id);
TREASURE_TABLE(treasure_11, treasure_11_id);
TREASURE_TABLE(treasure_12, treasure_12_id);
TREASURE_TABLE(treasure_13, treasure_14_id);
TREASURE_TABLE(treasure_14, treasure_14_id);
#undef TREASURE_TABLE
DESIGN_TABLE(general_cycle, 1, int general_cycle_id; Text cycle; int trophy_require);
#define CYCLE_TABLE(Name, id_column)                                                                                \
    DESIGN_TABLE(Name, 1, int id_column; Text reward_1, reward_2, reward_3, reward_4, reward_5, reward_6, reward_7, \
                                         reward_8, reward_9, reward_10, reward_11, reward_12, reward_13, reward_14, \
                                         reward_15, reward_16, reward_17, reward_18, reward_19, reward_20)
CYCLE_TABLE(cycle_1, cycle_1_id);
CYCLE_TABLE(cycle_2, cycle_2_id);
#undef CYCLE_TABLE
DESIGN_TABLE(turorial_Chest, 5, int tutorial_chest_id; Text treasure_id;
             int new_character_1, new_character_2, new_character_3, new_character_4);
DESIGN_TABLE(star_chest_rule, 1, int star_chest_rule_id; Text treasure_id; int star_require);
DESIGN_TABLE(chest_list, 1, int ID; Text sprite_name, name, text_purchase_board);

}  // namespace design
