#include "battle/sim/ServerSoldier.h"

#include <array>
#include <cassert>
#include <cmath>

#include "battle/sim/HostServerGameManager.h"
#include "design/DesignHelper.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "foundation/PreDefinePosition.h"

using CustomPhysics::PHYSICS_BODY_TYPE;

ServerSoldier::ServerSoldier() = default;
ServerSoldier::~ServerSoldier() = default;

// ---- set-up ----

void ServerSoldier::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) {
    TeamController_ = &teamController;
    ClientID = soldierData.ClientID;
    KingdomID = soldierData.KingdomID;
    TeamID = soldierData.TeamID;
    SoldierID = soldierData.SoldierID;
    localPosition_ = {soldierData.PositionX, soldierData.PositionY, soldierData.PositionZ};
    BoundOffset = {soldierData.BoundOffsetX, soldierData.BoundOffsetY};
    BoundRange = soldierData.BoundRange;
    AoeDamageRange = soldierData.AoeDamageRange;
    Design_Data = soldierData;
    BuffedList.reserve(4);
    TakeRecord(soldierData);
    SoldierType = soldierData.SoldierType;
    TargetTypes = soldierData.Target_Types;
    PhysicsBody = {
        PHYSICS_BODY_TYPE::CIRCLE, this, soldierData.Mass, 0.5f, soldierData.PhysicsBodySizeRadius, {}, {}, JobClass};
    CurrentHp_ = GetMaxHp();
    TimeToAttack_ = AttackSpeed;  // can attack at once
    TargetPosition_ = GetPosition();
}

void ServerSoldier::TakeRecord(const Ser_Soldier& record) {
    const CharacterCardUpgradeData& card = record.CardUpgradeData;
    Damage = record.MinDamage + card.AddDamage;
    DamageArea = record.Area_Damage + card.AddAreaDamage;
    AttackSpeed = record.Attack_Speed - card.ReduceAtkSpeed;
    Speed = record.Speed + float(card.AddMoveSpeed);
    Range = record.Range + float(card.AddRange) / 100;
}

// Their percentages are of the record's values.
static void AddBuffs(ServerSoldier& soldier) {
    const Ser_Soldier& record = soldier.Design_Data;
    soldier.AttackTimeScale = 1;
    for (const BuffEffect& buff : soldier.BuffedList) {
        const float attackShare = buff.AttackBonusPercent / 100;
        soldier.Damage += buff.AttackBonus + int(std::floor(attackShare * float(record.MinDamage)));
        soldier.DamageArea += buff.AttackBonus + int(std::floor(attackShare * float(record.Area_Damage)));
        soldier.Speed += buff.SpeedBonus + buff.SpeedBonusPercent / 100 * record.Speed;
        soldier.AttackTimeScale += buff.AttackSpeedBonus + buff.AttackSpeedBonusPercent / 100;
    }
}

void ServerSoldier::Upgrade(const Ser_Soldier& upgradeData) {
    const int oldMaximum = GetMaxHp();
    TakeRecord(upgradeData);
    Design_Data = upgradeData;
    AddBuffs(*this);  // a new level thaws nobody
    // Halves go to the even neighbour.
    if (oldMaximum > 0) CurrentHp_ = int(std::nearbyint(float(CurrentHp_) / float(oldMaximum) * float(GetMaxHp())));
}

// ---- one tick ----

void ServerSoldier::UpdateSoldier(float updateTime) {
    const bool isDisabled = UpdateBuffs(updateTime);
    if (!isDisabled && state_ != SOLDIER_STATE::DEPLOY && state_ != SOLDIER_STATE::ATTACK)
        TimeToAttack_ = std::min(AttackSpeed, TimeToAttack_ + AttackTimeScale * updateTime);

    switch (state_) {
        case SOLDIER_STATE::MARCHING: UpdateSoldierMarching(updateTime); break;
        case SOLDIER_STATE::STAND: UpdateSoldierStand(updateTime); break;
        case SOLDIER_STATE::DEPLOY: break;
        case SOLDIER_STATE::FIND:
            if (!isDisabled) UpdateSoldierFind(updateTime);
            break;
        case SOLDIER_STATE::ATTACK:
            if (!isDisabled) HandleUpdateAttack(updateTime);
            break;
        case SOLDIER_STATE::DEATH: UpdateSoldierDeath(updateTime); break;
    }
    if (IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_PUSH_BACK)) UpdateSoldierToPosition(pushBackDes_, PUSHED_SPEED, updateTime);
    CheckDeathState();
}

