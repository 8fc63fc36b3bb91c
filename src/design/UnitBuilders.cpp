/*
 * Builds the battle record of a unit from its race, class and level by joining table rows with
 * constants kept here. BuildUnit picks the race's list of UnitKind entries and its summary table;
 * Build finds the entry, runs its fill function and then adds the summary, text keys, timings and
 * prefab paths. A fill function copies the common columns first and the unit's own ones after, so
 * that the latter can replace the former. Titans bypass the lists and share one set of numbers.
 * Levels count from 1.
 */
#include "design/UnitBuilders.h"

#include <algorithm>

#include "design/CardTables.h"
#include "design/TextIds.h"
#include "design/UnitNames.h"
#include "design/UnitTables.h"

namespace design {
namespace {

using C = SOLDIER_CLASS;
using S = SUMMARY_ORDER;
using T = LANGUAGE_TEXT_ID;

// The columns that every unit table has, in either spelling.
template <class Row>
void FillFromRow(Ser_Soldier& unit, const Row& row) {
    // Takes the cells by position, so that both spellings below share one set of assignments. Most
    // parameters are plain int, and two arguments swapped in a call would still compile, so keep
    // their order. The pause and the deploy time are auto because their columns may hold
    // fractions, which an int would cut off.
    const auto fill = [&](int cost, int hitPoints, int damage, Text target, int range, int rangeBack, int rangeFind,
                          auto pause, int speed, auto deployTime, int size) {
        unit.Cost = cost;
        unit.Hp = hitPoints;
        // The tables have a single damage number, so the range starts with equal ends; a DAMAGE
        // talent later raises both by the same amount.
        unit.MinDamage = unit.MaxDamage = damage;
        unit.Target_Types = DesignHelper::GetSoldierTypesFromString(target);
        unit.Range = static_cast<float>(range);
        unit.RangeBack = static_cast<float>(rangeBack);
        unit.RangeFind = static_cast<float>(rangeFind);
        unit.Attack_Speed = static_cast<float>(pause);
        unit.Speed = static_cast<float>(speed);
        unit.Deploy_Time = static_cast<float>(deployTime);
        unit.Size = size;
    };
    // One column, Hit_Point, decides the spelling for the whole row. The branch not taken is
    // discarded for that Row type, so the names it lacks do no harm; a row that mixed both
    // spellings would not compile.
    if constexpr (requires { row.Hit_Point; })
        fill(row.Cost, row.Hit_Point, row.Damage, row.Target, row.Range, row.Range_Back, row.Range_Find, row.Hit_Speed,
             row.Move_Speed, row.Deploy_Time, row.Size);
    else
        fill(row.cost, row.hit_point, row.damage, row.target, row.range, row.range_back, row.range_find, row.hit_speed,
             row.move_speed, row.deploy_time, row.size);
}

// Takes the row as const auto&, so it fits any table as the default for `own`.
constexpr auto NOTHING_ELSE = [](Ser_Soldier&, const auto&) {};

// Fills the record from the row of the level; `own` adds what only this unit has.
template <class Row, auto own = NOTHING_ELSE>
void From(Ser_Soldier& unit, int level) {
    // Level 1 reads row 0. The table must have a row for the level.
    const Row& row = Rows<Row>()[level - 1];
    FillFromRow(unit, row);
    // Has to follow FillFromRow: units such as Beast and TreantMinion replace damage, cost or
    // deploy time that the row has just set.
    own(unit, row);
}

// What the level tables do not say about a unit, and the function that reads them.
struct UnitKind {
    SOLDIER_CLASS unit;
    // A position in the summary table of the unit's own race; the same number in another race's
    // table means another row.
    int summaryRow;
    std::string_view nameId, descriptionId;
    // The last two are in seconds, though Build stores them in AttackFrames and
    // AttackDealDamageFrameIndex.
    float boundRange, attackSeconds, hitSeconds;
    // A plain function pointer, so lambdas used here must capture nothing.
    void (*fill)(Ser_Soldier&, int level);
};

// Shared by BombBat and BombShipMinion, so that both slow their targets alike.
constexpr auto SLOWING_BAT = [](Ser_Soldier& unit, const Boombat& row) {
    unit.Duration = row.slow_duration;
    unit.Attack_Speed_Buff = row.slow_atk;
    unit.Speed_Buff = row.slow_percent;
    unit.Area_Attack_Radius = row.range_dame;
};

// Build searches by class and takes the first match, so the order is free, but a second entry for
// the same class would never be used.
const UnitKind HUMANS[] = {
    {C::Swordman, S::SWORDMAN, T::SWORDMAN_ID, T::SWORDMAN_DESC_ID, 0.144f, 0.83f, 0.73f, From<Swordman>},
    {C::Gunner, S::GUNNER, T::GUNNER_ID, T::GUNNER_DESC_ID, 0.144f, 1.33f, 0.67f, From<Gunner>},
    {C::Giant, S::GIANT, T::GIANT_ID, T::GIANT_DESC_ID, 0.288f, 1.667f, 1.02f, From<Giant>},
    {C::Cavalry, S::CAVALRY, T::CAVALRY_ID, T::CAVALRY_DESC_ID, 0.1872f, 1.667f, 0.8f, From<Cavalry>},
    {C::Priest, S::PRIEST, T::PRIEST_ID, T::PRIEST_DESC_ID, 0.144f, 0.933f, 0.4665f,
     From<Priest,
          [](Ser_Soldier& unit, const Priest& row) {
              // Replaces the Range_Find that FillFromRow has just copied.
              unit.RangeFind = 0;
              unit.Area_Attack_Radius = row.Range_Dame;
          }>},
    {C::Lancer, S::LANCER, T::LANCER_ID, T::LANCER_DESC_ID, 0.18f, 0.367f, 0.16f, From<Lancer>},
    {C::Balloon, S::BALLOON, T::BALLOON_ID, T::BALLOON_DESC_ID, 0.072f, 1.5f, 0.95f,
     From<Balloon,
          [](Ser_Soldier& unit, const Balloon& row) { unit.RangeBomb = unit.Area_Attack_Radius = row.Range_Bomb; }>},
    {C::Gladiator, S::GLADIATOR, T::GLADIATOR_ID, T::GLADIATOR_DESC_ID, 0.144f, 0.83f, 0.83f, From<Infantry>},
    {C::Helicopter, S::HELICOPTER, T::HELICOPTER_ID, T::HELICOPTER_DESC_ID, 0.144f, 3, 0.1f,
     From<Helicopter,
          [](Ser_Soldier& unit, const Helicopter& row) {
              unit.Duration = row.Burn_duration;
              // The same cell as MinDamage and MaxDamage: here the hit and the burning use one
              // number.
              unit.Reduce_Damage_Per_Second = row.Damage;
              unit.Burning_Damage_Range = row.AOE;
              unit.Burning_Damage_Duration_Unit = row.duration_unit;
              unit.Reduce_Damage_On_Tower_Percent = row.decrease_damge_atk_tower;
              unit.Reduce_Damage_On_Gate_Percent = row.decrease_damge_atk_gate;
              unit.Reduce_Damage_On_Castle_Percent = row.decrease_damge_atk_castle;
              unit.Burning_Hit_Rate = row.Hit_Rate;
              unit.Area_Attack_Radius = row.Damage;
          }>},
    {C::Bandit, S::BANDIT, T::BANDIT_ID, T::BANDIT_DESC_ID, 0.144f, 0.1f, 0.45f,
     From<Bandit,
          [](Ser_Soldier& unit, const Bandit& row) {
              unit.Duration = row.Burn_duration;
              unit.Reduce_Damage_Per_Second = row.Damage_AOE;
              // One column, Stun_AOE, sets both the burning and the stunning range.
              unit.Burning_Damage_Range = unit.Stuning_Damage_Range = row.Stun_AOE;
              unit.Burning_Damage_Duration_Unit = row.Duration_unit;
              unit.StunTime = row.Stun_Duration;
          }>},
};

// TreantMinion and Grove share their texts and timings but have separate tables, Grove and
// Grove_3, and separate summary rows.
const UnitKind ELVES[] = {
    {C::Huntress, S::HUNTRESS, T::HUNTRESS_ID, T::HUNTRESS_DESC_ID, 0.144f, 0.05f, 0.3f, From<Huntress>},
    {C::Centaurus, S::CENTAURUS, T::CENTAUR_ID, T::CENTAUR_DESC_ID, 0.144f, 1.333f, 0.85f,
     From<Centaur,
          [](Ser_Soldier& unit, const Centaur& row) {
              // Duration belongs to the speed buff for the team, not to a stun or a burn.
              unit.Duration = row.buff_team_speed_duration;
              unit.Speed_Buff = row.buff_team_speed_percent;
              unit.Area_Attack_Radius = row.range_dame;
          }>},
    {C::Treant, S::TREANT, T::TREANT_ID, T::TREANT_DESC_ID, 0.144f, 3, 2,
     From<Treant, [](Ser_Soldier& unit, const Treant& row) { unit.Cooldown = row.cooldown; }>},
    {C::Druid, S::DRUID, T::DRUID_ID, T::DRUID_DESC_ID, 0.144f, 1.167f, 0.5f,
     From<Druid,
          [](Ser_Soldier& unit, const Druid& row) {
              unit.Reduce_Damage_Per_Second = row.damage_per_second;
              unit.Burning_Damage_Duration_Unit = row.duration_unit;
              // The row's duration goes to StunTime here, while Centaur puts its duration in
              // Duration.
              unit.StunTime = row.duration;
          }>},
    {C::TreantMinion, S::TREANT_MINION, T::GROVE_ID, T::GROVE_DESC_ID, 0.0864f, 0.83f, 0.73f,
     From<Grove,
          [](Ser_Soldier& unit, const Grove&) {
              // The minion costs nothing and deploys at once, whatever its row says.
              // RaiseFrameTimes is set only for this minion and the NecromancerMinion.
              unit.Deploy_Time = 0;
              unit.Cost = 0;
              unit.RaiseFrameTimes = 1.667f;
          }>},
    {C::Grove, S::GROVE, T::GROVE_ID, T::GROVE_DESC_ID, 0.0864f, 0.83f, 0.73f, From<Grove_3>},
    {C::Angel, S::ANGEL, T::ANGEL_ID, T::ANGEL_DESC_ID, 0.144f, 0.01f, 0.4f, From<Angel>},
};

const UnitKind ORCS[] = {
    {C::Beast, S::BEAST, T::BEAST_ID, T::BEAST_DESC_ID, 0.216f, 1.2f, 0.65f,
     From<Beast,
          [](Ser_Soldier& unit, const Beast& row) {
              unit.MinDamage = unit.MaxDamage = 0;  // hits only what stands around it
              // With the direct damage at 0, this is the damage that the Beast deals.
              unit.Area_Damage = row.cleave_dame;
              unit.StunTime = row.stunning_duration;
              // The attack radius equals the unit's range, so one cell, range, sets both.
              unit.Area_Attack_Radius = row.range;
              unit.AoeDamageRange = row.aoe_range;
          }>},
    {C::Spearman, S::SPEARMAN, T::SPEARMAN_ID, T::SPEARMAN_DESC_ID, 0.144f, 0.5f, 0.2f,
     From<Spearman,
          [](Ser_Soldier& unit, const Spearman& row) {
              unit.NumberShoots = row.number_spear;
              unit.ChainCooldown = row.chain_combo_delay;
          }>},
    {C::Shaman, S::SHAMAN, T::SHAMAN_ID, T::SHAMAN_DESC_ID, 0.144f, 1, 0.6f,
     From<Shaman,
          [](Ser_Soldier& unit, const Shaman& row) {
              unit.Duration = row.duration;
              // The table gives the reduction as a positive number and the record wants a buff, so
              // 20 becomes -20.
              unit.Attack_Buff = -row.dame_reduce;
              unit.Area_Attack_Radius = row.aoe;
          }>},
    {C::Rider, S::RIDER, T::RIDER_ID, T::RIDER_DESC_ID, 0.216f, 1.33f, 0.9f, From<Rider>},
    {C::Axe, S::AXE, T::AXE_ID, T::AXE_DESC_ID, 0.144f, 0.83f, 0.5f,
     From<Axe, [](Ser_Soldier& unit, const Axe& row) { unit.Area_Attack_Radius = row.Range_Damage; }>},
    {C::Horde, S::HORDE, T::HORDE_ID, T::HORDE_DESC_ID, 0.144f, 0.5f, 0.35f, From<Horde>},
    {C::WingsRider, S::WINGS_RIDER, T::WIND_RIDER_ID, T::WINGS_RIDER_DESC_ID, 0.144f, 0.5f, 0.35f,
     From<Wings_Rider, [](Ser_Soldier& unit, const Wings_Rider& row) { unit.Hp = row.hp_flying_state; }>},
    {C::Bazooka, S::BAZOOKA, T::BAZOOKA_ID, T::BAZOOKA_DESC_ID, 0.144f, 1, 0.35f,
     From<Bazooka,
          [](Ser_Soldier& unit, const Bazooka& row) {
              // Ammunition and reload time are set for this unit alone.
              unit.Area_Attack_Radius = row.aoe;
              unit.MaxNumAmmo = row.ammo;
              unit.ReloadTime = row.reload_time;
          }>},
};

const UnitKind UNDEAD[] = {
    {C::Skeleton, S::SKELETON, T::SKELETON_ID, T::SKELETON_DESC_ID, 0.0864f, 0.83f, 0.73f, From<Skeleton>},
    {C::Fletcher, S::FLETCHER, T::FLETCHER_ID, T::FLETCHER_DESC_ID, 0.144f, 2, 1.2f, From<Fletcher>},
    {C::Necromancer, S::NECROMANCER, T::NECROMANCER_ID, T::NECROMANCER_DESC_ID, 0.1872f, 0.667f, 0.3666f,
     From<Necromancer, [](Ser_Soldier& unit, const Necromancer& row) { unit.Cooldown = row.cooldown; }>},
    {C::NecromancerMinion, S::NECROMANCER_MINION, T::SKELETON_ID, T::SKELETON_DESC_ID, 0.0864f, 0.83f, 0.73f,
     [](Ser_Soldier& unit, int level) {
         // Joins two tables at the same level: the fighting numbers come from Skeleton_sum, the
         // number of skeletons from Necromancer. Both need a row for that level.
         FillFromRow(unit, Rows<Skeleton_sum>()[level - 1]);
         // Must come after FillFromRow, which sets Size from the skeleton's own row.
         unit.Size = Rows<Necromancer>()[level - 1].size_ske;
         unit.Deploy_Time = 0;
         unit.Cost = 0;
         unit.RaiseFrameTimes = 0.83f;
     }},
    {C::Dragon, S::DRAGON, T::DRAGON_ID, T::DRAGON_DESC_ID, 0.144f, 1, 0.8f,
     From<Dragon,
          [](Ser_Soldier& unit, const Dragon& row) {
              // Comes on top of the direct damage, which stays as FillFromRow set it; Beast sets
              // its own to 0.
              unit.Area_Damage = row.Cleave_Dame;
              unit.Dragon_Max_Aoe_Targets = row.max_aoe_targets;
              unit.Dragon_chain_duration = row.chain_duration;
              unit.Dragon_chain_delay = row.chain_delay;
              unit.Area_Attack_Radius = row.Range_Dame;
              unit.AoeDamageRange = row.aoe_range;
          }>},
    {C::BombBat, S::BOMB_BAT, T::BOMBBATS_ID, T::BOMBBAT_DESC_ID, 0.072f, 0.33f, 0.23f, From<Boombat, SLOWING_BAT>},
    {C::BombShip, S::BOMB_SHIP, T::BOMBSHIP_ID, T::BOMBSHIP_DESC_ID, 0.1872f, 1.33f, 1.35f,
     From<Boomship,
          [](Ser_Soldier& unit, const Boomship& row) {
              unit.Area_Damage = row.cleave_dame;
              unit.Duration = row.ground_burning_duration;
              unit.Attack_Speed_Buff = row.slow_atk;
              unit.Speed_Buff = row.slow_percent;
              unit.Reduce_Damage_Per_Second = row.damage_per_second;
              unit.Burning_Damage_Range = row.burning_range;
              unit.Burning_Damage_Duration_Unit = row.duration_unit;
              // The same cell sets the Size of BombShipMinion below. An ADD_SUMMON talent raises
              // this SubSize in the ship's record and leaves the minion's Size as it is.
              unit.SubSize = row.size_explode;
              unit.Area_Attack_Radius = row.range_dame;
          }>},
    {C::BombShipMinion, S::BOMB_BAT, T::BOMBBATS_ID, T::BOMBBAT_DESC_ID, 0.072f, 0.33f, 0.23f,
     [](Ser_Soldier& unit, int level) {
         // Starts as a full BombBat of the same level, then changes what differs. The entry also
         // names the bat's summary row, so type, mass and rarity are the bat's.
         From<Boombat, SLOWING_BAT>(unit, level);
         unit.Size = Rows<Boomship>()[level - 1].size_explode;
         unit.Deploy_Time = 0.15f;
         unit.Cost = 0;
     }},
    {C::Core, S::CORE, T::CORE_ID, T::CORE_DESC_ID, 0.1f, 1.73f, 0.73f,
     From<Core,
          [](Ser_Soldier& unit, const Core& row) {
              unit.Duration = row.Burn_duration;
              unit.Reduce_Damage_Per_Second = row.damage;
              // The width also serves as the plain burning range; the height has a column of its
              // own.
              unit.Burning_Damage_Range = unit.Burning_Damage_Range_Width = row.range_aoe_width;
              unit.Burning_Damage_Range_Height = row.range_aoe_height;
              unit.Burning_Damage_Duration_Unit = row.Duration_unit;
              unit.Reduce_Damage_On_Tower_Percent = row.decrease_damge_atk_tower;
              unit.Reduce_Damage_On_Gate_Percent = row.decrease_damge_atk_gate;
              unit.Reduce_Damage_On_Castle_Percent = row.decrease_damge_atk_castle;
              unit.Regen_hp = row.Regen;
          }>},
    {C::Void, S::VOID, T::VOID_ID, T::VOID_DESC_ID, 0.0864f, 0.83f, 0.73f,
     From<Void,
          [](Ser_Soldier& unit, const Void& row) {
              // A fixed number; the other Void values come from the row.
              unit.Duration = 2;
              unit.DamageStackOnSoldierIncrease = row.damage_incease;
              unit.DamageStackOnCastleIncrease = row.castle_damage_increase;
          }>},
    {C::Prism, S::PRISM, T::PRISM_ID, T::PRISM_DESC_ID, 0.0864f, 0.83f, 0.73f,
     From<Prism,
          [](Ser_Soldier& unit, const Prism& row) {
              // Replaces the common Range_Find: this unit finds its targets as far as the hook
              // reaches.
              unit.RangeFind = row.Hook_range;
              // The stun time goes to Duration here; Bandit puts it in StunTime.
              unit.Duration = row.Stun_Duration;
              unit.Stuning_Damage_Range = row.stun_aoe;
              unit.Regen_hp = row.Regen;
              unit.Hook_Speed_Multiply = row.speed_hook_multiply;
              unit.Hook_Throw_Time = row.hook_throw_time;
          }>},
};

// "Prefabs/Chars/Human/Blue/Swordman"; made once, records point here.
struct ViewPaths {
    std::string blue, red;
};
// The list is made on the first call and lives until the program ends, so the references it
// returns stay valid. Initialization of a local static is thread-safe.
const ViewPaths& PathsOf(SOLDIER_CLASS unit) {
    static const auto paths = [] {
        // Indexed by the enum's value and as long as the number of its members, so the values must
        // run from 0 without gaps.
        std::array<ViewPaths, EnumNames<SOLDIER_CLASS>::members.size()> all;
        for (const EnumName& member : EnumNames<SOLDIER_CLASS>::All()) {
            std::string name(member.name);
            // A name ending in "Small" gets a lower-case suffix with an underscore: "AbcSmall"
            // becomes "Abc_small".
            if (name.ends_with("Small")) name.replace(name.size() - 5, 5, "_small");
            // The folder follows from the class itself, not from the race passed to BuildUnit.
            const SOLDIER_RACE race = SoldierRaceHelperClass::DetermindRace(static_cast<SOLDIER_CLASS>(member.value));
            const std::string folder = "Prefabs/Chars/" + std::string(NameOf(race));
            all[static_cast<size_t>(member.value)] = {folder + "/Blue/" + name, folder + "/Red/" + name};
        }
        return all;
    }();
    return paths[static_cast<size_t>(unit)];
}

template <class Summary>
Ser_Soldier Build(std::span<const UnitKind> kinds, SOLDIER_CLASS soldierClass, int level) {
    Ser_Soldier unit;
    const auto kind =
        std::find_if(kinds.begin(), kinds.end(), [&](const UnitKind& k) { return k.unit == soldierClass; });
    // A class that is not in the list gives back a default record, without level or paths.
    // BuildUnit still sets its Race, so Race alone does not show that the unit was found.
    if (kind == kinds.end()) return unit;

    // None of the fields set after this call is written by a fill function, so nothing here undoes
    // a unit's own values.
    kind->fill(unit, level);
    const Summary& summary = Rows<Summary>()[kind->summaryRow];
    unit.SoldierType = DesignHelper::GetSoldierTypeFromString(summary.type);
    unit.Mass = summary.mass;
    // In the summary, range is the size of the body, not the reach of the attack, which comes from
    // the level table.
    unit.PhysicsBodySizeRadius = summary.range;
    unit.Rarity = static_cast<SOLDIER_RARITY_TYPE>(DesignHelper::GetSoldierRarityIdFromName(summary.rarity));
    unit.UpgradePointReward = summary.upg_point_give;

    unit.SoldierNameTxtID = kind->nameId;
    unit.SoldierDescriptionTxtID = kind->descriptionId;
    unit.Unit = "";
    unit.Level = level;
    unit.JobClass = soldierClass;
    unit.BoundRange = kind->boundRange;
    unit.AttackFrames = kind->attackSeconds;
    unit.AttackDealDamageFrameIndex = kind->hitSeconds;
    unit.pathToLoadBluePrefab = PathsOf(soldierClass).blue;
    unit.pathToLoadRedPrefab = PathsOf(soldierClass).red;
    return unit;
}

}  // namespace

// The race must be the one that the class belongs to: Elf with Swordman finds no entry. Races
// without a list, such as Spell and Tower, return a default record in which Race is not set
// either.
Ser_Soldier BuildUnit(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level) {
    Ser_Soldier unit;
    switch (race) {
        // List and summary type belong together, since each summaryRow counts in that table.
        case SOLDIER_RACE::Human: unit = Build<Summary_human>(HUMANS, soldierClass, level); break;
        case SOLDIER_RACE::Elf: unit = Build<Summary_elf>(ELVES, soldierClass, level); break;
        case SOLDIER_RACE::Orc: unit = Build<Summary_orc>(ORCS, soldierClass, level); break;
        case SOLDIER_RACE::Undead: unit = Build<Summary_undead>(UNDEAD, soldierClass, level); break;
        default: return unit;
    }
    unit.Race = race;
    return unit;
}

// All titans are equally strong. They differ in their looks, and in what they do in battle.
Ser_Soldier GetDesignSoldierRaceTitan(SOLDIER_CLASS soldierClass, int level) {
    // Two rows serve all levels: level 1 or lower reads row 0, level 2 or higher row 1. A titan of
    // level 5 thus has the numbers of row 1, while its Level stays 5.
    const titan_unit& row = Rows<titan_unit>()[std::clamp(level - 1, 0, 1)];
    // One row describes the body of all titans.
    const summary_titan& summary = Rows<summary_titan>()[0];
    Ser_Soldier unit;
    unit.SoldierNameTxtID = unit.SoldierDescriptionTxtID = unit.Unit = "";
    unit.Level = level;
    unit.JobClass = soldierClass;
    unit.Hp = row.Hit_Point;
    unit.MinDamage = unit.MaxDamage = row.Damage;
    unit.Attack_Speed = row.Hit_Speed;
    unit.Speed = row.Move_Speed;
    unit.Range = row.Range;
    unit.RangeFind = row.Range_Find;
    unit.RangeBack = row.Range_Back;
    unit.Deploy_Time = row.Deploy_Time;
    unit.Size = row.Size;
    unit.Target_Types = DesignHelper::GetSoldierTypesFromString(row.Target);
    unit.Cost = row.cost;
    unit.StunTime = row.titan_stun_duration;
    unit.SoldierType = DesignHelper::GetSoldierTypeFromString(summary.type);
    unit.Mass = summary.mass;
    unit.PhysicsBodySizeRadius = summary.range;
    unit.UpgradePointReward = summary.upg_point_give;
    unit.BoundRange = 0.216f;
    unit.AttackFrames = 1.67f;
    unit.AttackDealDamageFrameIndex = 0.767f;
    // Only a titan class gets prefab paths; another class still gets the titan's numbers, but its
    // paths stay at their defaults.
    if (SoldierRaceHelperClass::DetermindRace(soldierClass) == SOLDIER_RACE::Titan) {
        unit.pathToLoadBluePrefab = PathsOf(soldierClass).blue;
        unit.pathToLoadRedPrefab = PathsOf(soldierClass).red;
    }
    // Race and Rarity are left at their defaults here; a caller that needs them has to set them.
    return unit;
}

}  // namespace design
