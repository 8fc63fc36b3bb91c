// Match parameters, player levels, prices, ranks and lands.
#pragma once

#include "design/Tables.h"

namespace design {

// Read by position through ParameterRow, whose entries number 37 as well.
DESIGN_TABLE(parameters, 37, int id; Text parameter; int value; Text description);
// Level n stands at position n - 1.
DESIGN_TABLE(exp_upgrade, 13, int exp_upgrade_id, level, exp_require_, plus_main_base_hp, plus_main_base_damage,
             plus_main_tower_hp, plus_main_tower_damage, plus_titan_hp, plus_titan_damage);
DESIGN_TABLE(Unlock_Pool, 1, int id, level; Text const_unit, Pool_1, Pool_2, Pool_3, Pool_4);
DESIGN_TABLE(upgrade_common_price, 1, int id; Text rarity; int level, piece_require, coin_require, xp_gain);
// Names no columns of its own: it takes those of the common prices, as do the next two.
DESIGN_TABLE_LIKE(upgrade_common_price, upgrade_rare_price, 1);
DESIGN_TABLE_LIKE(upgrade_common_price, upgrade_epic_price, 1);
DESIGN_TABLE_LIKE(upgrade_common_price, upgrade_immortal_price, 1);
DESIGN_TABLE(Time_Upgrade, 3, int id, level, time; float stamina; int cost, upg_point_require_);
DESIGN_TABLE(Rank, 9, int ID; Text name; int min_trophy_1, min_trophy_2, min_trophy_3, max_trophy);
// Must rise in trophy_require, since RowReachedWith searches from the end and stops at the first
// row reached.
DESIGN_TABLE(land_unlock, 1, int land_id; Text name; int trophy_require);
// The position is the MINI_MAP value. name links to land_unlock, English is what gets shown.
DESIGN_TABLE(Land_Name, 1, int id; Text name; int price; Text English);
DESIGN_TABLE(Unlock, 1, int id, level, exp_upgrade, exp_for_wall, exp_for_castle, Group, Rank, Max_Energy, Min_AI,
             Max_AI);
// Two rows for each land: the victory, then the defeat.
DESIGN_TABLE(Drop, 1, int drop_id, land_id; Text result;
             int plus_coin_1, reduce_trophy_1, plus_trophy_1, plus_coin_2, reduce_trophy_2, plus_trophy_2);
DESIGN_TABLE(drop_training, 1, int drop_training_id, win_coin, lose_coin);
DESIGN_TABLE(rate_down_up_rank, 1, int id, lv_max, winrate, up_rank, down_rank);
// xp is in percent, trophy a plain number.
DESIGN_TABLE(Tome, 5, int id, lv, xp, trophy);

}  // namespace design
