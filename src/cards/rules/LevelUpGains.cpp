/*
 * Works out how castle, gate and titan gain hit points and damage when the player reaches a new
 * level. The design data is read for the new level and the one before it, and the difference of
 * their bonuses becomes the gain. UpdateCounting then lets a display count the old value up to the
 * new one.
 */
#include "cards/rules/LevelUpGains.h"

#include "design/CardUpgrades.h"
#include "design/SoldierData.h"
#include "design/Structures.h"

using namespace DesignHelper;

// The argument is the distance still to go, not a step: with `after` at 130, 12.7 gives 118 and 0
// gives 130. Once there, later calls change nothing.
void LevelUpGains::Value::UpdateCounting(float valueAdd) {
    before = before < after ? std::min(after, after - int(valueAdd)) : after;
}

LevelUpGains LevelUpGains::Of(int newLevel) {
    // A player's bonuses are the same at every level of the kingdom.
    const auto grown = [](int base, int bonusBefore, int bonusAfter, int increment) {
        // Base 1000 with bonuses 50 and 80 gives 1050, a gain of 30, and 1080.
        return Value{base + bonusBefore, std::max(0, bonusAfter - bonusBefore), increment, base + bonusAfter};
    };
    const auto titanAt = [](int playerLevel) {
        return GetDesignSoldierData(SOLDIER_RACE::Titan, SOLDIER_CLASS::NoneClass, 1, 1, 0, 0, 0, true, playerLevel);
    };
    const Ser_Pillar was = GetDesignPillarMain(1, newLevel - 1);
    const Ser_Pillar castle = GetDesignPillarMain(1, newLevel), gate = GetDesignPillarWall(1, newLevel);
    const TowerAndCastleUpgradeInfo step = GetDesignCertainPillarMainAndWarUpgradeDataAtLevel(newLevel);
    const Ser_Soldier titan = titanAt(newLevel);
    const CharacterCardUpgradeData titanWas = titanAt(newLevel - 1).CardUpgradeData, titanNow = titan.CardUpgradeData;
    const CharacterCardUpgradeData titanStep = GetDesignCertainRaceTitanCardUpgradeDataAtLevel(newLevel);

    return {{{
        {grown(castle.MaxHp, was.AddMainBaseHp, castle.AddMainBaseHp, step.AddMainBaseHp),
         grown(castle.AttackPower, was.AddMainBaseDamage, castle.AddMainBaseDamage, step.AddMainBaseDamage)},
        {grown(gate.MaxHp, was.AddMainTowerHp, gate.AddMainTowerHp, step.AddMainTowerHp),
         grown(gate.AttackPower, was.AddMainTowerDamage, gate.AddMainTowerDamage, step.AddMainTowerDamage)},
        {grown(titan.Hp, titanWas.AddHitPoint, titanNow.AddHitPoint, titanStep.AddHitPoint),
         grown(titan.MinDamage, titanWas.AddDamage, titanNow.AddDamage, titanStep.AddDamage)},
    }}};
}
