/*
 * One push for all ground enemies ahead, carried by a buff that holds the point where each of them
 * ends up. Deployment or Resume starts the clock; from then on the wave is kept in its attack
 * state until the time it needs to cover Range is over. Attack chooses whom to push,
 * GetPushBackPos how far, and CheckDesPosAndCastle keeps that point out of the castle.
 */
#include "battle/units/DefendingWave.h"

#include <algorithm>
#include <cmath>

#include "battle/sim/UnitFactory.h"
#include "battle/units/Strikes.h"
#include "design/SoldierData.h"

static const UnitKind<DefendingWave> kindDefendingWave{SOLDIER_RACE::Spell, SOLDIER_CLASS::DefendingWave};

// Units on the height of the wall stop further from the castle.
constexpr float WALL_LANE_HALF_HEIGHT = 1.5f, WALL_LANE_GAP = 1.7f;

void DefendingWave::Resume(const SquadProgress& progress) {
    isDeployed_ = true;
    timer_ = progress.secondsSinceArrival;
    // The attack clock must skip the lost time too, or a resumed wave would push late.
    TimeToAttack_ += timer_;
    IsAttackOnce_ = timer_ > Design_Data.AttackDealDamageFrameIndex;  // it has pushed already
}

void DefendingWave::UpdateSoldier(float updateTime) {
    if (isDeployed_) {
        // Set anew in each update, before the base one, so the wave stays in its attack whether or
        // not it has an enemy.
        SetCurrentState(SOLDIER_STATE::ATTACK);
        timer_ += updateTime;
        if (timer_ >= Range / DEFENDING_WAVE_SPEED) {
            SetDeath();
            return;
        }
    }
    ServerSoldier::UpdateSoldier(updateTime);
}

void DefendingWave::Attack() {
    const Vec3 own = GetPosition();
    ForEachEnemyOnField(*this, [&](ServerSoldier& enemy) {
        if (enemy.GetTeamSoldier().TeamType != SOLDIER_TYPE::GROUND) return;
        // Whoever is being pushed already is left out, so a second wave does not replace or add to
        // the first push.
        if (!enemy.IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_PUSH_BACK) && CheckTargetIntoAreaRange(own, enemy))
            AddPushBackEffectToUnit(enemy);
    });
}

float DefendingWave::GetRangeBack() const {
    return Design_Data.RangeBack + Design_Data.CardUpgradeData.AddRangeBack / 100;
}

bool DefendingWave::CheckTargetIntoAreaRange(Vec3 droppedPosition, const IServerBattleObject& target) const {
    const Vec3 distance = target.GetPosition() - droppedPosition;
    const bool isBehind = distance.x * Forward() < 0;
    // The reach is the diagonal of both ranges: 4 and 3 give 5, plus the target's own radius. The
    // lane test below then narrows this circle in y.
    const float reach = Vec2{Range, GetRangeBack()}.Length();
    return !isBehind && distance.Length() <= reach + target.GetBoundRange() &&
           std::abs(target.GetPosition().y - GetPosition().y) < (GetRangeBack() + BoundRange) * LANE_SHARE;
}

void DefendingWave::AddPushBackEffectToUnit(ServerSoldier& soldier) const {
    const Vec3 from = soldier.GetPosition(), to = GetPushBackPos(from);
    // The buff lasts for the way and then for the designed time on top: pushed 3 at a speed of 6,
    // that is half a second plus Duration.
    soldier.AddBuff({.Buff_Type = BUFF_EFFECT_TYPE::DEBUFF_PUSH_BACK,
                     .Duration = Distance(from, to) / PUSHED_SPEED + Design_Data.Duration,
                     .PushBackPos = to},
                    AsBuffGiver());
}

// To the end of the wave, but not behind the standing wall, nor into the castle.
Vec3 DefendingWave::GetPushBackPos(Vec3 enemyPos) const {
    // With a Range of 5, an enemy 2 away is moved on by 3, towards positive x for the home side
    // and negative x for the other.
    const float left = std::abs(Range - Distance(GetPosition(), enemyPos));
    const float x = enemyPos.x + left * Forward();
    const float wallLimit = Field().MaxCastleLimitX();
    const bool isWallDead = !FindEnemyKingdom()->HasWall();
    if (isWallDead) return {CheckDesPosAndCastle(x, enemyPos), enemyPos.y};
    if (std::abs(x) <= wallLimit) return {x, enemyPos.y};
    const float side = x < 0 ? -1.0f : 1.0f;
    // Only who stood past the wall already may be pushed on to the castle's limit. With the wall
    // at 8 and x at 9, an enemy from 7 stops at 8, one from 8.5 may go on to 9.
    const bool wasBehindWall = enemyPos.x * side > wallLimit;
    return {wasBehindWall ? CheckDesPosAndCastle(x, enemyPos) : wallLimit * side, enemyPos.y};
}

float DefendingWave::CheckDesPosAndCastle(float x, Vec3 enemyPos) const {
    const float limit = Field().MaxHomeLimitX();
    if (std::abs(x) <= limit) return x;
    const float wallY = FindEnemyKingdom()->GetWallPillar().Position.y;
    const bool isInWallLane = std::abs(enemyPos.y - wallY) <= WALL_LANE_HALF_HEIGHT;
    return std::copysign(isInWallLane ? limit - WALL_LANE_GAP : limit, x);
}
