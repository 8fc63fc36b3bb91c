// Castle and wall at one level, and the numbers of a match.
#pragma once

#include <string>
#include <string_view>

#include "foundation/Enums.h"

// A castle's hit points are MainBaseHP + AddMainBaseHp, its damage AttackPower + AddMainBaseDamage; a wall's are
// TowerHP + AddMainTowerHp and AttackPower + AddMainTowerDamage. Distances are in world units.
struct Ser_Pillar {
    // Set when the structure is placed.
    std::string ClientID;
    int KingdomID = 0, PillarID = 0;
    PILLAR_STATE State{};
    float PositionX = 0, PositionY = 0, PositionZ = 0;

    float BoundOffsetX = 0, BoundOffsetY = 0, BoundRange = 0;  // the area that can be hit
    float BoundBoxSizeX = 0, BoundBoxSizeY = 0;
    float AttackTime = 0, AttackDealDamageTime = 0;  // of the castle's cannon
    std::string_view pathToLoadBluePrefab, pathToLoadRedPrefab;
    bool IsMainPillar = false;
    int MaxHp = 0, AttackPower = 0;
    float Range = 0, AOE = 0;
    float AttackSpeed = 0;
    float ExplosionImpulse = 0, ExplosionImpulseOnAir = 0;
    int MaxTargets = 0;
    int Level = 0;
    int TowerHP = 0, TowerDame = 0;
    int MainBaseHP = 0, MainBaseDame = 0;
    int TownerUpgradePointReward = 0;
    int LevelPlayer = 0;
    int AddMainBaseHp = 0, AddMainBaseDamage = 0, AddMainTowerHp = 0, AddMainTowerDamage = 0;
};

// What one player level adds.
struct TowerAndCastleUpgradeInfo {
    int Level = 0;
    int AddMainBaseHp = 0, AddMainBaseDamage = 0, AddMainTowerHp = 0, AddMainTowerDamage = 0;
};

// A kingdom at one upgrade level of the battle, 1 to 3.
struct Ser_OverallParameters {
    int Level = 0;
    int CardUpgradeLevel = 0;
    float BattleTime = 0;  // in frames
    float StaminaRegenerate = 0, StaminaOneRound = 0;
    int MaxStamina = 0;
    float RangeTower = 0;
    float TimeToNextUpgrade = 0;
    int CostToNextUpgrade = 0, PointToNextUpgrade = 0;
    float RangeFindTroopBack = 0;
};