bool ServerSoldier::UpdateBuffs(float updateTime) {
    bool isDisabled = false;
    // A burn can end the unit and empty the list.
    for (size_t i = 0; i < BuffedList.size();) {
        if (BuffedList[i].IsCompleteBuff()) {
            RemoveBuff(i);
            continue;
        }
        BuffEffect& buff = BuffedList[i];
        buff.UpdateBuffEffect(updateTime);
        switch (buff.Buff_Type) {
            case BUFF_EFFECT_TYPE::DEBUFF_STUNNING:
                isDisabled = true;
                if (buff.DruidCurrentCooldown <= 0) {
                    buff.DruidCurrentCooldown = buff.DruidBurningDurationUnit;
                    Injure(int(buff.DruidBurningDamage), AsAttacker());
                } else {
                    buff.DruidCurrentCooldown -= updateTime;
                }
                break;
            case BUFF_EFFECT_TYPE::DEBUFF_BEAST_STUNNING:
            case BUFF_EFFECT_TYPE::DEBUFF_TITAN_STUNNING:
            case BUFF_EFFECT_TYPE::DEBUFF_PUSH_BACK: isDisabled = true; break;
            case BUFF_EFFECT_TYPE::DRAGON_ELECTRIC_LIGHT: UpdateEffectDragonElectricLight(i, false); break;
            default: break;
        }
        ++i;
    }
    return isDisabled;
}

void ServerSoldier::UpdateSoldierAttack(float updateTime) {
    const float hit = AttackSpeed + Design_Data.AttackDealDamageFrameIndex;
    const float end = AttackSpeed + Design_Data.AttackFrames * AttackTimeScale;

    if (!HasLivingTarget()) {
        // A round under way is played to its end.
        if (TimeToAttack_ > AttackSpeed) {
            TimeToAttack_ += AttackTimeScale * updateTime;
            if (TimeToAttack_ < end) return;
        }
        OnLoseEnemyTarget();
        return;
    }
    TimeToAttack_ += AttackTimeScale * updateTime;
    if (TimeToAttack_ < hit) return;
    if (!IsAttackOnce_) {
        IsAttackOnce_ = true;
        Attack();
        return;
    }
    if (TimeToAttack_ < end) return;
    TimeToAttack_ = 0;
    IsAttackOnce_ = false;
    DoneAttackRound();
    if (!HasLivingTarget()) {
        EnemyTarget_ = nullptr;
        if (state_ == SOLDIER_STATE::ATTACK) OnLoseEnemyTarget();
    } else if (!CheckIntoAttackRange(EnemyTarget_)) {
        OnLoseEnemyTarget();
    }
}

void ServerSoldier::HitTarget() {
    if (HasLivingTarget()) EnemyTarget_->IBattleObjectInjure(Damage, AsAttacker());
}

void ServerSoldier::DoneAttackRound() {
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_DONE_ATTACK);
}

void ServerSoldier::ChangeFromFindToAttackState() {
    IsAttackOnce_ = false;
    SetCurrentState(SOLDIER_STATE::ATTACK);
}

// A projectile can land after its shooter's death.
void ServerSoldier::OnLoseEnemyTarget() {
    if (state_ == SOLDIER_STATE::DEATH) return;
    IsAttackOnce_ = false;
    TimeToAttack_ = 0;
    EnemyTarget_ = nullptr;
    TargetPosition_ = GetPosition();
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_LOSE_TARGET);
    StartFindEnemy(true);
}

// The squad may enter its fight in the moment after a unit's death.
void ServerSoldier::StartFindEnemy(bool isSendToClient) {
    if (state_ == SOLDIER_STATE::DEATH) return;
    SetCurrentState(SOLDIER_STATE::FIND);
    if (isSendToClient) Tell(COMMAND_ID::CLIENT_SET_SOLDIER_FIND_STATE);
}

// Who was killed on arrival may be bursting or falling still.
void ServerSoldier::StartMarching() {
    if (state_ != SOLDIER_STATE::DEATH && CurrentHp_ > 0) SetCurrentState(SOLDIER_STATE::MARCHING);
}

void ServerSoldier::SettleDown() {
    if (state_ == SOLDIER_STATE::DEATH) return;
    SetCurrentState(SOLDIER_STATE::STAND);
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_STAND_STATE);
}

