// How a unit chooses its target, and what is in its reach.
#include <array>
#include <cmath>

#include "battle/sim/ArmyBattleGameUtil.h"
#include "battle/sim/HostServerGameManager.h"

// ---- choosing a target ----

IServerBattleObject* ServerSoldier::GetNearestEnemyTarget() {
    // A soldier in sight is only the first candidate; the enemy's living pillars then compete with
    // it by distance. Pillars have no sight limit, so with no soldier in sight the nearest one is
    // returned however far off it stands. The result is null without an enemy kingdom, or with
    // neither a soldier in sight nor a living pillar.
    ServerKingdom* const enemy = FindEnemyKingdom();
    if (enemy == nullptr) return nullptr;
    const Vec2 position = GetPosition().xy();
    ServerSoldier* const soldier = FindSoldierInSight(*enemy);
    IServerBattleObject* nearest = soldier;
    // Distances run from this unit's centre to the candidate's edge: a soldier at 5 with bound 0.5
    // counts 4.5 and loses to a pillar at 6 with bound 2, which counts 4. The 0 is never compared,
    // because nearest is null then.
    float nearestDistance =
        soldier != nullptr ? Distance(soldier->GetPosition().xy(), position) - soldier->BoundRange : 0;
    for (const std::unique_ptr<ServerPillar>& pillar : enemy->Pillars) {
        if (pillar->State == PILLAR_STATE::DEATH) continue;
        const float distance = Distance(GetNearestPillarWallPos(*pillar).xy(), position) - pillar->BoundRange;
        // On a tie the earlier candidate stays, so a soldier wins over a pillar.
        if (nearest != nullptr && distance >= nearestDistance) continue;
        nearest = pillar.get();
        nearestDistance = distance;
    }
    return nearest;
}

// The enemy's units come from his packed list, which already follows CheckCanAttackTargetTeam.
ServerSoldier* ServerSoldier::FindSoldierInSight(ServerKingdom& enemy) const {
    if (state_ == SOLDIER_STATE::DEPLOY || state_ == SOLDIER_STATE::DEATH) return nullptr;
    const Vec2 position = GetPosition().xy();
    // One bit per attackable type, so that the loop tests each target with a shift instead of a
    // search. The type values must stay below 32.
    uint32_t types = 0;
    for (const ::SOLDIER_TYPE type : TargetTypes) types |= 1u << int(type);
    const bool prefersAir = GetIsRangerType() && TargetTypes.Contains(SOLDIER_TYPE::AIR);
    const bool seesBack = StandsOnWall();
    const float ahead = IsHome() ? 1.0f : -1.0f;
    // Distances between the edges of the units' circles.
    const float close = Design_Data.RangeBack + Range + BoundRange;
    // Sight ahead is never shorter than sight behind. With RangeBack 1, Range 2, RangeFind 6 and
    // BoundRange 0.5, close is 3.5 and far is 6.5, so a target of bound 0.5 is seen up to 7 ahead
    // and up to 4 behind.
    const float far = std::max(close, Design_Data.RangeFind + BoundRange);

    const ServerKingdom::Target* best = nullptr;
    float bestDistance = 0;
    for (const ServerKingdom::Target& target : enemy.Targets()) {
        const Vec2 way = target.position - position;
        const float reach = (seesBack || way.x * ahead > 0 ? far : close) + target.boundRange;
        const float distance = way.LengthSquared();
        // Squares are compared to spare the root. A negative reach therefore needs its own test,
        // as its square would let targets through.
        if (distance > reach * reach || reach < 0 || (types >> int(target.type) & 1) == 0) continue;
        if (best != nullptr) {
            const bool isAir = target.type == SOLDIER_TYPE::AIR;
            // With prefersAir, an air unit replaces a ground unit at any distance and never gives
            // way to one. Otherwise the smaller distance between centres decides, and on a tie the
            // first in the list stays.
            if (prefersAir && isAir != (best->type == SOLDIER_TYPE::AIR)) {
                if (!isAir) continue;
            } else if (distance >= bestDistance) {
                continue;
            }
        }
        best = &target;
        bestDistance = distance;
    }
    return best != nullptr ? best->soldier : nullptr;
}

