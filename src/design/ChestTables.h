// Chests: what each kind holds in each land, how it looks, and what brings it.
#pragma once

#include <optional>

#include "design/Tables.h"

namespace design {

// Declared on its own because it differs from the other treasures: unlock_hour is a float, and
// there are no split columns. Roll in Chests.cpp notices their absence at compile time and leaves
// each rarity in one part.
DESIGN_TABLE(treasure_1, 1, int treasure_1_id, chest_id, land_id; float unlock_hour;
             int min_coin, max_coin, common_piece, rare_piece, epic_piece, immortal_piece);
// The split columns say into how many rewards the pieces of each rarity are divided. Roll reads
// all columns but the id by name, so a renamed one must be changed there too.
#define TREASURE_TABLE(Name, id_column)                                                                                \
    DESIGN_TABLE(Name, 1, int id_column, chest_id, land_id, unlock_hour, min_coin, max_coin, common_piece, rare_piece, \
                 epic_piece, immortal_piece, split_common, split_rare, split_epic, split_immortal)
// A new treasure table must also be appended to the list in ForEachTreasure, or no chest can be
// rolled from it.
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

// The order in which victories bring them.
DESIGN_TABLE(general_cycle, 1, int general_cycle_id; Text cycle; int trophy_require);
// The number of reward columns is repeated in CHESTS_IN_CYCLE_ROW and in ChestsOf; change all
// three together.
#define CYCLE_TABLE(Name, id_column)                                                                                \
    DESIGN_TABLE(Name, 1, int id_column; Text reward_1, reward_2, reward_3, reward_4, reward_5, reward_6, reward_7, \
                                         reward_8, reward_9, reward_10, reward_11, reward_12, reward_13, reward_14, \
                                         reward_15, reward_16, reward_17, reward_18, reward_19, reward_20)
CYCLE_TABLE(cycle_1, cycle_1_id);
CYCLE_TABLE(cycle_2, cycle_2_id);
#undef CYCLE_TABLE
DESIGN_TABLE(turorial_Chest, 5, int tutorial_chest_id; Text treasure_id;
             int new_character_1, new_character_2, new_character_3, new_character_4);

// Only the first row is consulted by the functions in Chests.cpp, for both the chest and the stars
// it takes.
DESIGN_TABLE(star_chest_rule, 1, int star_chest_rule_id; Text treasure_id; int star_require);
DESIGN_TABLE(chest_list, 1, int ID; Text sprite_name, name, text_purchase_board);
// Each reward column is a reward id and goes with the value column of the same number.
DESIGN_TABLE(levelup_treasure, 1, int id, chest, reward_1, value_1, reward_2, value_2);
// Row order matters: one tome's chances are read from row 0 onwards, the other's from row 5.
DESIGN_TABLE(treasure_tome_chance, 10, int id; Text item; int chance);
// Rows are picked by the numbers of AchievementTreasureRow, so they must not be reordered without
// it.
DESIGN_TABLE(achievement_treasure, 4, int id; Text item; int chance);
DESIGN_TABLE(gacha_chest, 0, int ID; Text name; int chest, item_1, value_1, item_2, value_2, item_3, value_3, item_4,
                                                value_4, item_5, value_5, item_6, value_6);

// Cells name chests and cycles by a number from 1: "treasure_4" is id 3. Nothing: no number follows the underscore.
std::optional<int> IdInName(Text name);

// Calls visit(id, Row{}) for each table of a chest that can be rolled.
template <class Visit>
void ForEachTreasure(Visit visit) {
    // The id is the position in the list below, from 0: treasure_1 gets 0 and treasure_14 gets 13,
    // the same numbers that chest names convert to. Inserting a table in the middle would shift
    // every later id.
    int id = 0;
    // The comma fold calls visit strictly from left to right, which the counting depends on. The
    // rows passed are blank and only carry their type, so visit has to be generic and fetch real
    // rows itself.
    const auto each = [&](auto... row) { (visit(id++, row), ...); };
    each(treasure_1{}, treasure_2{}, treasure_3{}, treasure_4{}, treasure_5{}, treasure_6{}, treasure_7{}, treasure_8{},
         treasure_9{}, treasure_10{}, treasure_11{}, treasure_12{}, treasure_13{}, treasure_14{});
}

// Fewer values than this in ChestsOf would compile and leave blank names at the end; more would
// not compile.
constexpr int CHESTS_IN_CYCLE_ROW = 20;

// Turns numbered columns into an array that can be indexed, for either cycle table: reward_1 lands
// at index 0, reward_20 at 19.
template <class Cycle>
std::array<Text, CHESTS_IN_CYCLE_ROW> ChestsOf(const Cycle& r) {
    return {r.reward_1,  r.reward_2,  r.reward_3,  r.reward_4,  r.reward_5,  r.reward_6,  r.reward_7,
            r.reward_8,  r.reward_9,  r.reward_10, r.reward_11, r.reward_12, r.reward_13, r.reward_14,
            r.reward_15, r.reward_16, r.reward_17, r.reward_18, r.reward_19, r.reward_20};
}

}  // namespace design
