/*
 * Builds a squad from its record, walks the squad's anchor toward the enemy, and leaves the units
 * to act by themselves once a fight begins. Initialize comes first, since much of the rest asks
 * the first unit. A tick moves the anchor while the state is MARCHING and then steps the units;
 * the march ends in EnterFight. Setting the state or the anchor and dropping a dead unit all call
 * TargetsChanged on the kingdom. Soldiers lists the units still in play, while allSoldiers_ owns
 * them, so pointers to the dead stay valid as long as the squad exists.
 */
#include "battle/sim/ServerTeamSoldier.h"

#include <algorithm>
#include <cassert>
#include <cmath>

#include "battle/sim/HostServerGameManager.h"
#include "battle/sim/UnitFactory.h"
#include "foundation/PreDefinePosition.h"

ServerTeamSoldier::ServerTeamSoldier(ServerKingdom& kingdom) : kingdom_(kingdom) {}
ServerTeamSoldier::~ServerTeamSoldier() = default;

void ServerTeamSoldier::Initialize(const Ser_TeamController& teamData) {
    assert(!teamData.Soldiers.empty());
    ClientID = teamData.ClientID;
    KingdomID = kingdom_.KingdomID;
    TeamID = teamData.TeamID;
    DeployTime = teamData.DeployTime;
    SetPosition({teamData.PositionX, teamData.PositionY, teamData.PositionZ});
    for (const Ser_Soldier& record : teamData.Soldiers) {
        std::unique_ptr<ServerSoldier> soldier = CreateSoldier(record.Race, record.JobClass);
        assert(soldier != nullptr);
        // Given before Initialize, so a kind can already read its deploy target there.
        soldier->SetDeployTarget(teamData.targetTeamId, teamData.targetSoldierId);
        soldier->Initialize(record, *this);
        Soldiers.push_back(soldier.get());
        allSoldiers_.push_back(std::move(soldier));
    }
    const ServerSoldier& first = *Soldiers.front();
    // Must follow the loop: it reads the local positions of the finished units.
    const float radius = FormationRadius();
    TeamBestJob = GetPrimaryJob();
    // A lone unit standing on the anchor has radius 0, which counts as 1 here. With a unit bound
    // of 0.3 and a unit range of 2, BoundRange becomes 1.3 and Range 3.3. RangeFind takes the
    // radius as it is, so 0 adds nothing to it.
    BoundRange = (radius > 0 ? radius : 1) + first.BoundRange;
    Range = BoundRange + first.Range;
    RangeFind = radius + first.Design_Data.RangeFind;
    TeamRace = first.Race;
    TeamClass = first.JobClass;
    TeamType = first.SoldierType;
    TeamTargetTypes = first.TargetTypes;
    standsOnWall = first.StandsOnWall();
    TotalSoldierInTeam = int(Soldiers.size());
}

float ServerTeamSoldier::FormationRadius() const {
    float largest = 0;
    for (const ServerSoldier* soldier : Soldiers) largest = std::max(largest, soldier->GetLocalPosition().Length());
    return largest;
}

// Finds the most frequent job among the living by counting, at each unit, how often its job has
// occurred up to there. Only a strictly higher count replaces the best, so on a tie the job that
// reaches the top count first wins: A, B, B, A gives counts 1, 1, 2, 2 and the answer B. With
// nobody alive the value-initialized job comes back.
SOLDIER_CLASS ServerTeamSoldier::GetPrimaryJob() const {
    SOLDIER_CLASS best{};
    ptrdiff_t bestCount = 0;
    for (auto soldier = Soldiers.begin(); soldier != Soldiers.end(); ++soldier) {
        if ((*soldier)->State() == SOLDIER_STATE::DEATH) continue;
        const SOLDIER_CLASS job = (*soldier)->JobClass;
        const ptrdiff_t count = std::count_if(Soldiers.begin(), soldier + 1, [&](const ServerSoldier* other) {
            return other->JobClass == job && other->State() != SOLDIER_STATE::DEATH;
        });
        if (count <= bestCount) continue;
        bestCount = count;
        best = job;
    }
    return best;
}

void ServerTeamSoldier::SetState(TEAM_STATE state) {
    state_ = state;
    kingdom_.TargetsChanged();
}