// Returns the first ally that passes, in team order, without comparing distances. Only units of
// this unit's own type qualify, and those that carry one of the two buffs or are casting a skill
// are passed over.
ServerSoldier* ServerSoldier::GetNearestAllyTarget(Vec3 position, float range) {
    for (const ServerTeamSoldier* team : FindMykingdom().TeamSoldiers) {
        if (!CheckCanAttackTargetTeam(*team)) continue;
        for (ServerSoldier* ally : team->Soldiers) {
            if (ally == this || ally->State() == SOLDIER_STATE::DEATH || ally->SoldierType != SoldierType) continue;
            if (ally->IsHaveBuff(BUFF_EFFECT_TYPE::DRAGON_ELECTRIC_LIGHT)) continue;
            if (ally->IsHaveBuff(BUFF_EFFECT_TYPE::PRISM_HOOK_EFFECT) || ally->IsInCastSkillState()) continue;
            if (CheckIntoAreaRangeCustom(position, range, *ally)) return ally;
        }
    }
    return nullptr;
}

// Turns on the attacker only if it can be fought from here: alive, not on the wall, of a type in
// TargetTypes and within attack range. Otherwise the present target stays and nothing is told.
void ServerSoldier::ChangeTarget(std::string_view clientID, int teamID, int soldierID) {
    // Burns and sparks are dealt in the name of the unit that carries them: nobody strikes back at its own side.
    const ServerKingdom* const enemy = FindEnemyKingdom();
    if (enemy == nullptr || enemy->ClientID != clientID) return;
    ServerSoldier* const attacker = enemy->GetSoldierFromKingdom(teamID, soldierID);
    if (attacker == nullptr || attacker->StandsOnWall() || attacker->IBattleObjectIsDead()) return;
    if (!TargetTypes.Contains(attacker->SoldierType) || !CheckIntoSoldierAttackRange(*attacker)) return;
    EnemyTarget_ = attacker;
    aimedAt_ = nullptr;
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_CHANGE_TARGET, {attacker->ClientID, attacker->TeamID, attacker->SoldierID});
}

bool ServerSoldier::CheckCanAttackTargetTeam(const ServerTeamSoldier& targetTeam) const {
    return targetTeam.CanBeTarget();
}

// With a main target given, this answers for the others: the main target itself is refused,
// recognised by its team and soldier ids, and the rest must share its type unless one of the two
// is a TOWER. Without one, any soldier that is not dead passes.
bool ServerSoldier::CheckCanAttackTargetSoldier(const ServerSoldier& targetSoldier,
                                                const IServerBattleObject* enemyTarget) const {
    if (targetSoldier.State() == SOLDIER_STATE::DEATH) return false;
    if (enemyTarget == nullptr) return true;
    if (enemyTarget->GetIBattleObjectTeamId() == targetSoldier.TeamID &&
        enemyTarget->GetIBattleObjectSoldierId() == targetSoldier.SoldierID)
        return false;
    const ::SOLDIER_TYPE type = enemyTarget->GetSoldierType();
    return type == targetSoldier.SoldierType || type == SOLDIER_TYPE::TOWER ||
           targetSoldier.SoldierType == SOLDIER_TYPE::TOWER;
}

// Asks as the attacker, while CheckCanAttack below asks as the victim. Only the victim's side
// rules out a unit on the wall, so such a unit can strike without being struck.
bool ServerSoldier::CheckCanAttackSoldierType(::SOLDIER_TYPE enemyType) const {
    return state_ != SOLDIER_STATE::DEPLOY && state_ != SOLDIER_STATE::DEATH && TargetTypes.Contains(enemyType);
}

