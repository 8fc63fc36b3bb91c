#include "battle/units/Helicopter.h"

#include "battle/sim/UnitFactory.h"
#include "battle/units/BurningGround.h"

static const UnitKind<Helicopter> kindHelicopter{SOLDIER_RACE::Human, SOLDIER_CLASS::Helicopter};

// It burns many at once and for long: with all of them it would win far more battles at the top than at card level 1.
constexpr float FIRE_UPGRADES = 1.0f / 3;

void Helicopter::UpdateSoldier(float updateTime) {
    ServerSoldier::UpdateSoldier(updateTime);
    UpdateGroundBurning(*this, {.canMiss = true, .sparesBuildings = true}, updateTime);
}

void Helicopter::Attack() {
    const Vec3 impact = EnemyTarget_->GetPosition();
    if (EnemyTarget_->GetSoldierType() != SOLDIER_TYPE::AIR)
        BuffedList.push_back(MakeBurningShots(*this, impact, FIRE_UPGRADES));
    ForEachEnemyOnGround(*this, [&](ServerSoldier& enemy) {
        if (CheckTargetIntoAreaRange(impact, enemy))
            Burn(*this, enemy, ReducedFor(*this, enemy, Damage), Design_Data.Burning_Damage_Duration_Unit);
    });
    ForEachEnemyPillar([&](ServerPillar& pillar) {
        if (CheckTargetIntoAreaRange(impact, pillar))
            pillar.Injure(static_cast<int>(ReducedFor(*this, pillar, Damage)), AsAttacker());
    });
}
