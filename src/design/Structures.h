// Castle and wall, and the numbers of a match.
#pragma once

#include "design/Ser_Pillar.h"

namespace DesignHelper {

Ser_Pillar GetDesignPillarMain(int level, int levelPlayer);  // the castle
Ser_Pillar GetDesignPillarWall(int level, int levelPlayer);
TowerAndCastleUpgradeInfo GetDesignCertainPillarMainAndWarUpgradeDataAtLevel(int level);  // what this player level adds

// A kingdom at an upgrade level of the battle, 1 to 3.
Ser_OverallParameters GetDesignOverall(int level);

// Below these parts of its hit points a structure smokes or burns.
float GetDesignHpPercentWallDisplaySmoke();
float GetDesignHpPercentWallDisplayFire();
float GetDesignHpPercentCastleDisplayFire();

struct PointRange {
    int min = 0, max = 0;
};
PointRange GetDesignUpgradePointPerSoul();

int GetDesignLimitHpForTanker();
float GetDesignReturnDeployFieldSizeSpeed();

// Upper ends of the classes of speed that players are told, in world units a second.
float GetDesignSpeedVerySlowData();
float GetDesignSpeedSlowData();
float GetDesignSpeedNormalData();
float GetDesignSpeedFastData();
float GetDesignSpeedVeryFastData();

float GetTitanTimeSpawn();       // seconds
float GetTitanStateUpgrade();    // percent
float GetTitanTimeBeginSpawn();  // seconds

}  // namespace DesignHelper