void ServerSoldier::CheckDeathState() {
    if (state_ == SOLDIER_STATE::DEATH || CurrentHp_ > 0) return;
    SetCurrentState(SOLDIER_STATE::DEATH);
    // The dragon's lightning leaves a dying unit at once.
    for (size_t i = 0; i < BuffedList.size(); ++i)
        if (BuffedList[i].Buff_Type == BUFF_EFFECT_TYPE::DRAGON_ELECTRIC_LIGHT)
            UpdateEffectDragonElectricLight(i, true);
    SetDeath();
}

void ServerSoldier::SetDeath() {
    SetCurrentState(SOLDIER_STATE::DEATH);
    BuffedList.clear();
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_DEATH_STATE);
    TeamController_->OnSoldierDeath();
}

void ServerSoldier::SetCurrentState(SOLDIER_STATE state) {
    state_ = state;
    FindMykingdom().TargetsChanged();
}

// ---- the search step ----

void ServerSoldier::UpdateSoldierFind(float updateTime) {
    EnemyTarget_ = nullptr;
    IServerBattleObject* const enemy = FindTargetEnemy();
    if (enemy == nullptr || enemy->IBattleObjectIsDead()) return;
    if (CheckIntoAttackRange(enemy))
        EnterAttack(*enemy);
    else if (MustDetour(*enemy))
        TakeDetour(*enemy);
    else
        TakeTarget(*enemy);
    MoveToTarget(updateTime);
}

void ServerSoldier::EnterAttack(IServerBattleObject& enemy) {
    EnemyTarget_ = &enemy;
    ChangeFromFindToAttackState();
    Velocity_ = {};
    TargetPosition_ = GetPosition();
    TellAttackState(enemy);
}

bool ServerSoldier::MustDetour(const IServerBattleObject& enemy) const {
    if (SoldierType == SOLDIER_TYPE::AIR) return false;
    const Vec3 position = GetPosition();
    if (enemy.IsWall() && std::fabs(position.x) <= 4.2f) return false;
    return Field().CheckLineIntersectWithFence(position.xy(), DetectEnemyPosition(enemy).xy());
}

void ServerSoldier::TakeDetour(const IServerBattleObject& enemy) {
    const Vec3 position = GetPosition();
    const float lane = TeamController_->GetYLineForPosition(position);
    const float side = FindMykingdom().SideOf(DetectEnemyPosition(enemy).x - position.x);
    const bool isOnLane = std::fabs(position.y - lane) < 0.05f;
    const Vec3 wayPoint = isOnLane ? Vec3(side * -PRE_DEFINE_POSITION::BLUE_CANNON_POS_X, position.y)
                                   : Vec3(position.x + 0.05f * side, lane);
    if (wayPoint.xy() == TargetPosition_.xy()) return;
    TargetPosition_ = wayPoint;
    EnemyTarget_ = nullptr;
    TellTargetPoint();
}

void ServerSoldier::TakeTarget(IServerBattleObject& enemy) {
    EnemyTarget_ = &enemy;
    TargetPosition_ = DetectEnemyPosition(enemy);
    ServerSoldier* const soldier = enemy.AsSoldier();
    EnemyOffsetPosition_ = soldier != nullptr ? GetSoldierOffsetPos(*soldier) : GetPillarOffsetPos(*enemy.AsPillar());
    TellTarget(enemy);
}

void ServerSoldier::MoveToTarget(float updateTime) {
    const Vec3 destination =
        EnemyTarget_ != nullptr ? DetectEnemyPosition(*EnemyTarget_) + Vec3(EnemyOffsetPosition_) : TargetPosition_;
    UpdateSoldierToPosition(destination, Speed, updateTime);
}

void ServerSoldier::UpdateSoldierToPosition(Vec3 desPos, float speed, float updateTime) {
    const Vec3 position = GetPosition();
    const float distance = Distance(desPos, position);
    if (distance <= 0.01f) return;
    // Speed 0 gives the fraction 0: the unit stands.
    SetLocalPosition(Lerp(position, desPos, updateTime / (distance / speed)) - TeamController_->Position());
}

Vec3 ServerSoldier::GetPosition() const {
    const Vec3 anchor = TeamController_->Position();
    return {anchor.x + localPosition_.x, anchor.y + localPosition_.y, 0};
}

