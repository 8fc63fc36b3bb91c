// What card upgrades and talents add, and the catalogue of the cards.
#pragma once

#include "design/Tables.h"

namespace design {

// The catalogue.
DESIGN_TABLE(Summary_human, 10, int id; Text name, type; int mass, range; Text desc, english, rarity, unlock_land;
             int upg_point_give);
// Takes over the columns of Summary_human, as Summary_Tower does below, so a change to that list
// reaches all three.
DESIGN_TABLE_LIKE(Summary_human, Summary_elf, 7);
// Has a list of its own because the column is spelt English here and english for humans. Code for
// both must use the fitting name.
DESIGN_TABLE(Summary_orc, 8, int id; Text name, type; int mass, range; Text desc, English, rarity, unlock_land;
             int upg_point_give);
// mass is a float here and an int in the other catalogues, so shared code must not store it in an
// int.
DESIGN_TABLE(Summary_undead, 10, int id; Text name, type; float mass; int range;
             Text desc, English, rarity, unlock_land; int upg_point_give);
// Without type, mass, range and desc. The rarity must be one of the four words that FindFault
// knows, as in each catalogue with that column.
DESIGN_TABLE(Summary_Spell, 1, int id; Text name, english, rarity, unlock_land; int upg_point_give);
// FindFault finds Size by its name and wants 1 to 30; under another name the column would escape
// that check.
DESIGN_TABLE(titan_unit, 2, int id, Hit_Point, Damage; Text Target; int Range, Range_Back, Range_Find; float Hit_Speed;
             int Move_Speed; float Deploy_Time; int Size, cost; float titan_stun_duration);
// The value is text, but the first three rows must read as numbers, or FindFault complains.
DESIGN_TABLE(titan_parameters, 3, int id; Text name, value, desc);
DESIGN_TABLE_LIKE(Summary_human, Summary_Tower, 1);
// There is no rarity or unlock_land here, so the rarity check passes over this table.
DESIGN_TABLE(summary_titan, 1, int id; Text name, type; int mass, range; Text desc, English; int upg_point_give);
DESIGN_TABLE(rarity, 4, int id; Text name);
// One row is a whole team, with its five cards side by side.
DESIGN_TABLE(original_user_team, 1, int original_team_id; Text char_1, char_2, char_3, char_4, char_5);

// What reaching each card level adds.
DESIGN_TABLE(ug_angel, 1, int ID; Text character; int level, add_hit_point, add_damage, reduce_atk_speed,
                                                  add_move_speed, add_range, reduce_deploy, add_area_damage);
// From here to ug_wings_rider all tables have the columns of ug_angel; one added there appears in
// each of them.
DESIGN_TABLE_LIKE(ug_angel, ug_axe, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_balloon, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_bandit, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_beast, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_boombat, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_boomship, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_cavalry, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_centaur, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_core, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_dragon, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_druid, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_fletcher, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_giant, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_grove, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_gunner, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_helicopter, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_horde, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_huntress, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_infantry, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_lancer, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_necromancer, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_priest, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_rider, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_rocketnouse, 0);
DESIGN_TABLE_LIKE(ug_angel, ug_shaman, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_skeleton, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_spearman, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_swordman, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_treant, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_void, 1);
DESIGN_TABLE_LIKE(ug_angel, ug_wings_rider, 1);
// The wider list, shared by the eight tables from here to ug_rocket: it adds stamina, count,
// summon, width and time of effect. add_area_damage stands at another place than in ug_angel, so
// go by names, not positions.
DESIGN_TABLE(ug_ballista, 1, int ID; Text character;
             int level, add_hit_point, add_damage, reduce_atk_speed, add_move_speed, add_range, reduce_deploy,
             reduce_stamina, add_count, add_summon, add_area_damage, add_width, add_time_effect);
DESIGN_TABLE_LIKE(ug_ballista, ug_cannonball, 1);
DESIGN_TABLE_LIKE(ug_ballista, ug_death, 1);
DESIGN_TABLE_LIKE(ug_ballista, ug_defending, 1);
DESIGN_TABLE_LIKE(ug_ballista, ug_freeze, 1);
DESIGN_TABLE_LIKE(ug_ballista, ug_portal, 1);
DESIGN_TABLE_LIKE(ug_ballista, ug_prism, 1);
DESIGN_TABLE_LIKE(ug_ballista, ug_rocket, 1);

// Talents: four rows a card, two branches at each of the levels 2 and 3; and what they cost.
DESIGN_TABLE(human_talent, 1, int ID; Text character; int talent, side, add_hit_point, add_damage;
             float reduce_atk_speed;
             int add_move_speed, add_range, reduce_deploy, reduce_stamina, add_count, add_summon, add_area_damage);
// In these four talent tables reduce_atk_speed is a float, while the upgrade tables above and the
// two talent tables below have an int.
DESIGN_TABLE_LIKE(human_talent, elf_talent, 1);
DESIGN_TABLE_LIKE(human_talent, orc_talent, 1);
DESIGN_TABLE_LIKE(human_talent, undead_talent, 1);
// The card is named by the text in SPELL, and there is no ID column. add_time_effect may have a
// fraction here.
DESIGN_TABLE(spell_talent, 0, Text SPELL;
             int talent, side, add_hit_point, add_damage, reduce_atk_speed, add_move_speed, add_range, reduce_deploy,
             reduce_stamina, add_count, add_summon, add_area_damage, add_width;
             float add_time_effect; int reduce_hp);
// ID is a text, unlike the number in human_talent. The other names match spell_talent, but
// add_time_effect is a whole number.
DESIGN_TABLE(tower_talent, 1, Text ID; int talent, side, add_hit_point, add_damage, reduce_atk_speed, add_move_speed,
                                       add_range, reduce_deploy, reduce_stamina, add_count, add_summon, add_area_damage,
                                       add_width, add_time_effect, reduce_hp);
DESIGN_TABLE(talent_general, 10, int talent_general_id; Text talent, name, description);
// The price depends on the card and the level. There is no column for the side, so both branches
// of a level cost the same.
DESIGN_TABLE(human_price, 1, int id; Text name; int talent_lv_2, talent_lv_3, reset_price);
DESIGN_TABLE_LIKE(human_price, elf_price, 1);
DESIGN_TABLE_LIKE(human_price, orc_price, 1);
DESIGN_TABLE_LIKE(human_price, undead_price, 1);
DESIGN_TABLE_LIKE(human_price, spell_price, 1);
DESIGN_TABLE_LIKE(human_price, tower_price, 1);

}  // namespace design
