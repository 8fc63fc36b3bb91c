/*
 * While it searches, it picks its target anew in each update and begins to attack only when that
 * is both in reach and in its row; until then it walks to the point that ChooseWay gives. A strike
 * hurts the target directly, lays fire on the ground, sets soldiers around the impact alight and
 * damages pillars within range. Regeneration and the ground fires run after the base update,
 * whatever the state.
 */
#include "battle/units/Core.h"

#include <cmath>

#include "battle/sim/UnitFactory.h"
#include "battle/units/BurningGround.h"

static const UnitKind<Core> kindCore{SOLDIER_RACE::Undead, SOLDIER_CLASS::Core};

void Core::UpdateSoldier(float updateTime) {
    ServerSoldier::UpdateSoldier(updateTime);
    regeneration_.Update(*this, updateTime);
    UpdateGroundBurning(*this, {.isRectangle = true, .sparesBuildings = true}, updateTime);
}

void Core::UpdateSoldierFind(float updateTime) {
    EnemyTarget_ = nullptr;
    IServerBattleObject* const enemy = FindTargetEnemy();
    if (enemy == nullptr || enemy->IBattleObjectIsDead()) return;

    const bool isInReach = CheckIntoAttackRange(enemy);
    if (isInReach && IsInRow(*enemy)) {
        EnterAttack(*enemy);
    } else if (const Vec3 way = ChooseWay(*enemy, isInReach); way != TargetPosition_) {
        TargetPosition_ = way;
        TellTargetPoint();
    }
    MoveToTarget(updateTime);
}

// Castles and walls are high enough to be hit from any row.
bool Core::IsInRow(const IServerBattleObject& enemy) const {
    // The row reaches half the burning height to either side: with a height of 2, a soldier 1 away
    // in y is in it, one 1.2 away is not.
    return enemy.GetIBattleObjectPillarId() >= 0 ||
           std::abs(GetPosition().y - DetectEnemyPosition(enemy).y) <= Design_Data.Burning_Damage_Range_Height * 0.5f;
}

// With a fence in between it keeps its x and first goes to the line of its squad. Otherwise, near
// in x but out of the row, it moves in y alone; in all other cases it heads for the enemy itself.
Vec3 Core::ChooseWay(const IServerBattleObject& enemy, bool isInReach) const {
    const Vec3 own = GetPosition(), there = DetectEnemyPosition(enemy);
    // It shoots over fences: whom it can reach only stands in another row.
    if (!isInReach && Field().CheckLineIntersectWithFence(own.xy(), there.xy()))
        return {own.x, GetTeamSoldier().GetYLineForPosition(own)};
    const bool isNear = std::abs(there.x - own.x) < Design_Data.Range + Design_Data.Burning_Damage_Range_Width;
    return isNear && !IsInRow(enemy) ? Vec3{own.x, there.y} : Vec3{there.x, there.y};
}

void Core::Attack() {
    const Vec3 own = GetPosition(), impact = EnemyTarget_->GetPosition();
    const Ser_Soldier& record = Design_Data;
    const bool isTower = EnemyTarget_->GetSoldierType() == SOLDIER_TYPE::TOWER;
    // The percentage is the share that remains, not the cut: with 40, a damage of 100 leaves 40
    // for a tower.
    const float damage = isTower ? Damage * record.Reduce_Damage_On_Tower_Percent / 100 : Damage;
    EnemyTarget_->IBattleObjectInjure(static_cast<int>(damage), AsAttacker());
    // All its rectangles, older fires too, lie on the side that it faces.
    Direction_ = impact - own;

    if (EnemyTarget_->GetSoldierType() != SOLDIER_TYPE::AIR) BuffedList.push_back(MakeBurningShots(*this, own, 1));
    ForEachEnemyOnGround(*this, [&](ServerSoldier& enemy) {
        if (CheckCanAttackTargetSoldier(enemy, EnemyTarget_) &&
            CheckTargetIntoAreaRangeRect(impact, record.Burning_Damage_Range_Width, record.Burning_Damage_Range_Height,
                                         enemy))
            Burn(*this, enemy, ReducedFor(*this, enemy, Damage), record.Burning_Damage_Duration_Unit);
    });
    // Pillars are measured from where it stands, with Range, while the soldiers above are measured
    // from the impact. So a pillar close by suffers even when the shot went elsewhere.
    ForEachEnemyPillar([&](ServerPillar& pillar) {
        if (CheckIntoAreaRangeCustom(own, Range, pillar))
            pillar.Injure(static_cast<int>(ReducedFor(*this, pillar, Damage)), AsAttacker());
    });
}
