// The statistics of units, spells, towers and structures, one row a level. Distances and speeds are in design pixels,
// 100 to a world unit.
#pragma once

#include "design/Tables.h"

namespace design {

// Humans and elves.
DESIGN_TABLE(Swordman, 3, int id, level, Cost, Hit_Point, Damage; Text Target; int Range, Range_Back, Range_Find;
             float Hit_Speed; int Move_Speed; float Deploy_Time; int Size; float damage_per_second);
// Swordman's columns in the same order with Range_Dame added at the end. By the scale above, a
// range of 150 means 1.5 world units.
DESIGN_TABLE(Gunner, 3, int id, level, Cost, Hit_Point, Damage; Text Target; int Range, Range_Back, Range_Find;
             float Hit_Speed; int Move_Speed; float Deploy_Time; int Size; float damage_per_second; int Range_Dame);
// Deploy_Time is an int here but a float for Swordman, so this table can't borrow that layout, and
// a deploy time of half a second has no place in it.
DESIGN_TABLE(Giant, 3, int id, level, Cost, Hit_Point, Damage; Text Target; int Range, Range_Back, Range_Find;
             float Hit_Speed; int Move_Speed, Deploy_Time, Size; float damage_per_second);
// Takes over Swordman's columns, as Lancer, Infantry and Rider do; a column renamed or added there
// changes all of them.
DESIGN_TABLE_LIKE(Swordman, Cavalry, 3);
// Range_Dame stands before Hit_Speed, whereas Gunner has it last. Read it by name, not by
// position.
DESIGN_TABLE(Priest, 3, int id, level, Cost, Hit_Point, Damage; Text Target;
             int Range, Range_Back, Range_Find, Range_Dame; float Hit_Speed; int Move_Speed; float Deploy_Time;
             int Size; float damage_per_second);
DESIGN_TABLE_LIKE(Swordman, Lancer, 3);
// Hit_Speed is a whole number here, so Damage / Hit_Speed is an integer division: 100 / 3 gives
// 33, where Swordman's float column would give 33.3. Convert one side first if the fraction
// matters.
DESIGN_TABLE(Balloon, 3, int id, level, Cost, Hit_Point, Damage; Text Target;
             int Range, Range_Back, Range_Find, Range_Bomb, Hit_Speed, Move_Speed, Deploy_Time, Size;
             float damage_per_second);
// The table is called Infantry, but DESIGN_NAMES maps the card "infantry" to the class Gladiator.
DESIGN_TABLE_LIKE(Swordman, Infantry, 3);
// There is no damage_per_second column, so code shared by all units can't count on one. The
// spelling "damge" is part of the member names and has to be repeated wherever they are read.
DESIGN_TABLE(Helicopter, 3, int id, level, Cost, Hit_Point, Damage; Text Target; int Range, Range_Back, Range_Find;
             float Hit_Speed; int Move_Speed; float Deploy_Time; int Size, AOE, Burn_duration, Hit_Rate;
             float duration_unit; int decrease_damge_atk_tower, decrease_damge_atk_gate, decrease_damge_atk_castle);
// Burn_duration is a float here and an int for Helicopter, and Duration_unit has a capital that
// Helicopter's column lacks. Code written for one of the two won't compile or round the same for
// the other.
DESIGN_TABLE(Bandit, 3, int id, level, Cost, Hit_Point, Damage; Text Target; int Range, Range_Back, Range_Find;
             float Hit_Speed; int Move_Speed, Deploy_Time, Size, Damage_AOE; float Burn_duration, Duration_unit;
             int Stun_AOE, Stun_Duration; Text stun_not_effect_on);
// From here on many tables spell their columns in lower case. C++ tells hit_point from Hit_Point,
// so a template that reads one spelling compiles for only part of the units.
DESIGN_TABLE(Huntress, 3, int id, level, cost, hit_point, damage; Text target; int range, range_back, range_find;
             float hit_speed; int move_speed; float deploy_time; int size, damage_per_second);
DESIGN_TABLE(Druid, 3, int id, level, cost, hit_point, damage; Text target; int range, range_back, range_find;
             float duration, hit_speed; int move_speed; float deploy_time; int size, damage_per_second;
             float duration_unit);
// The table is Centaur and the class is Centaurus. The two buff columns are whole numbers, so a
// duration of 2.5 can't be kept.
DESIGN_TABLE(Centaur, 3, int id, level, cost, hit_point, damage; Text target;
             int range, range_back, range_find, range_dame; float hit_speed; int move_speed, deploy_time, size;
             float damage_per_second; int buff_team_speed_duration, buff_team_speed_percent);
// The cooldown is a column apart from hit_speed; both may be fractions, so neither should pass
// through an int on the way to the record.
DESIGN_TABLE(Treant, 3, int id, level, cost, hit_point, damage; Text target; int range, range_back, range_find;
             float cooldown, hit_speed; int move_speed; float deploy_time; int size; float damage_per_second);
// The lower-case twin of Swordman: the same columns, order and types. Grove_3, Skeleton, Fletcher
// and Skeleton_sum borrow this layout, so an edit here reaches those four as well.
DESIGN_TABLE(Grove, 3, int id, level, cost, hit_point, damage; Text target; int range, range_back, range_find;
             float hit_speed; int move_speed; float deploy_time; int size; float damage_per_second);
DESIGN_TABLE_LIKE(Grove, Grove_3, 3);
// Differs from Grove only in deploy_time, which is an int here; that alone keeps it from borrowing
// the layout.
DESIGN_TABLE(Angel, 3, int id, level, cost, hit_point, damage; Text target; int range, range_back, range_find;
             float hit_speed; int move_speed, deploy_time, size; float damage_per_second);
DESIGN_TABLE(Sentry, 0, int id, level, cost, hit_point, damage; Text target;
             int range, range_back, range_find, max_bounce, hit_speed, move_speed; float deploy_time;
             int size, damage_per_second);
DESIGN_TABLE(Core_notuse, 0, int id, level, cost, hit_point, min_damage, Stage_1_dame, Stage_2_dame, max_damage;
             Text target;
             int range, range_back, range_find, hit_speed, move_speed, deploy_time, size, damage_per_second);

// Orcs and undead.
DESIGN_TABLE(Beast, 3, int id, level, cost, hit_point, damage, cleave_dame; Text target;
             int range, range_back, range_find; float hit_speed; int move_speed; float deploy_time; int size;
             float damage_per_second; Text skill_not_effect_on; float stunning_duration; int aoe_range);
DESIGN_TABLE(Spearman, 3, int id, level, cost, hit_point, damage; Text target;
             int range, range_back, range_find, number_spear; float hit_speed; int move_speed; float deploy_time;
             int size; float chain_combo_delay, damage_per_second);
// The effect's duration and dame_reduce stand between the ranges and hit_speed, and aoe follows
// size.
DESIGN_TABLE(Shaman, 3, int id, level, cost, hit_point, damage; Text target; int range, range_back, range_find;
             float duration; int dame_reduce; float hit_speed; int move_speed; float deploy_time; int size, aoe;
             float damage_per_second);
DESIGN_TABLE_LIKE(Swordman, Rider, 3);
// Spelled with capitals like Swordman and Rider, unlike the other orc tables. Range_Damage is a
// column of its own beside Range, so the two may differ.
DESIGN_TABLE(Axe, 3, int id, level, Cost, Hit_Point, Damage; Text Target;
             int Range, Range_Damage, Range_Back, Range_Find; float Hit_Speed; int Move_Speed; float Deploy_Time;
             int Size; float damage_per_second);
// Both hit_speed and damage_per_second are ints, so a rate worked out from damage and hit_speed
// loses its fraction unless one side is converted first.
DESIGN_TABLE(Horde, 3, int id, level, cost, hit_point, damage; Text target;
             int range, range_back, range_find, hit_speed, move_speed; float deploy_time; int size, damage_per_second);
// Health has two columns, hit_point and hp_flying_state; reading hit_point alone leaves the flying
// state out.
DESIGN_TABLE(Wings_Rider, 3, int id, level, cost, hit_point, hp_flying_state, damage; Text target;
             int range, range_back, range_find; float hit_speed; int move_speed; float deploy_time; int size;
             float damage_per_second);
DESIGN_TABLE(Bazooka, 3, int id, level, cost, hit_point, damage; Text target; int range, range_back, range_find;
             float hit_speed; int move_speed; float deploy_time; int size; float damage_per_second;
             int aoe, ammo, reload_time);
DESIGN_TABLE_LIKE(Grove, Skeleton, 3);
DESIGN_TABLE_LIKE(Grove, Fletcher, 3);
// One row describes two units: the plain columns belong to the necromancer and those ending in
// _ske to its skeleton. The halves differ in type and spelling: hit_speed is a float but
// hit_speed_ske an int, and move_speed becomes movespeed_ske.
DESIGN_TABLE(Necromancer, 3, int id, level, cost, hit_point, damage; Text target; int range, range_back, range_find;
             float cooldown, hit_speed; int move_speed, deploy_time, size, hit_point_ske, damage_ske; Text target_ske;
             int range_ske, range_find_ske, hit_speed_ske, movespeed_ske, size_ske; float damage_per_second);
// The shared columns are capitalised as in Swordman, but the area and chain columns at the end are
// in lower case, so both spellings meet in one row.
DESIGN_TABLE(Dragon, 3, int id, level, Cost, Hit_Point, Damage, Cleave_Dame; Text Target;
             int Range, Range_Back, Range_Find, Range_Dame; float Hit_Speed; int Move_Speed; float Deploy_Time;
             int Size; float damage_per_second; int max_aoe_targets, aoe_range; float chain_duration, chain_delay);
// The columns slow_duration, slow_percent and slow_atk return under the same names and as ints in
// Boomship and Frozen_Field, so code that reads them can serve all three tables.
DESIGN_TABLE(Boombat, 3, int id, level, cost, hit_point, damage; Text target;
             int range, range_back, range_find, range_dame, hit_speed, move_speed; float deploy_time;
             int size, slow_duration, slow_percent, slow_atk; float damage_per_second);
// Three sizes stand in one row: size, size_explode and size_summon. Mixing them up still compiles,
// as all are ints.
DESIGN_TABLE(Boomship, 3, int id, level, cost, hit_point, damage, cleave_dame; Text target;
             int range, range_back, range_find, range_dame; float hit_speed;
             int move_speed, deploy_time, size_explode, size; float cooldown;
             int size_summon, slow_duration, slow_percent, slow_atk, damage_per_second, burning_range,
             ground_burning_duration;
             float duration_unit);
// "damage_incease" lacks an r while castle_damage_increase has it; both spellings are the real
// member names.
DESIGN_TABLE(Void, 3, int id, level, cost, hit_point, damage; Text target; int range, range_back, range_find;
             float hit_speed; int move_speed, deploy_time, size; float damage_per_second;
             int damage_incease, castle_damage_increase);
// Has the columns of Skeleton but is a table of its own, since Rows picks a table by its type. A
// change to the rows of one doesn't touch the other.
DESIGN_TABLE_LIKE(Grove, Skeleton_sum, 3);
// The area is given as height and width instead of a single aoe number. The three decrease columns
// are named as in Helicopter, but Duration_unit is capitalised here.
DESIGN_TABLE(Core, 3, int id, level, cost, hit_point, damage; Text target; int range, range_back, range_find;
             float hit_speed; int move_speed; float deploy_time;
             int size, range_aoe_height, range_aoe_width, Regen, Burn_duration; float Duration_unit;
             int decrease_damge_atk_tower, decrease_damge_atk_gate, decrease_damge_atk_castle);
// speed_hook_multiply is an int, so it can hold 2 but not 1.5, while hook_throw_time may be a
// fraction.
DESIGN_TABLE(Prism, 3, int id, level, cost, hit_point, damage; Text target; int range, range_back, range_find;
             float hit_speed; int move_speed; float deploy_time; int size, Regen, Hook_range, stun_aoe, Stun_Duration;
             Text stun_not_effect_on; int speed_hook_multiply; float hook_throw_time);

// Spells, towers, castle and wall.
DESIGN_TABLE(Frozen_Field, 3, int id, level, Cost, Damage; Text Target;
             int Life_time, impact_aoe, Deploy_Time, slow_duration, slow_percent, slow_atk, effetct_on_tower_base);
// Lifetime is one word here but Life_time in Frozen_Field and Portal.
DESIGN_TABLE(Defending_Wave, 3, int id, level, Cost, Damage; Text Target;
             int Lifetime, Move_Speed, Deploy_Time, Size, pushback_range, impact_aoe; float stun_duration);
// The one spell table with Hit_Point; the other four have no health column to copy.
DESIGN_TABLE(Portal, 3, int id, level, Cost, Hit_Point, Damage; Text Target;
             int Life_time, Range, Range_damge, Range_Find, Hit_Speed, Move_Speed, Deploy_Time, Size, Time_teleport,
             damage_per_second);
// Not to be confused with Cannon_Ball below: this one has cost, damage and burning, that one hit
// points, ranges and two damage columns of its own.
DESIGN_TABLE(Cannonball, 3, int id, level, cost, damage; Text target;
             int move_speed, deploy_time, impact_aoe, damage_per_second, burning_range, ground_burning_duration;
             float duration_unit; int effetct_on_tower_base);
// Has no range, size or deploy time, so a record built from this row must get those values
// elsewhere or leave them unset.
DESIGN_TABLE(Death, 3, int id, level, cost, damage; Text target; int instant_kill);
DESIGN_TABLE(Ballista_Tower, 3, int id, level, cost, hit_point, damage; Text target; int range, range_back, range_find;
             float hit_speed; int deploy_time, tower_damge, size);
DESIGN_TABLE(Main_Base, 1, int id, level, base_hp, base_dame; Text target; int range, range_find; float hit_speed;
             int aoe, max_targets);
// The underscores in _tower_hp and upg_point_give_ belong to the member names. The leading one is
// legal, since a lower-case letter follows it and the name isn't global.
DESIGN_TABLE(Main_Tower, 3, int id, level, _tower_hp, tower_dame; Text target; int range, range_find; float hit_speed;
             int upg_point_give_);
DESIGN_TABLE(Cannon_Ball, 0, int id, level, hit_point, deploy_time; Text target;
             int range, range_find, hit_speed, tower_damge, enemy_damge, size, cost);

}  // namespace design
