// One timed effect on a unit. A unit holds at most one of each type; only burning grounds, which lie in the list of the
// unit that lit them, can be several.
#pragma once

#include "battle/sim/BattleEnums.h"
#include "engine/core/Math.h"

struct BuffEffect {
    BUFF_EFFECT_TYPE Buff_Type = BUFF_EFFECT_TYPE::NONE;
    float Duration = 0;  // seconds left

    int AttackBonus = 0;
    float AttackSpeedBonus = 0;
    float SpeedBonus = 0;
    // Percent of the record's values.
    float AttackBonusPercent = 0;
    float AttackSpeedBonusPercent = 0;
    float SpeedBonusPercent = 0;

    // One link of the dragon's chain.
    float DragonCurrentAttackDamage = 0;
    Vec3 DragonBurningPos{};
    float DragonBurningRange = 0;
    int DragonMaxAoeTargets = 0, DragonCurrentAoeTargets = 0;
    bool IsDragonAttackAoeDone = false;
    float DragonTotalDuration = 0, DragonCurrentDuration = 0;
    float DragonChainDelay = 0;

    float GroundHitRate = 0;
    float GroundBurningDamage = 0;
    Vec3 GroundBurningPos{};
    float GroundBurningRange = 0;
    float GroundBurningDurationUnit = 0;
    float GroundPillarCurrentCooldown = 0;
    float GroundBurningRangeWidth = 0, GroundBurningRangeHeight = 0;

    float DruidBurningDamage = 0;
    float DruidBurningDurationUnit = 0;
    float DruidCurrentCooldown = 0;

    Vec3 PushBackPos{};

    void UpdateBuffEffect(float updateTime) {
        Duration -= updateTime;
        DragonCurrentDuration -= updateTime;
    }
    bool IsCompleteBuff() const { return Duration <= 0; }
};

// Who gave a buff: travels to the views, the rules don't read it. The parent is another unit that the view draws a
// connection to.
struct BuffGiver {
    SOLDIER_RACE race{};
    SOLDIER_CLASS soldierClass{};
    int level = 0, cardUpgradeLevel = 0;
    int parentClientId = -1, parentTeamId = -1, parentSoldierId = -1;
};