void ServerSoldier::SetLocalPosition(Vec3 position) {
    localPosition_ = position;
    FindMykingdom().TargetsChanged();
}

// ---- choosing a target ----

IServerBattleObject* ServerSoldier::GetNearestEnemyTarget() {
    ServerKingdom* const enemy = FindEnemyKingdom();
    if (enemy == nullptr) return nullptr;
    const Vec2 position = GetPosition().xy();
    ServerSoldier* const soldier = FindSoldierInSight(*enemy);
    IServerBattleObject* nearest = soldier;
    float nearestDistance =
        soldier != nullptr ? Distance(soldier->GetPosition().xy(), position) - soldier->BoundRange : 0;
    for (const std::unique_ptr<ServerPillar>& pillar : enemy->Pillars) {
        if (pillar->State == PILLAR_STATE::DEATH) continue;
        const float distance = Distance(GetNearestPillarWallPos(*pillar).xy(), position) - pillar->BoundRange;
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
    uint32_t types = 0;
    for (const ::SOLDIER_TYPE type : TargetTypes) types |= 1u << int(type);
    const bool prefersAir = GetIsRangerType() && TargetTypes.Contains(SOLDIER_TYPE::AIR);
    const bool seesBack = JobClass == SOLDIER_CLASS::BowMan;
    const float ahead = IsHome() ? 1.0f : -1.0f;
    // Distances between the edges of the units' circles.
    const float close = Design_Data.RangeBack + Range + BoundRange;
    const float far = std::max(close, Design_Data.RangeFind + BoundRange);

    const ServerKingdom::Target* best = nullptr;
    float bestDistance = 0;
    for (const ServerKingdom::Target& target : enemy.Targets()) {
        const Vec2 way = target.position - position;
        const float reach = (seesBack || way.x * ahead > 0 ? far : close) + target.boundRange;
        const float distance = way.LengthSquared();
        if (distance > reach * reach || reach < 0 || (types >> int(target.type) & 1) == 0) continue;
        if (best != nullptr) {
            const bool isAir = target.type == SOLDIER_TYPE::AIR;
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

void ServerSoldier::ChangeTarget(std::string_view clientID, int teamID, int soldierID) {
    // Burns and sparks are dealt in the name of the unit that carries them: nobody strikes back at its own side.
    const ServerKingdom* const enemy = FindEnemyKingdom();
    if (enemy == nullptr || enemy->ClientID != clientID) return;
    ServerSoldier* const attacker = enemy->GetSoldierFromKingdom(teamID, soldierID);
    if (attacker == nullptr || attacker->JobClass == SOLDIER_CLASS::BowMan || attacker->IBattleObjectIsDead()) return;
    if (!TargetTypes.Contains(attacker->SoldierType) || !CheckIntoSoldierAttackRange(*attacker)) return;
    EnemyTarget_ = attacker;
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_CHANGE_TARGET, {attacker->ClientID, attacker->TeamID, attacker->SoldierID});
}

bool ServerSoldier::CheckCanAttackTargetTeam(const ServerTeamSoldier& targetTeam) const {
    return targetTeam.CanBeTarget();
}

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

bool ServerSoldier::CheckCanAttackSoldierType(::SOLDIER_TYPE enemyType) const {
    return state_ != SOLDIER_STATE::DEPLOY && state_ != SOLDIER_STATE::DEATH && TargetTypes.Contains(enemyType);
}

bool ServerSoldier::CheckCanAttack(const ::TargetTypes& enemyAttackTypes) const {
    return JobClass != SOLDIER_CLASS::BowMan && state_ != SOLDIER_STATE::DEPLOY && state_ != SOLDIER_STATE::DEATH &&
           enemyAttackTypes.Contains(SoldierType);
}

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
    return std::fabs(targetY - GetPosition().y) < (Range + BoundRange) * LANE_SHARE;
}

bool ServerSoldier::CheckIntoAttackRange(IServerBattleObject* enemyTarget) {
    if (ServerSoldier* const soldier = enemyTarget->AsSoldier()) return CheckIntoSoldierAttackRange(*soldier);
    return CheckIntoPillarAttackRange(*enemyTarget->AsPillar());
}

bool ServerSoldier::CheckIntoSoldierAttackRange(ServerSoldier& targetSoldier) {
    const Vec2 own = GetPosition().xy(), other = targetSoldier.GetPosition().xy();
    // The wall's archers stand high: they reach further up and down, not further out.
    const float extra = JobClass == SOLDIER_CLASS::BowMan ? 4.0f : 0.0f;
    return Distance(other + targetSoldier.BoundOffset, own + BoundOffset) <=
               BoundRange + Range + targetSoldier.BoundRange &&
           std::fabs(other.y - own.y) < (extra + Range + BoundRange) * LANE_SHARE;
}

bool ServerSoldier::CheckIntoPillarAttackRange(const ServerPillar& targetPillar) const {
    const Vec2 center = GetPosition().xy() + BoundOffset;
    if (targetPillar.IsMainPillar)
        return Distance(targetPillar.Position.xy() + targetPillar.BoundOffset, center) <=
               BoundRange + Range + targetPillar.BoundRange;
    const float side = Design_Data.BoundRange + 2 * Range;
    const float reachX = (side + targetPillar.Design_Data.BoundBoxSizeX) / 2;
    const float reachY = (side + targetPillar.Design_Data.BoundBoxSizeY) / 2;
    for (const Vec3 part : {targetPillar.Position, targetPillar.PositionDown, targetPillar.PositionUp})
        if (std::fabs(part.x - center.x) <= reachX && std::fabs(part.y - center.y) <= reachY) return true;
    return false;
}

bool ServerSoldier::CheckTargetIntoAreaRange(Vec3 droppedPosition, const IServerBattleObject& target) const {
    const Vec3 position = target.GetPosition();
    return Distance(position, droppedPosition) <= Design_Data.Area_Attack_Radius + target.GetBoundRange() &&
           IsInLane(position.y);
}

bool ServerSoldier::CheckTargetIntoAreaRangeRect(Vec3 droppedPosition, float rangeWidth, float rangeHeight,
                                                 const IServerBattleObject& target) const {
    const float bound = target.GetBoundRange();
    Rect area{droppedPosition.x - 0.5f * bound, droppedPosition.y - bound, bound + rangeWidth, 3 * bound + rangeHeight};
    if (Direction_.x < 0) {
        area.x = droppedPosition.x + 0.5f * bound - rangeWidth;
        area.y = droppedPosition.y - rangeHeight;
    }
    const Vec3 position = target.GetPosition();
    const Rect body{position.x - 0.5f * bound, position.y - bound, bound, 3 * bound};
    return area.x < body.xMax() && body.x < area.xMax() && area.y < body.yMax() && body.y < area.yMax();
}

bool ServerSoldier::CheckPositionIntoAreaTarget(Vec3 droppedPosition, Vec3 targetPos, float range,
                                                float boundRange) const {
    return Distance(targetPos, droppedPosition) <= range + boundRange &&
           std::fabs(targetPos.y - droppedPosition.y) < (range + boundRange) * LANE_SHARE;
}

bool ServerSoldier::CheckTargetIntoOneLine(Vec3 droppedPosition, IServerBattleObject& target) const {
    const Vec3 targetPosition = target.GetPosition();
    if (Distance(targetPosition, droppedPosition) >= Design_Data.RangeBack) return false;
    if (target.AsPillar() != nullptr) return true;
    const Vec2 toDropped = (droppedPosition - GetPosition()).xy(), toTarget = (targetPosition - GetPosition()).xy();
    const float distance = toTarget.Length();
    if (distance == 0 || toDropped.Length() == 0) return true;
    const float cosine = Dot(toDropped, toTarget) / (toDropped.Length() * distance);
    // Half the width in which the target shows, and a little more.
    return std::acos(std::min(1.0f, std::max(-1.0f, cosine))) <= (target.GetBoundRange() + 0.5f) / distance;
}

bool ServerSoldier::CheckIntoAreaRangeCustom(Vec3 droppedPosition, float range,
                                             const IServerBattleObject& target) const {
    return Distance(target.GetPosition(), droppedPosition) <= range;
}

std::optional<Vec3> ServerSoldier::LineLineIntersection(Vec3 linePoint1, Vec3 lineVec1, Vec3 linePoint2,
                                                        Vec3 lineVec2) {
    constexpr float ALMOST_NOTHING = 0.0001f;
    const auto cross = [](Vec3 a, Vec3 b) {
        return Vec3{a.y * b.z - a.z * b.y, a.z * b.x - a.x * b.z, a.x * b.y - a.y * b.x};
    };
    const auto dot = [](Vec3 a, Vec3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; };
    const Vec3 between = linePoint2 - linePoint1, normal = cross(lineVec1, lineVec2);
    if (std::fabs(dot(between, normal)) >= ALMOST_NOTHING || dot(normal, normal) <= ALMOST_NOTHING) return std::nullopt;
    return linePoint1 + lineVec1 * (dot(cross(between, lineVec2), normal) / dot(normal, normal));
}

Vec3 ServerSoldier::DetectEnemyPosition(const IServerBattleObject& enemy) const {
    if (!enemy.IsWall()) return enemy.GetPosition();
    return GetNearestPillarWallPos(static_cast<const ServerPillar&>(enemy));
}

Vec3 ServerSoldier::GetNearestPillarWallPos(const ServerPillar& enemy) const {
    if (enemy.IsMainPillar || enemy.State == PILLAR_STATE::DEATH) return enemy.GetPosition();
    const Vec2 position = GetPosition().xy();
    const auto distance = [&](Vec3 part) { return (part.xy() - position).LengthSquared(); };
    // On a tie the centre wins.
    Vec3 nearest = enemy.Position;
    if (distance(enemy.PositionDown) < distance(nearest)) nearest = enemy.PositionDown;
    if (distance(enemy.PositionUp) < distance(nearest)) nearest = enemy.PositionUp;
    return nearest;
}

Vec2 ServerSoldier::GetPillarOffsetPos(const ServerPillar& pillar) {
    if (pillar.IsMainPillar) return {0, Chance().Real(0, pillar.Design_Data.BoundRange)};
    const float offset = Chance().Real(0, pillar.Design_Data.BoundBoxSizeY * 0.5f);
    // Not past the wall's ends: those who aim at one would walk off the field.
    const float aimedY = DetectEnemyPosition(pillar).y;
    const float y = GetPosition().y < pillar.Position.y ? aimedY - offset : aimedY + offset;
    return {0, std::clamp(y, pillar.PositionDown.y, pillar.PositionUp.y) - aimedY};
}

Vec2 ServerSoldier::GetSoldierOffsetPos(const ServerSoldier& target) {
    constexpr int FIRST = 90, LAST = 270;  // degrees: the half circle on the left
    static const auto points = [] {
        std::array<Vec2, LAST - FIRST + 1> circle;
        for (int i = 0; i <= LAST - FIRST; ++i)
            circle[size_t(i)] = {std::cos(ToRadians(float(FIRST + i))), std::sin(ToRadians(float(FIRST + i)))};
        return circle;
    }();
    Vec2 offset = points[size_t(Chance().Int(0, LAST - FIRST + 1))] * target.Design_Data.BoundRange;
    if (GetPosition().x > target.GetPosition().x) offset.x = -offset.x;
    return offset;
}

// ---- damage and buffs ----

void ServerSoldier::Injure(int power, const Attacker& attacker) {
    if (state_ == SOLDIER_STATE::DEATH || CurrentHp_ < 1) return;
    CurrentHp_ = std::max(0, CurrentHp_ - power);
    const int maxHp = GetMaxHp();
    if (CurrentHp_ > maxHp) Log::Error("unit: currentHp > maxhp");
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_INJURE_STATE,
         {power, attacker.isSoldier, attacker.race, attacker.soldierClass, attacker.pillarID, CurrentHp_, maxHp});
    if (EnemyTarget_ == nullptr && (state_ == SOLDIER_STATE::FIND || state_ == SOLDIER_STATE::MARCHING))
        ChangeTarget(attacker.clientID, attacker.teamID, attacker.soldierID);
    CheckDeathState();
    if (CurrentHp_ == 0)
        Host().Tell(COMMAND_ID::CLIENT_STATISTICS_KILL_SOLDIER,
                    {attacker.clientID, attacker.teamID, attacker.soldierID, attacker.pillarID});
}

void ServerSoldier::AddHp(int healHP) {
    CurrentHp_ = std::clamp(CurrentHp_ + healHP, 0, GetMaxHp());
}

bool ServerSoldier::IsHaveBuff(BUFF_EFFECT_TYPE buffType) const {
    for (const BuffEffect& buff : BuffedList)
        if (buff.Buff_Type == buffType) return true;
    return false;
}

void ServerSoldier::AddBuff(const BuffEffect& buff, const BuffGiver& giver) {
    if (state_ == SOLDIER_STATE::DEATH || IsHaveBuff(buff.Buff_Type)) return;
    TellBuff(buff.Buff_Type, giver);
    const BUFF_EFFECT_TYPE type = buff.Buff_Type;
    const Vec3 pushBackPos = buff.PushBackPos;
    BuffedList.push_back(buff);
    UpdateBuffToStates();
    switch (type) {
        case BUFF_EFFECT_TYPE::DEBUFF_PUSH_BACK:
            pushBackDes_ = pushBackPos;
            Tell(COMMAND_ID::CLIENT_SET_POSITION_PUSH_BACK, {pushBackPos.x, pushBackPos.y, pushBackPos.z});
            OnLoseEnemyTarget();
            break;
        case BUFF_EFFECT_TYPE::DEBUFF_STUNNING:
        case BUFF_EFFECT_TYPE::DEBUFF_BEAST_STUNNING:
        case BUFF_EFFECT_TYPE::DEBUFF_TITAN_STUNNING:
            // An interrupted round starts again after the stun.
            if (TimeToAttack_ >= AttackSpeed) {
                TimeToAttack_ = AttackSpeed;
                IsAttackOnce_ = false;
            }
            break;
        default: break;
    }
}

void ServerSoldier::RemoveBuff(size_t index) {
    assert(index < BuffedList.size());
    const BUFF_EFFECT_TYPE type = BuffedList[index].Buff_Type;
    BuffedList.erase(BuffedList.begin() + ptrdiff_t(index));
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT, {type});
    UpdateBuffToStates();
}

