/*
 * Strikes the target and then the enemies on the ground around the beast, both with DamageArea.
 * Strike joins the damage to the stun, and the immunities fetched for the unit's level at
 * initialization decide who escapes the stun.
 */
#include "battle/units/Beast.h"

#include <cmath>

#include "battle/sim/HostServerGameManager.h"
#include "battle/sim/UnitFactory.h"
#include "design/DesignHelper.h"

static const UnitKind<Beast> kindBeast{SOLDIER_RACE::Orc, SOLDIER_CLASS::Beast};

void Beast::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) {
    ServerSoldier::Initialize(soldierData, teamController);
    immune_ = {DesignHelper::GetDesignSoldiersNotAffectBeastStunEffect(soldierData.Level)};
}

void Beast::Attack() {
    // A target that is no unit, such as a building, is hurt but not stunned.
    if (ServerSoldier* const soldier = EnemyTarget_->AsSoldier()) {
        Strike(*soldier);
    } else {
        EnemyTarget_->IBattleObjectInjure(DamageArea, AsAttacker());
    }
    // A target on the ground is among them and takes the blow twice.
    ForEachEnemy([this](ServerSoldier& enemy) {
        // Flying units are left out here, so a flying target gets the direct blow alone.
        if (enemy.SoldierType != SOLDIER_TYPE::AIR && CheckIntoSoldierAoeDamageRange(enemy)) Strike(enemy);
    });
}

void Beast::Strike(ServerSoldier& soldier) {
    soldier.Injure(DamageArea, AsAttacker());
    AddStunningDebuffToUnit(soldier);
}

void Beast::AddStunningDebuffToUnit(ServerSoldier& soldier) const {
    if (immune_.IsSoldierNotAffectStunEffect(soldier)) return;
    soldier.AddBuff({BUFF_EFFECT_TYPE::DEBUFF_BEAST_STUNNING, Design_Data.StunTime}, AsBuffGiver());
}

bool Beast::CheckIntoSoldierAoeDamageRange(const ServerSoldier& soldier) const {
    // BoundRange 1, Range 1 and AoeDamageRange 2 make a reach of 4. An enemy with a BoundRange of
    // 0.5 is then hit up to 4.5 away, but its size does not widen the lane: its y must differ by
    // less than 4 * LANE_SHARE.
    const float reach = BoundRange + Range + AoeDamageRange;
    const Vec2 distance = soldier.GetPosition().xy() + soldier.BoundOffset - GetPosition().xy() - BoundOffset;
    return distance.Length() <= reach + soldier.BoundRange &&
           std::abs(soldier.GetPosition().y - GetPosition().y) < reach * LANE_SHARE;
}
