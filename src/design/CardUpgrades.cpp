/*
 * Adds up upgrade table rows into one CharacterCardUpgradeData.
 * GetDesignSoldierCardUpgradeDataAtLevel caps the card's level and asks CardBonus, which maps the
 * class to its table and lets SumUpTo add the rows. A class without a table falls through to the
 * titan sums, which TitanBonus takes from exp_upgrade by player level, or else to an empty bonus.
 * Nothing is kept between calls, so each result is computed afresh from the tables.
 */
#include "design/CardUpgrades.h"

#include <algorithm>
#include <optional>

#include "design/CardTables.h"
#include "design/EconomyTables.h"

namespace {

// These three are template arguments of SumUpTo and run once per row, after the common columns are
// added. A generic lambda's body is compiled only for the row types it is used with, so
// AREA_AND_TIME may name columns that most unit tables need not have.
constexpr auto NOTHING_ELSE = [](CharacterCardUpgradeData&, const auto&) {};
constexpr auto AREA_AND_TIME = [](CharacterCardUpgradeData& sum, const auto& row) {
    sum.AddRangeBack += static_cast<float>(row.add_width);
    sum.AddLifeTime += static_cast<float>(row.add_time_effect);
};
// The ball's impact hits an area; what the table calls area damage is that of the burning ground.
constexpr auto CANNON_BALL = [](CharacterCardUpgradeData& sum, const auto& row) {
    // SumUpTo has already added add_area_damage to AddAreaDamage, so only the difference is added
    // here and the total comes to add_damage. With add_damage 10 and add_area_damage 4,
    // AddAreaDamage gets 4 + 6 = 10 and AddDamagePerSecond gets 4.
    sum.AddAreaDamage += row.add_damage - row.add_area_damage;
    sum.AddDamagePerSecond += static_cast<float>(row.add_area_damage);
    AREA_AND_TIME(sum, row);
};

// The rows up to the level. A level beyond the table brings nothing at all.
template <class Row, auto further = NOTHING_ELSE>
CharacterCardUpgradeData SumUpTo(int level) {
    CharacterCardUpgradeData sum;
    sum.Level = level;
    const auto& rows = design::Rows<Row>();
    // Level is already set at this point, so even an empty bonus reports the level that was asked
    // for.
    if (level > rows.size()) return sum;
    // Row 0 belongs to level 1: level 3 adds rows 0, 1 and 2. A level of 0 or less adds none.
    for (int i = 0; i < level; ++i) {
        const Row& row = rows[i];
        sum.AddHitPoint += row.add_hit_point;
        sum.AddDamage += row.add_damage;
        sum.ReduceAtkSpeed += static_cast<float>(row.reduce_atk_speed);
        sum.AddMoveSpeed += row.add_move_speed;
        sum.AddRange += row.add_range;
        sum.ReduceDeployTime += static_cast<float>(row.reduce_deploy);
        sum.AddAreaDamage += row.add_area_damage;
        further(sum, row);
    }
    return sum;
}

// None: no upgrade table for this class.
std::optional<CharacterCardUpgradeData> CardBonus(SOLDIER_CLASS unit, int level) {
    // Each table has a row type of its own, so the choice has to be a switch over template
    // instances. Enumerator and table names don't always agree: Gladiator reads ug_infantry,
    // Bazooka ug_rocket, BombBat ug_boombat.
    switch (unit) {
        case SOLDIER_CLASS::Swordman: return SumUpTo<design::ug_swordman>(level);
        case SOLDIER_CLASS::Gunner: return SumUpTo<design::ug_gunner>(level);
        case SOLDIER_CLASS::Giant: return SumUpTo<design::ug_giant>(level);
        case SOLDIER_CLASS::Cavalry: return SumUpTo<design::ug_cavalry>(level);
        case SOLDIER_CLASS::Priest: return SumUpTo<design::ug_priest>(level);
        case SOLDIER_CLASS::Lancer: return SumUpTo<design::ug_lancer>(level);
        case SOLDIER_CLASS::Balloon: return SumUpTo<design::ug_balloon>(level);
        case SOLDIER_CLASS::Gladiator: return SumUpTo<design::ug_infantry>(level);
        case SOLDIER_CLASS::Helicopter: return SumUpTo<design::ug_helicopter>(level);
        case SOLDIER_CLASS::Bandit: return SumUpTo<design::ug_bandit>(level);
        case SOLDIER_CLASS::Huntress: return SumUpTo<design::ug_huntress>(level);
        case SOLDIER_CLASS::Centaurus: return SumUpTo<design::ug_centaur>(level);
        case SOLDIER_CLASS::Treant: return SumUpTo<design::ug_treant>(level);
        case SOLDIER_CLASS::Druid: return SumUpTo<design::ug_druid>(level);
        case SOLDIER_CLASS::Grove: return SumUpTo<design::ug_grove>(level);
        case SOLDIER_CLASS::Angel: return SumUpTo<design::ug_angel>(level);
        case SOLDIER_CLASS::Beast: return SumUpTo<design::ug_beast>(level);
        case SOLDIER_CLASS::Spearman: return SumUpTo<design::ug_spearman>(level);
        case SOLDIER_CLASS::Shaman: return SumUpTo<design::ug_shaman>(level);
        case SOLDIER_CLASS::Rider: return SumUpTo<design::ug_rider>(level);
        case SOLDIER_CLASS::Axe: return SumUpTo<design::ug_axe>(level);
        case SOLDIER_CLASS::Horde: return SumUpTo<design::ug_horde>(level);
        case SOLDIER_CLASS::WingsRider: return SumUpTo<design::ug_wings_rider>(level);
        case SOLDIER_CLASS::Bazooka: return SumUpTo<design::ug_rocket>(level);
        case SOLDIER_CLASS::Skeleton: return SumUpTo<design::ug_skeleton>(level);
        case SOLDIER_CLASS::Fletcher: return SumUpTo<design::ug_fletcher>(level);
        case SOLDIER_CLASS::Necromancer: return SumUpTo<design::ug_necromancer>(level);
        case SOLDIER_CLASS::Dragon: return SumUpTo<design::ug_dragon>(level);
        case SOLDIER_CLASS::BombBat: return SumUpTo<design::ug_boombat>(level);
        case SOLDIER_CLASS::BombShip: return SumUpTo<design::ug_boomship>(level);
        case SOLDIER_CLASS::Core: return SumUpTo<design::ug_core>(level);
        case SOLDIER_CLASS::Void: return SumUpTo<design::ug_void>(level);
        case SOLDIER_CLASS::Prism: return SumUpTo<design::ug_prism>(level);
        // From here on come the classes whose tables also have width and duration columns. Without
        // the second template argument those columns would be silently ignored.
        case SOLDIER_CLASS::FrozenField: return SumUpTo<design::ug_freeze, AREA_AND_TIME>(level);
        case SOLDIER_CLASS::Portal: return SumUpTo<design::ug_portal, AREA_AND_TIME>(level);
        case SOLDIER_CLASS::BallistaTower: return SumUpTo<design::ug_ballista, AREA_AND_TIME>(level);
        case SOLDIER_CLASS::CannonBall: return SumUpTo<design::ug_cannonball, CANNON_BALL>(level);
        case SOLDIER_CLASS::DefendingWave: return SumUpTo<design::ug_defending, AREA_AND_TIME>(level);
        case SOLDIER_CLASS::TheDeath: return SumUpTo<design::ug_death, AREA_AND_TIME>(level);
        default: return std::nullopt;
    }
}

// Adds the rows from firstRow up to, but not including, playerLevel. TitanBonus(0, 5) sums rows 0
// to 4, TitanBonus(4, 5) takes row 4 alone. firstRow must not be negative.
CharacterCardUpgradeData TitanBonus(int firstRow, int playerLevel) {
    CharacterCardUpgradeData sum;
    sum.Level = playerLevel;
    const auto& rows = design::Rows<design::exp_upgrade>();
    // As in SumUpTo, a level past the last row yields no bonus rather than that of the last row.
    if (playerLevel > rows.size()) return sum;
    for (int i = firstRow; i < playerLevel; ++i) {
        sum.AddHitPoint += rows[i].plus_titan_hp;
        sum.AddDamage += rows[i].plus_titan_damage;
    }
    return sum;
}

}  // namespace