// Starts from the plain record: what the card's upgrades add to damage and speed is lost with the first buff, until the
// next level-up.
void ServerSoldier::UpdateBuffToStates() {
    Damage = Design_Data.MinDamage;
    DamageArea = Design_Data.Area_Damage;
    Speed = Design_Data.Speed;
    AddBuffs(*this);
}

void ServerSoldier::UpdateEffectDragonElectricLight(size_t index, bool isForce) {
    BuffEffect& link = BuffedList[index];
    if (link.IsDragonAttackAoeDone || link.DragonCurrentAoeTargets >= link.DragonMaxAoeTargets) return;
    if (!isForce && link.DragonCurrentDuration > link.DragonTotalDuration - link.DragonChainDelay) return;
    ServerSoldier* const next = FindTargetAlly(link.DragonBurningPos, link.DragonBurningRange);
    if (next == nullptr) return;
    link.IsDragonAttackAoeDone = true;

    const float share = link.DragonCurrentAoeTargets < 1 ? 0.5f : 0.3f;
    const int damage = int(link.DragonCurrentAttackDamage * share);
    Later(link.DragonChainDelay, [this, next, damage] { next->Injure(damage, AsAttacker()); });

    BuffEffect nextLink;
    nextLink.Buff_Type = BUFF_EFFECT_TYPE::DRAGON_ELECTRIC_LIGHT;
    nextLink.Duration = link.Duration;
    nextLink.DragonTotalDuration = nextLink.DragonCurrentDuration = link.DragonTotalDuration;
    nextLink.DragonChainDelay = link.DragonChainDelay;
    nextLink.DragonCurrentAttackDamage = link.DragonCurrentAttackDamage;
    nextLink.DragonBurningRange = link.DragonBurningRange;
    nextLink.DragonMaxAoeTargets = link.DragonMaxAoeTargets;
    nextLink.DragonCurrentAoeTargets = link.DragonCurrentAoeTargets + 1;
    nextLink.DragonBurningPos = next->GetPosition();
    BuffGiver giver = AsBuffGiver();
    giver.parentClientId = ::Text::ToInt(ClientID).value_or(-1);
    giver.parentTeamId = TeamID;
    giver.parentSoldierId = SoldierID;
    next->AddBuff(nextLink, giver);
}

