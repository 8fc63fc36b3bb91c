/*
 * Starts one side at the first level and lifts it level by level, reading the figures of each
 * level from the design tables and handing them to both meters. Begin has to run first, because
 * the two ways to rise work on the meters that it fills. Both of them go through RaiseLevel, which
 * holds the upper limit. The remaining functions only compute: they describe the buildings of a
 * side that joins and turn design records into hit points and power.
 */
#include "battle/sim/KingdomGrowth.h"

#include <cmath>

#include "battle/net/KingdomJoin.h"
#include "design/DesignHelper.h"
#include "foundation/GameSetting.h"
#include "foundation/PreDefinePosition.h"

void KingdomGrowth::Begin(const std::string& clientID, int playerLevel, bool isLesson) {
    constexpr int LESSON_POINTS = 3;
    ClientID = clientID;
    KingdomPlayerLevel = playerLevel;
    const Ser_OverallParameters overall = DesignHelper::GetDesignOverall(1);
    Level = overall.Level;
    StaminaManager = {ClientID, Level, float(overall.MaxStamina), overall.StaminaOneRound, overall.StaminaRegenerate};
    UpgradeManager = {ClientID, Level, isLesson ? LESSON_POINTS : overall.PointToNextUpgrade};
}

bool KingdomGrowth::RaiseLevel() {
    // At MAX_LEVEL nothing changes, so no row beyond the last level is ever asked for. Below it,
    // Level goes up before the lookup, and the row read is that of the new level.
    if (Level >= GAME_SETTING::MAX_LEVEL) return false;
    const Ser_OverallParameters overall = DesignHelper::GetDesignOverall(++Level);
    StaminaManager.Upgrade(Level, float(overall.MaxStamina), overall.StaminaOneRound, overall.StaminaRegenerate);
    return true;
}

bool KingdomGrowth::Rise() {
    // Taken before AssignValues overwrites both numbers. With 12 points where 10 are needed, 2 go
    // into the next level; with 7, the rest is -3.
    const int rest = UpgradeManager.CurrentPointUpgrade - UpgradeManager.PointUpgrade;
    // The stamina price and the points are taken even at the last level; only Level stays as it
    // is, and the caller learns that from the false.
    StaminaManager.SpendStamina(UpgradeManager.EnergyUpgrade);
    const bool hasRisen = RaiseLevel();
    // The last level asks as much as the one before.
    UpgradeManager.AssignValues(Level,
                                Level < GAME_SETTING::MAX_LEVEL
                                    ? DesignHelper::GetDesignOverall(Level).PointToNextUpgrade
                                    : UpgradeManager.PointUpgrade,
                                rest);
    return hasRisen;
}

bool KingdomGrowth::RiseInLesson() {
    constexpr float COOLDOWN = 15;
    // At the last level the upgrade meter is left untouched, unlike in Rise.
    if (!RaiseLevel()) return false;
    UpgradeManager.AssignValuesForTut(Level, COOLDOWN, DesignHelper::GetDesignOverall(Level).PointToNextUpgrade);
    return true;
}

std::array<Ser_Pillar, 2> KingdomGrowth::BuildingsOf(const KingdomJoin& join, int kingdomID, bool isHost) {
    using Places = PRE_DEFINE_POSITION;
    std::array<Ser_Pillar, 2> buildings{DesignHelper::GetDesignPillarMain(join.kingdomLevel, join.playerLevel),
                                        DesignHelper::GetDesignPillarWall(join.kingdomLevel, join.playerLevel)};
    // The order must match the records above: castle first, then wall. The index becomes the
    // PillarID, and IsWall() relies on the wall having 1. The guest's castle is the host's
    // mirrored in x, while each wall has a place of its own.
    const Vec2 places[] = {{isHost ? Places::BLUE_CASTLE_POS_X : -Places::BLUE_CASTLE_POS_X, Places::BLUE_CASTLE_POS_Y},
                           isHost ? Vec2{Places::BLUE_WALL_POS_X, Places::BLUE_WALL_POS_Y}
                                  : Vec2{Places::RED_WALL_POS_X, Places::RED_WALL_POS_Y}};
    for (size_t i = 0; i < buildings.size(); ++i) {
        Ser_Pillar& building = buildings[i];
        building.ClientID = join.clientID;
        building.KingdomID = kingdomID;
        building.PillarID = int(i);
        building.State = PILLAR_STATE::LIVE;
        building.PositionX = places[i].x;
        building.PositionY = places[i].y;
        building.PositionZ = Places::BLUE_CASTLE_POS_Z;
    }
    return buildings;
}

Ser_Pillar KingdomGrowth::CastleRecord() const {
    return DesignHelper::GetDesignPillarMain(Level, KingdomPlayerLevel);
}

int HitPointsOf(const Ser_Pillar& building) {
    return building.MaxHp + (building.IsMainPillar ? building.AddMainBaseHp : building.AddMainTowerHp);
}

// 50 of 200 hit points become 75 when the building grows to 300. 1 of 2 growing to 5 gives 2.5 and
// ends as 2. The old maximum must not be 0, since it is the divisor.
int HitPointsAfterRise(int hitPoints, int all, int newAll) {
    return int(std::nearbyint(float(hitPoints) / float(all) * float(newAll)));
}

int PowerOf(const Ser_Pillar& building) {
    return building.AttackPower + (building.IsMainPillar ? building.AddMainBaseDamage : building.AddMainTowerDamage);
}
