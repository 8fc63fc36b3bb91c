/*
 * Turns design rows into the records of castle and wall and hands out the parameters of a match. A
 * structure's level picks its base row, while the player's level adds bonuses that are kept in
 * separate fields. Other numbers come from named parameter rows or, for titans, from text cells
 * found by position. Nothing is kept between calls, so a record made earlier doesn't follow when
 * the tables are replaced.
 */
#include "design/Structures.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "design/CardTables.h"
#include "design/Parameters.h"
#include "design/UnitTables.h"
#include "engine/core/Text.h"

namespace DesignHelper {
namespace {

using design::ParameterRow;

// Turns design pixels into world units and percentages into fractions: 250 becomes 2.5. The cast
// has to come before the division, or 250 / 100 would be cut to 2.
float Hundredth(int value) {
    return static_cast<float>(value) / 100;
}

// All levels up to the player's.
void GetDesignPillarMainAndWarUpgradeDataAtLevel(int level, Ser_Pillar& pillar) {
    // Adds to what the pillar already holds, so it must run once on a fresh record. Player level 3
    // sums rows 0, 1 and 2; a level below 1 counts as 1, and one beyond the table takes all rows.
    // The table needs at least one row, as std::clamp requires an upper bound not below the lower.
    const auto& levels = design::Rows<design::exp_upgrade>();
    for (int i = 0; i < std::clamp(level, 1, levels.size()); ++i) {
        pillar.AddMainBaseHp += levels[i].plus_main_base_hp;
        pillar.AddMainBaseDamage += levels[i].plus_main_base_damage;
        pillar.AddMainTowerHp += levels[i].plus_main_tower_hp;
        pillar.AddMainTowerDamage += levels[i].plus_main_tower_damage;
    }
}

// The column holds text, so the number is parsed at each call. A position beyond the table throws
// std::out_of_range, a cell that isn't a number std::runtime_error.
float TitanParameter(int position) {
    const design::Text text = design::Rows<design::titan_parameters>()[position].value;
    if (const auto value = Text::ToFloat(text)) return *value;
    throw std::runtime_error("titan_parameters: \"" + std::string(text) + "\" is no number");
}

}  // namespace

Ser_Pillar GetDesignPillarMain(int level, int levelPlayer) {
    const auto& levels = design::Rows<design::Main_Base>();
    Ser_Pillar castle;
    // The record keeps the level that was actually used: with three rows, a request for 7 gives
    // Level 3 and the row at index 2. LevelPlayer is stored as given.
    castle.Level = std::clamp(level, 1, levels.size());
    const design::Main_Base& row = levels[castle.Level - 1];
    castle.LevelPlayer = levelPlayer;
    GetDesignPillarMainAndWarUpgradeDataAtLevel(levelPlayer, castle);
    castle.BoundOffsetY = 0.5f;
    castle.BoundRange = 0.936f;
    castle.AttackTime = 2;
    castle.AttackDealDamageTime = 1.1f;
    castle.pathToLoadBluePrefab = "Prefabs/Architects/Castle/Blue/PillarMain";
    castle.pathToLoadRedPrefab = "Prefabs/Architects/Castle/Red/PillarMain";
    castle.IsMainPillar = true;
    // The three start equal, from the base row. The bonuses for the player's level aren't
    // included; they stay in the Add fields.
    castle.MaxHp = castle.TowerHP = castle.MainBaseHP = row.base_hp;
    castle.AttackPower = castle.TowerDame = castle.MainBaseDame = row.base_dame;
    castle.Range = Hundredth(row.range);
    castle.AOE = Hundredth(row.aoe);
    castle.AttackSpeed = row.hit_speed;
    castle.ExplosionImpulse = design::Value(ParameterRow::IMPULSE_PARA);
    castle.ExplosionImpulseOnAir = design::Value(ParameterRow::IMPULSE_ON_AIR_PARA);
    castle.MaxTargets = row.max_targets;
    return castle;
}

// Works like GetDesignPillarMain, but on Main_Tower. The MainBase fields receive the wall's
// numbers too, so they equal the Tower fields.
Ser_Pillar GetDesignPillarWall(int level, int levelPlayer) {
    const auto& levels = design::Rows<design::Main_Tower>();
    Ser_Pillar wall;
    wall.Level = std::clamp(level, 1, levels.size());
    const design::Main_Tower& row = levels[wall.Level - 1];
    wall.LevelPlayer = levelPlayer;
    GetDesignPillarMainAndWarUpgradeDataAtLevel(levelPlayer, wall);
    wall.BoundRange = 0.62f;
    wall.BoundBoxSizeX = 0.9f;
    wall.BoundBoxSizeY = 4.2f;
    wall.pathToLoadBluePrefab = "Prefabs/Architects/Wall/Blue/PillarWall";
    wall.pathToLoadRedPrefab = "Prefabs/Architects/Wall/Red/PillarWall";
    wall.MaxHp = wall.TowerHP = wall.MainBaseHP = row._tower_hp;
    wall.AttackPower = wall.TowerDame = wall.MainBaseDame = row.tower_dame;
    wall.Range = Hundredth(row.range);
    wall.AttackSpeed = row.hit_speed;
    wall.TownerUpgradePointReward = row.upg_point_give_;
    return wall;
}

// Gives the bonus of this one level, not the sum of the levels up to it that a pillar's record
// holds.
TowerAndCastleUpgradeInfo GetDesignCertainPillarMainAndWarUpgradeDataAtLevel(int level) {
    const auto& levels = design::Rows<design::exp_upgrade>();
    TowerAndCastleUpgradeInfo info;
    info.Level = std::max(level, 1);
    // With 10 rows, level 12 returns Level 12 and default bonuses. Without this check the index
    // below would throw.
    if (info.Level > levels.size()) return info;
    const design::exp_upgrade& row = levels[info.Level - 1];
    info.AddMainBaseHp = row.plus_main_base_hp;
    info.AddMainBaseDamage = row.plus_main_base_damage;
    info.AddMainTowerHp = row.plus_main_tower_hp;
    info.AddMainTowerDamage = row.plus_main_tower_damage;
    return info;
}

Ser_OverallParameters GetDesignOverall(int level) {
    const design::Time_Upgrade& row = design::Rows<design::Time_Upgrade>()[std::min(level, 3) - 1];
    Ser_OverallParameters overall;
    overall.Level = level;
    overall.BattleTime = design::Value(ParameterRow::BATTLE_TIME);
    overall.StaminaRegenerate = design::Value(ParameterRow::STAMINA_REGENERATE);
    overall.StaminaOneRound = row.stamina;
    overall.MaxStamina = design::Value(level == 2   ? ParameterRow::MAX_STAMINA_LV_2
                                       : level == 3 ? ParameterRow::MAX_STAMINA_LV_3
                                                    : ParameterRow::MAX_STAMINA);
    overall.TimeToNextUpgrade = row.time;
    overall.CostToNextUpgrade = row.cost;
    overall.PointToNextUpgrade = row.upg_point_require_;
    overall.RangeFindTroopBack = Hundredth(design::Value(ParameterRow::RANG_FIND_TROOP_BACK));
    return overall;
}

float GetDesignHpPercentWallDisplaySmoke() {
    return Hundredth(design::Value(ParameterRow::PERCENT_SMOKE_APPEAR));
}
float GetDesignHpPercentWallDisplayFire() {
    return Hundredth(design::Value(ParameterRow::PERCENT_FIRE_APPEAR));
}
float GetDesignHpPercentCastleDisplayFire() {
    return Hundredth(design::Value(ParameterRow::PERCENT_FIRE_APPEAR_FOR_CASTLE));
}

PointRange GetDesignUpgradePointPerSoul() {
    return {design::Value(ParameterRow::MIN_POINT_PER_SOUL), design::Value(ParameterRow::MAX_POINT_PER_SOUL)};
}

int GetDesignLimitHpForTanker() {
    return design::Value(ParameterRow::HP_TANK);
}
// Passed on as it stands in the table, without the division by 100 that the speeds below get.
float GetDesignReturnDeployFieldSizeSpeed() {
    return design::Value(ParameterRow::SPEED_DEPLOY_LAND);
}

// The parameter is in hundredths: 120 means 1.2 world units a second. The next four work the same
// way.
float GetDesignSpeedVerySlowData() {
    return Hundredth(design::Value(ParameterRow::MV_SPD_VERY_SLOW));
}
float GetDesignSpeedSlowData() {
    return Hundredth(design::Value(ParameterRow::MV_SPD_SLOW));
}
float GetDesignSpeedNormalData() {
    return Hundredth(design::Value(ParameterRow::MV_SPD_NORMAL));
}
float GetDesignSpeedFastData() {
    return Hundredth(design::Value(ParameterRow::MV_SPD_FAST));
}
float GetDesignSpeedVeryFastData() {
    return Hundredth(design::Value(ParameterRow::MV_SPD_VERY_FAST));
}

// The titan values are found by row position alone, so the first three rows of titan_parameters
// must keep their order.
float GetTitanTimeSpawn() {
    return TitanParameter(0);
}
float GetTitanStateUpgrade() {
    return TitanParameter(1);
}
float GetTitanTimeBeginSpawn() {
    return TitanParameter(2);
}

}  // namespace DesignHelper