// ---- for the kinds ----

HostServerGameManager& ServerSoldier::Host() const {
    return FindMykingdom().Host();
}
BattleField& ServerSoldier::Field() const {
    return Host().Services().field;
}
Random& ServerSoldier::Chance() const {
    return Host().Services().random;
}
OuterDelayMethodController& ServerSoldier::Delays() const {
    return Host().Services().delays;
}
bool ServerSoldier::IsHome() const {
    return FindMykingdom().IsHome();
}
ServerKingdom& ServerSoldier::FindMykingdom() const {
    return TeamController_->Kingdom();
}

ServerKingdom* ServerSoldier::FindEnemyKingdom() const {
    const ServerKingdom* const own = &FindMykingdom();
    for (const std::unique_ptr<ServerKingdom>& kingdom : own->Host().ServerKingdoms)
        if (kingdom.get() != own) return kingdom.get();
    return nullptr;
}

BuffGiver ServerSoldier::AsBuffGiver() const {
    return {Race, JobClass, Design_Data.Level, Design_Data.CardUpgradeData.Level};
}

void ServerSoldier::Tell(COMMAND_ID id, std::initializer_list<Parameter> more) const {
    constexpr size_t MOST = 16;
    assert(more.size() + 3 <= MOST);
    std::array<Parameter, MOST> parameters{ClientID, TeamID, SoldierID, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0};
    std::copy(more.begin(), more.end(), parameters.begin() + 3);
    Host().Tell(id, std::span(parameters).first(more.size() + 3));
}

