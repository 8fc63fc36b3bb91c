// Fires on the ground. They lie in the buff list of the unit that lit them, burn its enemies, and go out with it. A
// unit that a fire or a bomb has just burnt carries a mark; until that ends no other one burns it. Flying units never
// burn.
#pragma once

#include "battle/sim/HostServerGameManager.h"

struct FireRules {
    bool isRectangle = false;      // for units; castles and walls burn in the circle
    bool canMiss = false;          // by the record's Burning_Hit_Rate
    bool sparesBuildings = false;  // by the record's Reduce_Damage_On... percentages
};

// A fire as the owner's record describes it, not yet in any list.
BuffEffect MakeGroundBurning(const ServerSoldier& owner, Vec3 centre);
// The same of one whose shots set the ground on fire: it burns with their damage, of the card's upgrades this share.
BuffEffect MakeBurningShots(const ServerSoldier& owner, Vec3 centre, float shareOfUpgrades);
// One tick of all fires of the owner, after its own update.
void UpdateGroundBurning(ServerSoldier& owner, const FireRules& rules, float updateTime);
void MarkAsBurnt(const ServerSoldier& owner, ServerSoldier& enemy, float seconds);
// Hurts the unit and marks it, unless it carries a mark.
void Burn(const ServerSoldier& owner, ServerSoldier& enemy, float damage, float secondsMarked);

// What is left of a damage against towers, castles and walls.
float ReducedFor(const ServerSoldier& owner, const ServerSoldier& enemy, float damage);
float ReducedFor(const ServerSoldier& owner, const ServerPillar& pillar, float damage);

template <class Action>
void ForEachEnemyOnGround(ServerSoldier& owner, Action action) {
    owner.ForEachEnemy([&](ServerSoldier& enemy) {
        if (enemy.SoldierType != SOLDIER_TYPE::AIR) action(enemy);
    });
}