bool ServerSoldier::CheckCanAttack(const ::TargetTypes& enemyAttackTypes) const {
    return !StandsOnWall() && state_ != SOLDIER_STATE::DEPLOY && state_ != SOLDIER_STATE::DEATH &&
           enemyAttackTypes.Contains(SoldierType);
}

// The race matters only for classes outside the list: a Spell of any class counts as a ranger.
bool ServerSoldier::IsRangerType(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) {
    switch (soldierClass) {
        case SOLDIER_CLASS::BowMan:
        case SOLDIER_CLASS::Gunner:
        case SOLDIER_CLASS::Priest:
        case SOLDIER_CLASS::Huntress:
        case SOLDIER_CLASS::Druid:
        case SOLDIER_CLASS::Angel:
        case SOLDIER_CLASS::Spearman:
        case SOLDIER_CLASS::Shaman:
        case SOLDIER_CLASS::Horde:
        case SOLDIER_CLASS::WingsRider:
        case SOLDIER_CLASS::Fletcher:
        case SOLDIER_CLASS::BombBat:
        case SOLDIER_CLASS::BombShip:
        case SOLDIER_CLASS::BombShipMinion:
        case SOLDIER_CLASS::Core:
        case SOLDIER_CLASS::Bazooka:
        case SOLDIER_CLASS::Helicopter: return true;
        default: return race == SOLDIER_RACE::Spell;
    }
}

// ---- range and area tests ----

bool ServerSoldier::IsInLane(float targetY) const {
    // Compares heights only, measured from this unit, and the limit grows with its own reach. The
    // border itself is outside.
    return std::fabs(targetY - GetPosition().y) < (Range + BoundRange) * LANE_SHARE;
}

// The target must not be null, and whatever is not a soldier must be a pillar, since AsPillar's
// result is used unchecked.
bool ServerSoldier::CheckIntoAttackRange(IServerBattleObject* enemyTarget) {
    if (ServerSoldier* const soldier = enemyTarget->AsSoldier()) return CheckIntoSoldierAttackRange(*soldier);
    return CheckIntoPillarAttackRange(*enemyTarget->AsPillar());
}

bool ServerSoldier::CheckIntoSoldierAttackRange(ServerSoldier& targetSoldier) {
    const Vec2 own = GetPosition().xy(), other = targetSoldier.GetPosition().xy();
    // The wall's archers stand high: they reach further up and down, not further out.
    const float extra = StandsOnWall() ? 4.0f : 0.0f;
    // Two tests must hold. The circles, shifted by their offsets, may be at most Range apart: with
    // Range 2 and bounds of 0.5 each, the centres may be 3 apart. The height test uses the plain
    // positions and leaves out the target's bound.
    return Distance(other + targetSoldier.BoundOffset, own + BoundOffset) <=
               BoundRange + Range + targetSoldier.BoundRange &&
           std::fabs(other.y - own.y) < (extra + Range + BoundRange) * LANE_SHARE;
}

bool ServerSoldier::CheckIntoPillarAttackRange(const ServerPillar& targetPillar) const {
    const Vec2 center = GetPosition().xy() + BoundOffset;
    if (targetPillar.IsMainPillar)
        return Distance(targetPillar.Position.xy() + targetPillar.BoundOffset, center) <=
               BoundRange + Range + targetPillar.BoundRange;
    // A wall is tested as three boxes, and touching one is enough. With a design bound of 1, Range
    // 2 and a box of 2 by 4, side is 5, so the centres may differ by 3.5 in x and 4.5 in y.
    const float side = Design_Data.BoundRange + 2 * Range;
    const float reachX = (side + targetPillar.Design_Data.BoundBoxSizeX) / 2;
    const float reachY = (side + targetPillar.Design_Data.BoundBoxSizeY) / 2;
    for (const Vec3 part : {targetPillar.Position, targetPillar.PositionDown, targetPillar.PositionUp})
        if (std::fabs(part.x - center.x) <= reachX && std::fabs(part.y - center.y) <= reachY) return true;
    return false;
}