void ServerSoldier::TellBuff(BUFF_EFFECT_TYPE type, const BuffGiver& giver) const {
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_BUFF_EFFECT,
         {type, giver.race, giver.soldierClass, giver.level, giver.cardUpgradeLevel, giver.parentClientId,
          giver.parentTeamId, giver.parentSoldierId});
}

void ServerSoldier::TellAttackState(const IServerBattleObject& target) const {
    const Vec3 position = GetPosition();
    Tell(COMMAND_ID::CLIENT_SET_SOILDER_ATTACK_STATE,
         {target.GetClientId(), target.GetIBattleObjectPillarId(), target.GetIBattleObjectTeamId(),
          target.GetIBattleObjectSoldierId(), position.x, position.y, Is_Hook_Attack_, CurrentNumBullet_});
}

void ServerSoldier::TellTarget(const IServerBattleObject& target) const {
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_TARGET,
         {TargetPosition_.x, TargetPosition_.y, EnemyOffsetPosition_.x, EnemyOffsetPosition_.y, target.GetClientId(),
          target.GetIBattleObjectTeamId(), target.GetIBattleObjectSoldierId(), target.GetIBattleObjectPillarId()});
}

void ServerSoldier::TellTargetPoint() const {
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_TARGET, {TargetPosition_.x, TargetPosition_.y, 0, 0, -1, -1, -1, -1});
}