void ServerTeamSoldier::SetPosition(Vec3 position) {
    position_ = position;
    kingdom_.TargetsChanged();
}

// An empty squad skips the spell test, which would otherwise call front() on an empty list.
bool ServerTeamSoldier::CanBeTarget() const {
    return !standsOnWall && state_ != TEAM_STATE::DEATH && state_ != TEAM_STATE::DEPLOY &&
           (Soldiers.empty() || Soldiers.front()->SoldierType != SOLDIER_TYPE::SPELL);
}

void ServerTeamSoldier::UpdateTeamController(float updateTime) {
    // A pause holds everything back, including the removal of the dead.
    if (kingdom_.Host().Services().field.IsPausingSquads()) return;
    if (state_ == TEAM_STATE::MARCHING) UpdateTeamMarching(updateTime);
    // The index moves on only after an update, because erase shifts the next unit into the same
    // place. A unit that dies in its own update stays listed until the next tick.
    for (size_t i = 0; i < Soldiers.size();) {
        if (Soldiers[i]->State() == SOLDIER_STATE::DEATH) {
            Soldiers.erase(Soldiers.begin() + ptrdiff_t(i));
            kingdom_.TargetsChanged();
        } else {
            Soldiers[i++]->UpdateSoldier(updateTime);
        }
    }
}

// ---- states ----

void ServerTeamSoldier::SetDeployState() {
    SetState(TEAM_STATE::DEPLOY);
    for (ServerSoldier* soldier : Soldiers) soldier->StartDeploy();
}

void ServerTeamSoldier::SetMarchingState() {
    if (state_ == TEAM_STATE::DEATH) return;
    // The destination starts as the squad's own place, until a heading is chosen. A squad already
    // fighting gets this reset and nothing more.
    TargetPosition_ = position_;
    if (state_ == TEAM_STATE::FIGHTING) return;
    // This way skips EnterFight and its team command, so the units are asked to send their own.
    if (Soldiers.front()->NeverMarches()) return SetFightState(true);
    SetState(TEAM_STATE::MARCHING);
    for (ServerSoldier* soldier : Soldiers) soldier->StartMarching();
}

void ServerTeamSoldier::OnDeployCompleted() {
    for (size_t i = 0; i < Soldiers.size(); ++i)
        if (!Soldiers[i]->IBattleObjectIsDead()) Soldiers[i]->OnDeployCompleted();
}

// The units begin their search first and then receive the squad's target, which replaces whatever
// the search start has left. A castle or wall is not passed on: there each unit chooses for
// itself.
void ServerTeamSoldier::SetFightState(bool isSendToClient) {
    SetState(TEAM_STATE::FIGHTING);
    const bool hasUnitTarget = EnemyTarget_ != nullptr && EnemyTarget_->GetIBattleObjectPillarId() == -1;
    for (ServerSoldier* soldier : Soldiers) {
        soldier->StartFindEnemy(isSendToClient);
        if (hasUnitTarget) soldier->SetTeamTarget(EnemyTarget_);
    }
}

void ServerTeamSoldier::OnSoldierDeath() {
    // Units that have died in this tick are still listed, hence the test of their state; an empty
    // list also counts as dead.
    if (std::all_of(Soldiers.begin(), Soldiers.end(), [](const ServerSoldier* s) { return s->IBattleObjectIsDead(); }))
        SetState(TEAM_STATE::DEATH);
    if (state_ == TEAM_STATE::DEATH) kingdom_.Host().Tell(COMMAND_ID::CLIENT_SET_TEAM_DEATH_STATE, {ClientID, TeamID});
}

void ServerTeamSoldier::Upgrade(const Ser_Soldier& upgradeSoldierData) {
    for (ServerSoldier* soldier : Soldiers)
        if (!soldier->IBattleObjectIsDead()) soldier->Upgrade(upgradeSoldierData);
}