// The circle lies around the point of impact, but the lane is that of this unit: a target near the
// impact is still spared if it stands too far above or below the shooter.
bool ServerSoldier::CheckTargetIntoAreaRange(Vec3 droppedPosition, const IServerBattleObject& target) const {
    const Vec3 position = target.GetPosition();
    return Distance(position, droppedPosition) <= Design_Data.Area_Attack_Radius + target.GetBoundRange() &&
           IsInLane(position.y);
}

bool ServerSoldier::CheckTargetIntoAreaRangeRect(Vec3 droppedPosition, float rangeWidth, float rangeHeight,
                                                 const IServerBattleObject& target) const {
    const float bound = target.GetBoundRange();
    // The same for both sides, mirrored.
    Rect area{droppedPosition.x - 0.5f * bound, droppedPosition.y - bound, bound + rangeWidth, 3 * bound + rangeHeight};
    // The area reaches half a bound behind the drop and the full width in front. For a drop at x
    // 10, bound 1 and width 4 it covers 9.5 to 14.5 facing right and 5.5 to 10.5 facing left.
    if (Direction_.x < 0) area.x = droppedPosition.x - 0.5f * bound - rangeWidth;
    const Vec3 position = target.GetPosition();
    const Rect body{position.x - 0.5f * bound, position.y - bound, bound, 3 * bound};
    // The comparisons are strict, so boxes that merely share an edge do not hit.
    return area.x < body.xMax() && body.x < area.xMax() && area.y < body.yMax() && body.y < area.yMax();
}

// Unlike CheckTargetIntoAreaRange, the height is measured from the dropped position, so it does
// not matter where this unit stands.
bool ServerSoldier::CheckPositionIntoAreaTarget(Vec3 droppedPosition, Vec3 targetPos, float range,
                                                float boundRange) const {
    return Distance(targetPos, droppedPosition) <= range + boundRange &&
           std::fabs(targetPos.y - droppedPosition.y) < (range + boundRange) * LANE_SHARE;
}

bool ServerSoldier::CheckTargetIntoOneLine(Vec3 droppedPosition, IServerBattleObject& target) const {
    const Vec3 targetPosition = target.GetPosition();
    // RangeBack limits the distance from the dropped position, not from this unit. A pillar within
    // it needs no further test; a soldier must also lie in the direction of the drop as seen from
    // here.
    if (Distance(targetPosition, droppedPosition) >= Design_Data.RangeBack) return false;
    if (target.AsPillar() != nullptr) return true;
    const Vec2 toDropped = (droppedPosition - GetPosition()).xy(), toTarget = (targetPosition - GetPosition()).xy();
    const float distance = toTarget.Length();
    // Without a length there is no direction to compare, and the division below would fail.
    if (distance == 0 || toDropped.Length() == 0) return true;
    // Rounding can carry the cosine slightly past 1, where acos gives no number and the test would
    // fail for a target dead ahead; hence the clamp below. A target of bound 0.5 at distance 10
    // may be off by 0.1 radians, nearly 6 degrees.
    const float cosine = Dot(toDropped, toTarget) / (toDropped.Length() * distance);
    // Half the width in which the target shows, and a little more.
    return std::acos(std::min(1.0f, std::max(-1.0f, cosine))) <= (target.GetBoundRange() + 0.5f) / distance;
}

// Measures to the target's centre: its bound does not extend the range.
bool ServerSoldier::CheckIntoAreaRangeCustom(Vec3 droppedPosition, float range,
                                             const IServerBattleObject& target) const {
    return Distance(target.GetPosition(), droppedPosition) <= range;
}