// ---- the body ----

Vec3 ServerSoldier::GetPhysicsBodyVelocity() const {
    if (state_ != SOLDIER_STATE::MARCHING) return Velocity_;
    return TeamController_->GetDirection() * TeamController_->GetTeamSpeed();
}

void ServerSoldier::SetPhysicsBodyVelocity(Vec3 velocity, SOLDIER_CLASS interactiveClass) {
    const bool hasUnitTarget = EnemyTarget_ != nullptr && EnemyTarget_->GetIBattleObjectPillarId() < 0;
    if (JobClass == SOLDIER_CLASS::Giant || interactiveClass == SOLDIER_CLASS::Giant || hasUnitTarget)
        Velocity_ = velocity;
}

void ServerSoldier::UpdateSoldierPhysicsBody() {
    if (JobClass == SOLDIER_CLASS::BowMan) return;
    const bool hasUnitTarget = EnemyTarget_ != nullptr && EnemyTarget_->GetIBattleObjectPillarId() < 0;
    const bool isAir = SoldierType == SOLDIER_TYPE::AIR;
    for (const std::unique_ptr<ServerKingdom>& kingdom : Host().ServerKingdoms)
        for (const ServerTeamSoldier* team : kingdom->TeamSoldiers) {
            if (team->TeamClass == SOLDIER_CLASS::BowMan || team->State() == TEAM_STATE::DEATH ||
                team->State() == TEAM_STATE::DEPLOY || (team->TeamType == SOLDIER_TYPE::AIR) != isAir)
                continue;
            for (ServerSoldier* other : team->Soldiers) {
                if (other == this || other->state_ == SOLDIER_STATE::DEPLOY || other->state_ == SOLDIER_STATE::DEATH)
                    continue;
                if (hasUnitTarget || JobClass == SOLDIER_CLASS::Giant || other->JobClass == SOLDIER_CLASS::Giant)
                    PhysicsBody.UpdatePhysics(other->PhysicsBody);
            }
        }
}