void ServerTeamSoldier::SetTeamProperties(const std::vector<int>& currentHpSoldiers,
                                          const std::vector<Vec3>& currentLocalPositionSoldiers,
                                          const SquadProgress& progress) {
    // Both lists are matched to the units by index, so they must follow the order of Soldiers.
    // Surplus entries are ignored.
    assert(currentHpSoldiers.size() >= Soldiers.size() && currentLocalPositionSoldiers.size() >= Soldiers.size());
    for (size_t i = 0; i < Soldiers.size(); ++i) {
        Soldiers[i]->SetCurrentHp(currentHpSoldiers[i]);
        Soldiers[i]->SetLocalPosition(currentLocalPositionSoldiers[i]);
    }
    // Who walked by himself while his squad marches would go at twice his speed.
    if (progress.secondsFighting > 0)
        SetFightState(false);
    else
        SetMarchingState();
    // Comes after the change of state, so that what a kind restores in Resume is laid over the new
    // state and not lost to it.
    for (ServerSoldier* soldier : Soldiers) {
        soldier->Resume(progress);
        // Its view may be in the middle of a blow: both begin anew.
        if (soldier->State() == SOLDIER_STATE::FIND && TeamRace != SOLDIER_RACE::Spell) soldier->OnLoseEnemyTarget();
    }
}

// ---- the march ----

void ServerTeamSoldier::UpdateTeamMarching(float updateTime) {
    // One such unit holds the whole squad in place for this tick, even with an enemy in range.
    for (const ServerSoldier* soldier : Soldiers)
        if (soldier->IsInStateNeedStopMarching()) return;
    if (MustFightAtOnce()) return EnterFight();

    IServerBattleObject* const enemy = GetNearestEnemyTarget();
    if (enemy == nullptr) return;
    // The first unit's range decides for all.
    if (Soldiers.front()->CheckIntoAttackRange(enemy)) return EnterFight();

    const Vec3 enemyPosition = DetectEnemyPosition(*enemy);
    // Close to the middle a wall is approached straight, whatever fence lies between: at x = -4
    // the fence test is skipped, at x = -5 it decides.
    const bool isNearWall = enemy->IsWall() && std::fabs(position_.x) <= 4.15f;
    const BattleField& field = kingdom_.Host().Services().field;
    if (isNearWall || TeamType == SOLDIER_TYPE::AIR ||
        !field.CheckLineIntersectWithFence(position_.xy(), enemyPosition.xy()))
        HeadFor(*enemy, enemyPosition);
    else
        HeadAlongRoad(enemyPosition);

    // Asks for the enemy's place anew, since TargetPosition_ is not renewed while a moving unit
    // remains the target.
    const Vec3 destination = EnemyTarget_ != nullptr ? DetectEnemyPosition(*EnemyTarget_) : TargetPosition_;
    const float distance = Distance(destination, position_);
    // The share of the way equals speed times time over distance: at speed 2, distance 4 and a
    // tick of 0.05 it is 0.025, a step of 0.1. The threshold keeps the division away from a
    // distance of zero.
    if (distance > 0.01f) SetPosition(Lerp(position_, destination, updateTime / (distance / GetTeamSpeed())));
}

bool ServerTeamSoldier::MustFightAtOnce() const {
    for (const ServerSoldier* soldier : Soldiers) {
        if (soldier->MustFightAtOnce()) return true;
        // The break leaves only the switch, so the remaining buffs are still examined.
        for (const BuffEffect& buff : soldier->BuffedList) switch (buff.Buff_Type) {
                case BUFF_EFFECT_TYPE::DEBUFF_STUNNING:
                case BUFF_EFFECT_TYPE::DEBUFF_SLOW:
                case BUFF_EFFECT_TYPE::DEBUFF_BEAST_STUNNING:
                case BUFF_EFFECT_TYPE::DEBUFF_TITAN_STUNNING:
                case BUFF_EFFECT_TYPE::DEBUFF_FROZEN_SLOW:
                case BUFF_EFFECT_TYPE::DEBUFF_PUSH_BACK: return true;
                default: break;
            }
    }
    return false;
}

void ServerTeamSoldier::EnterFight() {
    // The units stay silent because the single team command below speaks for them.
    SetFightState(false);
    Direction_ = {};
    kingdom_.Host().Tell(COMMAND_ID::CLIENT_SET_TEAM_FIGHTING_STATE, {ClientID, TeamID});
}

