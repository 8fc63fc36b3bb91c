// What steers AI opponents: how strong they are, which cards they bring and answer with, where they put them.
#pragma once

#include "design/Tables.h"

namespace design {

// By the player's win count: in which order the answers of a counter row are tried (0 best_choice, 1 choice_2,
// 2 choice_3), from which land the first cards come (percent), and the AI's level.
DESIGN_TABLE(ai_choice_rule, 0, int ai_choice_rule_id, min_sequent_lost_battle, best_choice, choice_2, choice_3,
             ai_lower_land, ai_same_land, ai_higher_land, ai_level_min, ai_level_max);

// Four cards that are fielded together, for each land.
DESIGN_TABLE(fit_unit_land_0, 1, int unit_land_0_id; Text unit_1, unit_2, unit_3, unit_4);
DESIGN_TABLE(fit_unit_land_1, 1, int unit_land_1_id; Text unit_1, unit_2, unit_3, unit_4);
DESIGN_TABLE(fit_unit_land_2, 1, int unit_land_2_id; Text unit_1, unit_2, unit_3, unit_4);
DESIGN_TABLE(fit_unit_land_3, 1, int unit_land_3_id; Text unit_1, unit_2, unit_3, unit_4);

// Three answers to a card of the player, for each land. Several rows of one card: the first comes first.
DESIGN_TABLE(land_0_ai, 0, int ai_team_id; Text User_card, best_choice, choice_2, choice_3);
DESIGN_TABLE_LIKE(land_0_ai, land_1_ai, 0);
DESIGN_TABLE_LIKE(land_0_ai, land_2_ai, 0);
DESIGN_TABLE_LIKE(land_0_ai, land_3_ai, 0);

// Where a card is put in each state of the AI: `position` seen from `place`. The rest are the designers' notes.
DESIGN_TABLE(ai_deploy, 0, int id; Text unit, phase, position, place;
             int group_of_melee, group_of_range, the_wall, tanker, farthest_unit_which_atk_tower, atk_unit,
             atk_melee_unit, the_castle;
             Text left_space_1, center_space_1, right_space_1, left_space_2, center_space_2, right_space_2,
             left_space_3, center_space_3, right_space_3, left_space_4, center_space_4, right_space_4);

// What a unit is good for, what beats it, and how much to attack in which situation (rows by position).
DESIGN_TABLE(Type, 0, int id; Text hero, Type_1, Type_2, Type_3);
DESIGN_TABLE(ai_counter, 0, int id; Text Unit, Top1, Top2, Top3, Top4, Top5);
DESIGN_TABLE(atk_def_percent, 4, int id; Text ai_condition; int atk, def, atk_upgrade, def_upgrade);

// By level, one row each: seconds between two deploys; the levels of castle and cards.
DESIGN_TABLE(ai_level, 1, int id, AI_Level; float reaction_delay_min, reaction_delay_max;
             int number_unit_force_deploy, delay_force);
DESIGN_TABLE(tut_ai_reaction, 6, int tut_ai_reaction_id, battle, reaction_delay_min, reaction_delay_max);
DESIGN_TABLE(level_troop, 13, int level_troop_id, level_user, level_ai_building, common_min, rare_min, epic_min,
             immortal_min, common_max, rare_max, epic_max, immortal_max);
DESIGN_TABLE(card_power, 0, int id, card_power_min, card_power_max, ai_level_min, ai_level_max);
DESIGN_TABLE(Group_Division, 1, int ID, Level, Low_Min, Low_Max, High_Min, High_Max);

DESIGN_TABLE(ai_rate_find_match, 1, int id, lv, ai, human, find_match_min_time, find_match_max_time);
DESIGN_TABLE(find_match, 1, int find_match_id, time_out, max_level, max_land);

// Whole decks by player level; `User_Team` is the designers' list of common ones.
DESIGN_TABLE(Ready_Team, 1, int ID, Lv; Text Unit_1, Unit_2, Unit_3, Unit_4, Unit_5, Unit_6, Unit_7, Unit_8);
DESIGN_TABLE(User_Team, 0, Text Team, Card_1, Card_2, Card_3, Card_4, Card_5);

}  // namespace design