namespace DesignHelper {

CharacterCardUpgradeData GetDesignSoldierCardUpgradeDataAtLevel(const CharacterSoldierKind& kind, int cardUpgradeLevel,
                                                                int kingdomPlayerLevel) {
    // Only the upper end is capped. A level of 0 or less passes through and sums no rows.
    const int level = std::min(cardUpgradeLevel, GAME_SETTING::CARD_UPGRADE_MAX_LEVEL);
    // Tests whether a table exists, not whether the bonus is above zero: a class with a table
    // never reaches the titan branch, even at level 0.
    if (const auto bonus = CardBonus(kind.SoldierClass, level)) return *bonus;
    if (kind.SoldierRace == SOLDIER_RACE::Titan && kingdomPlayerLevel >= 0)
        return GetDesignRaceTitanCardUpgradeDataAtLevel(kingdomPlayerLevel);
    // Reached by a class without a table that is no titan, and by a titan whose player level is
    // negative. Level is 1 here whatever cardUpgradeLevel was.
    CharacterCardUpgradeData none;
    none.Level = 1;
    return none;
}

CharacterCardUpgradeData GetDesignRaceTitanCardUpgradeDataAtLevel(int Playerlevel) {
    // Player level 0 counts as level 1, so a titan has at least the first row's bonus.
    return TitanBonus(0, std::max(Playerlevel, 1));
}

CharacterCardUpgradeData GetDesignCertainRaceTitanCardUpgradeDataAtLevel(int Playerlevel) {
    // Raising the level to 1 first keeps the first row index, level - 1, from going negative. For
    // level 7 the call is TitanBonus(6, 7), which adds row 6 only.
    const int level = std::max(Playerlevel, 1);
    return TitanBonus(level - 1, level);
}

}  // namespace DesignHelper
