/*
 * Builds fires as buff entries and works them off tick by tick. UpdateGroundBurning walks the
 * owner's list and hands each fire to two passes. Units are tried in each tick and held back by
 * the mark that Burn leaves on them; pillars get no mark, so the cooldown stored in the fire sets
 * their pace. The caller's rules choose the shape for units, the chance to miss and the reductions
 * for buildings.
 */
#include "battle/units/BurningGround.h"

#include "engine/core/Random.h"

BuffEffect MakeGroundBurning(const ServerSoldier& owner, Vec3 centre) {
    const Ser_Soldier& record = owner.Design_Data;
    // The pillar cooldown starts full, so castles and walls first burn after one
    // Burning_Damage_Duration_Unit, while units can burn at once.
    return {.Buff_Type = BUFF_EFFECT_TYPE::BOMBSHIP_GROUND_BURNING,
            .Duration = record.Duration,
            .GroundHitRate = record.Burning_Hit_Rate,
            .GroundBurningDamage = record.Reduce_Damage_Per_Second,
            .GroundBurningPos = centre,
            .GroundBurningRange = record.Burning_Damage_Range,
            .GroundBurningDurationUnit = record.Burning_Damage_Duration_Unit,
            .GroundPillarCurrentCooldown = record.Burning_Damage_Duration_Unit,
            .GroundBurningRangeWidth = record.Burning_Damage_Range_Width,
            .GroundBurningRangeHeight = record.Burning_Damage_Range_Height};
}

BuffEffect MakeBurningShots(const ServerSoldier& owner, Vec3 centre, float shareOfUpgrades) {
    BuffEffect fire = MakeGroundBurning(owner, centre);
    const Ser_Soldier& record = owner.Design_Data;
    // With a MinDamage of 20, an AddDamage of 10 and a share of 0.5, the fire burns for 25.
    fire.GroundBurningDamage = float(record.MinDamage) + shareOfUpgrades * float(record.CardUpgradeData.AddDamage);
    return fire;
}

void MarkAsBurnt(const ServerSoldier& owner, ServerSoldier& enemy, float seconds) {
    enemy.AddBuff({BUFF_EFFECT_TYPE::BOMBSHIP_GROUND_BURNING_DAMAGE, seconds}, owner.AsBuffGiver());
}

void Burn(const ServerSoldier& owner, ServerSoldier& enemy, float damage, float secondsMarked) {
    if (enemy.IsHaveBuff(BUFF_EFFECT_TYPE::BOMBSHIP_GROUND_BURNING_DAMAGE)) return;
    // The fraction is cut off: 7.9 hurts for 7, and anything below 1 for 0. The mark is set even
    // then.
    enemy.Injure(static_cast<int>(damage), owner.AsAttacker());
    MarkAsBurnt(owner, enemy, secondsMarked);
}

float ReducedFor(const ServerSoldier& owner, const ServerSoldier& enemy, float damage) {
    // The percentage is what remains, not what is taken off: 30 turns a damage of 50 into 15.
    return enemy.Race == SOLDIER_RACE::Tower ? damage * owner.Design_Data.Reduce_Damage_On_Tower_Percent / 100 : damage;
}

float ReducedFor(const ServerSoldier& owner, const ServerPillar& pillar, float damage) {
    const Ser_Soldier& record = owner.Design_Data;
    // Every pillar is reduced, the main one by the castle's percentage and the others by the
    // gate's.
    return damage *
           (pillar.IsMainPillar ? record.Reduce_Damage_On_Castle_Percent : record.Reduce_Damage_On_Gate_Percent) / 100;
}

static void BurnUnits(ServerSoldier& owner, const FireRules& rules, const BuffEffect& fire) {
    // A rectangle reaches a little further than its sides, for tall units.
    constexpr float TALL = 2;
    // Only a rough circle for the walk; the exact shape is tested below. The sum of width and
    // height is never less than the way to a corner: 4 and 3 give 9 with the extra 2.
    const float reach = rules.isRectangle ? fire.GroundBurningRangeWidth + fire.GroundBurningRangeHeight + TALL
                                          : fire.GroundBurningRange;
    owner.ForEachEnemyNear(fire.GroundBurningPos, reach, [&](ServerSoldier& enemy) {
        // Burn refuses marked units too, but testing here also keeps them from drawing a random
        // number.
        if (enemy.SoldierType == SOLDIER_TYPE::AIR ||
            enemy.IsHaveBuff(BUFF_EFFECT_TYPE::BOMBSHIP_GROUND_BURNING_DAMAGE))
            return;
        const bool isInFire =
            rules.isRectangle ? owner.CheckTargetIntoAreaRangeRect(fire.GroundBurningPos, fire.GroundBurningRangeWidth,
                                                                   fire.GroundBurningRangeHeight, enemy)
                              : owner.CheckIntoAreaRangeCustom(fire.GroundBurningPos, fire.GroundBurningRange, enemy);
        // A miss leaves no mark, so the unit is tried again in the next tick rather than spared
        // for the whole span.
        if (!isInFire || (rules.canMiss && owner.Chance().Int(1, 101) > fire.GroundHitRate)) return;
        const float damage = fire.GroundBurningDamage;
        Burn(owner, enemy, rules.sparesBuildings ? ReducedFor(owner, enemy, damage) : damage,
             fire.GroundBurningDurationUnit);
    });
}

static void BurnPillars(ServerSoldier& owner, const FireRules& rules, const BuffEffect& fire) {
    owner.ForEachEnemyPillar([&](ServerPillar& pillar) {
        if (!owner.CheckIntoAreaRangeCustom(fire.GroundBurningPos, fire.GroundBurningRange, pillar)) return;
        const float damage = fire.GroundBurningDamage;
        pillar.Injure(static_cast<int>(rules.sparesBuildings ? ReducedFor(owner, pillar, damage) : damage),
                      owner.AsAttacker());
    });
}

void UpdateGroundBurning(ServerSoldier& owner, const FireRules& rules, float updateTime) {
    for (size_t i = 0; i < owner.BuffedList.size(); ++i) {
        if (owner.BuffedList[i].Buff_Type != BUFF_EFFECT_TYPE::BOMBSHIP_GROUND_BURNING) continue;
        // A copy, with the list indexed anew afterwards: if hurting a unit makes the list grow, a
        // reference into it might no longer hold.
        const BuffEffect fire = owner.BuffedList[i];
        BurnUnits(owner, rules, fire);

        float& cooldown = owner.BuffedList[i].GroundPillarCurrentCooldown;
        // The tick that uses up the cooldown does not burn yet. With 0.5 left and ticks of 0.25,
        // the pillars burn in the third tick.
        if (cooldown > 0) {
            cooldown -= updateTime;
            continue;
        }
        cooldown = fire.GroundBurningDurationUnit;
        BurnPillars(owner, rules, fire);
    }
}