// The lines are endless in both directions, so the point may lie behind linePoint1 or beyond the
// end of lineVec1.
std::optional<Vec3> ServerSoldier::LineLineIntersection(Vec3 linePoint1, Vec3 lineVec1, Vec3 linePoint2,
                                                        Vec3 lineVec2) {
    constexpr float ALMOST_NOTHING = 0.0001f;
    const auto cross = [](Vec3 a, Vec3 b) {
        return Vec3{a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    };
    const auto dot = [](Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; };
    const Vec3 between = linePoint2 - linePoint1, normal = cross(lineVec1, lineVec2);
    // The first test rejects lines that pass each other in space, the second parallel ones, whose
    // normal is too short to divide by.
    if (std::fabs(dot(between, normal)) >= ALMOST_NOTHING || dot(normal, normal) <= ALMOST_NOTHING) return std::nullopt;
    // From (0, 0) along (1, 0) and from (2, -1) along (0, 1), the normal is (0, 0, 1) and the
    // factor 2, which gives (2, 0).
    return linePoint1 + lineVec1 * (dot(cross(between, lineVec2), normal) / dot(normal, normal));
}

Vec3 ServerSoldier::DetectEnemyPosition(const IServerBattleObject& enemy) const {
    if (!enemy.IsWall()) return enemy.GetPosition();
    // The cast relies on IsWall being true for nothing but a ServerPillar.
    return GetNearestPillarWallPos(static_cast<const ServerPillar&>(enemy));
}

Vec3 ServerSoldier::GetNearestPillarWallPos(const ServerPillar& enemy) const {
    // Only a standing side wall is aimed at by its parts.
    if (enemy.IsMainPillar || enemy.State == PILLAR_STATE::DEATH) return enemy.GetPosition();
    const Vec2 position = GetPosition().xy();
    const auto distance = [&](Vec3 part) { return (part.xy() - position).LengthSquared(); };
    // On a tie the centre wins.
    Vec3 nearest = enemy.Position;
    if (distance(enemy.PositionDown) < distance(nearest)) nearest = enemy.PositionDown;
    if (distance(enemy.PositionUp) < distance(nearest)) nearest = enemy.PositionUp;
    return nearest;
}

// The result is to be added to the aimed point, not a position in itself. The random part spreads
// units that attack the same pillar.
Vec2 ServerSoldier::GetPillarOffsetPos(const ServerPillar& pillar) {
    if (pillar.IsMainPillar) return {0, Chance().Real(0, pillar.Design_Data.BoundRange)};
    const float offset = Chance().Real(0, pillar.Design_Data.BoundBoxSizeY * 0.5f);
    // Not past the wall's ends: those who aim at one would walk off the field.
    const float aimedY = DetectEnemyPosition(pillar).y;
    const float y = GetPosition().y < pillar.Position.y ? aimedY - offset : aimedY + offset;
    // With ends at -3 and 3, a unit below the wall that aims at -3 with offset 1 would get -4; the
    // clamp brings it back to -3, and the result is 0. PositionDown must not lie above PositionUp.
    return {0, std::clamp(y, pillar.PositionDown.y, pillar.PositionUp.y) - aimedY};
}

Vec2 ServerSoldier::GetSoldierOffsetPos(const ServerSoldier& target) {
    constexpr int FIRST = 90, LAST = 270;  // degrees: the half circle on the left
    static const auto points = [] {
        std::array<Vec2, LAST - FIRST + 1> circle;
        for (int i = 0; i <= LAST - FIRST; ++i)
            circle[size_t(i)] = ArmyBattleGameUtil::OnCircle(ToRadians(float(FIRST + i)), 1);
        return circle;
    }();
    // The table has 181 points, so this relies on Int leaving out its upper bound.
    Vec2 offset = points[size_t(Chance().Int(0, LAST - FIRST + 1))] * target.Design_Data.BoundRange;
    // The table holds the left half; mirroring it for a unit on the right keeps the point on the
    // side that faces this unit.
    if (GetPosition().x > target.GetPosition().x) offset.x = -offset.x;
    return offset;
}