// The direction is renewed on each call, but the views are told only of a new target or, for a
// wall, a new nearest point.
void ServerTeamSoldier::HeadFor(IServerBattleObject& enemy, Vec3 enemyPosition) {
    Direction_ = (enemyPosition - position_).Normalized();
    // Which part of a wall is nearest changes on the way.
    if (EnemyTarget_ == &enemy && (!enemy.IsWall() || TargetPosition_ == enemyPosition)) return;
    EnemyTarget_ = &enemy;
    TargetPosition_ = enemyPosition;
    kingdom_.Host().Tell(
        COMMAND_ID::CLIENT_SET_TEAM_TARGET,
        {ClientID, TeamID, TargetPosition_.x, TargetPosition_.y, enemy.GetClientId(), enemy.GetIBattleObjectTeamId(),
         enemy.GetIBattleObjectSoldierId(), enemy.GetIBattleObjectPillarId()});
}

// Cuts toward zero and does not round: 1.239 gives 1.23 and -1.239 gives -1.23.
static float RoundFloatTo2Digit(float value) {
    return std::trunc(value * 100) / 100;
}

void ServerTeamSoldier::HeadAlongRoad(Vec3 enemyPosition) {
    const float road = GetYLineForPosition(position_);
    const float side = kingdom_.SideOf(enemyPosition.x - position_.x);
    Vec2 target;
    // Within 0.05 of the road counts as on it. Farther off, the squad heads for a point 0.1 ahead:
    // from (-3, 1.2) with side 1 and the road at 0.5 that is (-2.9, 0.5), before the cut to two
    // digits.
    if (std::fabs(position_.y - road) >= 0.05f) {
        Direction_ = Vec3(0.1f * side, road - position_.y).Normalized();
        target = {position_.x + 0.1f * side, road};  // just ahead on the road
    } else {
        Direction_ = {side, 0};
        target = {side * -PRE_DEFINE_POSITION::BLUE_CANNON_POS_X, 0};
    }
    // Cut before the comparison, so that a shift within the same hundredth sends no new command.
    target = {RoundFloatTo2Digit(target.x), RoundFloatTo2Digit(target.y)};
    if (target == TargetPosition_.xy()) return;
    TargetPosition_ = target;
    // Without an enemy set, UpdateTeamMarching walks to TargetPosition_.
    EnemyTarget_ = nullptr;
    kingdom_.Host().Tell(COMMAND_ID::CLIENT_SET_TEAM_TARGET, {ClientID, TeamID, target.x, target.y, -1, -1, -1, -1});
}

// Each unit proposes a target by its own rules, and the one nearest to the anchor wins, measured
// flat. Squared lengths suffice for comparing; on a tie the earlier unit's proposal stays.
IServerBattleObject* ServerTeamSoldier::GetNearestEnemyTarget() {
    IServerBattleObject* best = nullptr;
    float bestDistance = 0;
    for (ServerSoldier* soldier : Soldiers) {
        IServerBattleObject* const found = soldier->FindTargetEnemy();
        if (found == nullptr || found == best) continue;
        const float distance = (DetectEnemyPosition(*found) - position_).xy().LengthSquared();
        if (best != nullptr && distance >= bestDistance) continue;
        best = found;
        bestDistance = distance;
    }
    return best;
}

Vec3 ServerTeamSoldier::DetectEnemyPosition(const IServerBattleObject& enemy) const {
    // On the march also archers make for the nearest point of a wall.
    if (Soldiers.empty() || enemy.GetIBattleObjectPillarId() < 0) return enemy.GetPosition();
    // The cast relies on only castles and walls having a pillar id of 0 or more.
    return Soldiers.front()->GetNearestPillarWallPos(static_cast<const ServerPillar&>(enemy));
}

// Can still return a unit that died since the last tick; null once it has left the list.
ServerSoldier* ServerTeamSoldier::GetSoldierFromTeam(int soldierID) const {
    for (ServerSoldier* soldier : Soldiers)
        if (soldier->SoldierID == soldierID) return soldier;
    return nullptr;
}

// Read afresh on each call, so a slowed first unit slows the squad, and when it leaves the list
// the next one sets the pace.
float ServerTeamSoldier::GetTeamSpeed() const {
    return Soldiers.front()->Speed;
}
bool ServerTeamSoldier::GetIsMeleeType() const {
    return Soldiers.front()->GetIsMeleeType();
}
