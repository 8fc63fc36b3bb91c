/*
 * Shows one squad as a moving object with its soldiers on it, from deployment to death. Initialize
 * takes soldiers from a pool and spreads them; SetDeployState puts a clock above them, and when
 * its time is up the squad marches. UpdateTeamController is the frame step: it advances deploying
 * or marching, updates the living soldiers and buries the dead. OnSoldierDeath ends the squad when
 * nobody is left alive, and the kingdom then removes it through DestroyTeam. Soldier numbers
 * double as indexes into places_, which must therefore keep its entries when soldiers die.
 */
#include "battle/client/ClientTeamSoldier.h"

#include <algorithm>

#include "app/audio/AudioController.h"
#include "battle/client/ClientCastle.h"
#include "battle/client/ClientKingdom.h"
#include "battle/client/ClientWall.h"
#include "battle/client/DeployClockController.h"
#include "battle/client/GameManagerController.h"
#include "battle/client/KingdomManagerClient.h"
#include "battle/hud/BattleLesson.h"
#include "battle/net/StateSnapshot.h"
#include "battle/sim/Arrival.h"
#include "battle/sim/ServerTeamSoldier.h"
#include "battle/views/ClientSoldier.h"
#include "battle/views/PoolingSystemHelper.h"
#include "design/DesignTexts.h"
#include "engine/scene/Pool.h"

REGISTER_COMPONENT(ClientTeamSoldier);

constexpr float CLOCK_Z = -9, CLOCK_ABOVE_ONE = 0.15f, CLOCK_ABOVE_MANY = 0.3f;
constexpr float DEPLOYING_ALPHA = 0.65f;
constexpr float ARRIVED = 0.01f;
// Between two soldiers; against their places in the match.
struct ElbowRoom {
    // The first is the gap wanted between neighbours, the second the largest factor by which a
    // squad may be spread to get it.
    float width, widest;
};
constexpr ElbowRoom ON_FOOT{0.5f, 1.8f}, ON_WINGS{0.9f, 3};

// How much further apart than in the match a squad is shown, or its soldiers would hide each other.
static float Widening(std::span<const Vec3> places, const ElbowRoom& room) {
    // Starting from the wanted gap keeps the factor at 1 or more, also for a single soldier. On
    // foot, a nearest pair 0.4 apart gives 0.5 / 0.4 = 1.25, while 0.2 would give 2.5 and is cut
    // to 1.8. Two soldiers on one spot are counted as 0.01 apart, which avoids a division by zero.
    float nearest = room.width;
    for (size_t i = 0; i < places.size(); ++i)
        for (size_t k = 0; k < i; ++k) nearest = std::min(nearest, Distance(places[i].xy(), places[k].xy()));
    return std::min(room.widest, room.width / std::max(nearest, ARRIVED));
}

void ClientTeamSoldier::Initialize(const ClientKingdom& kingdom, const Ser_Soldier& record,
                                   std::span<const Vec3> places, Vec2 position, int cardUpgradeLevel) {
    ClientID = kingdom.ClientID;
    KingdomID = kingdom.KingdomID;
    CardUpgradeLevel = cardUpgradeLevel;
    DeployTime = Arrival::ClockSeconds(record);
    TeamRace = record.Race;
    TeamBestJob = record.JobClass;
    TeamType = record.SoldierType;
    transform().SetPosition(position);

    const bool isHome = GameManagerController::GetIsHome(ClientID);
    const float widening = Widening(places, record.SoldierType == SOLDIER_TYPE::AIR ? ON_WINGS : ON_FOOT);
    Vec3 center;
    for (const Vec3 place : places) center += place / float(places.size());
    for (const Vec3 place : places) {
        const Ref<Object> taken = PoolingSystemHelper::GetSoldierObjectFromPool(record.JobClass, isHome);
        // Skipped before a number is used up or a place stored, so numbers and places_ stay in
        // step.
        if (!taken) continue;
        const Ref<ClientSoldier> soldier = taken->Get<ClientSoldier>();
        // The shift is for the eye alone; the record below keeps the place in the match. At a
        // widening of 1.25 a soldier 0.4 from the centre is shifted by 0.1 and so appears 0.5
        // away.
        soldier->StandOn(Object::Create("Place", &object()), (place - center).xy() * (widening - 1));
        Ser_Soldier own = record;
        own.ClientID = ClientID;
        own.KingdomID = KingdomID;
        // Numbers count up together with the entries of places_, and SortTeam relies on that to
        // find a soldier's place.
        own.SoldierID = TotalSizeInTeam++;
        own.PositionX = place.x;
        own.PositionY = place.y;
        own.PositionZ = 0;
        places_.push_back(place);
        soldier->Initialize(own, this);
        standsOnWall = soldier->StandsOnWall();
        // Wall archers and titans keep the look they came with.
        if (!standsOnWall && record.Race != SOLDIER_RACE::Titan) soldier->ChangeSkin(kingdom.GetSkin(record.JobClass));
        Soldiers.push_back(soldier);
    }
}

bool ClientTeamSoldier::IsMinions() const {
    return TeamBestJob == SOLDIER_CLASS::TreantMinion || TeamBestJob == SOLDIER_CLASS::NecromancerMinion ||
           TeamBestJob == SOLDIER_CLASS::BombShipMinion;
}

void ClientTeamSoldier::SetTeamID(int id) {
    TeamID = id;
    for (const Ref<ClientSoldier>& soldier : Soldiers) soldier->SetTeamID(id);
}

// ---- deploying ----

void ClientTeamSoldier::SetDeployState() {
    // A squad that is set to deploy again keeps the clock it has instead of taking a second one
    // from the pool.
    if (!clock_) {
        clock_ = Pool::Take("DeployClockController", &object())->Get<DeployClockController>();
        clock_->Initialize(GameManagerController::GetIsHome(ClientID));
        clock_->Display(!IsMinions());
    }
    clock_->transform().SetPosition(GetDeployObjectPosition());
    State = TEAM_STATE::DEPLOY;
    if (!standsOnWall)
        for (const Ref<ClientSoldier>& soldier : Soldiers) {
            soldier->SetDeployState();
            // Minions deploy unseen, with their clock hidden as well; other soldiers are shown
            // half faded until they arrive.
            soldier->GetSpineSkeleton().color.a = IsMinions() ? 0 : DEPLOYING_ALPHA;
        }
    if (const Ref<ClientKingdom> kingdom = GameManagerController::Instance->Client_GC->GetKingdom(ClientID))
        kingdom->GetMainCastle()->Queen->PlayOrderAnimation();
    // A titan does not wait for the clock: it is sent marching within this same call.
    if (TeamRace != SOLDIER_RACE::Titan) return;
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->TITAN_APPEAR, 1);
    SetMarchingState();
}

Vec3 ClientTeamSoldier::GetDeployObjectPosition() const {
    const Vec3 place = transform().Position();
    // With no soldiers there is no health bar to sit above, so the clock goes to the squad's own
    // place.
    if (Soldiers.empty()) return {place.xy(), CLOCK_Z};
    const float bar = Soldiers.front()->BarPlace().y;
    return {place.x, place.y + bar + (Soldiers.size() < 2 ? CLOCK_ABOVE_ONE : CLOCK_ABOVE_MANY), CLOCK_Z};
}

void ClientTeamSoldier::UpdateTeamDeploying(float updateTime) {
    // Deploying time does not run until the clock is ready. With a DeployTime of 2, half a second
    // after that shows a progress of 0.25.
    if (!clock_ || !clock_->IsReadyToRun()) return;
    deployingTime_ += updateTime;
    if (deployingTime_ <= DeployTime) return clock_->SetDeployClockProcess(deployingTime_ / DeployTime);
    SetMarchingState();
    for (const Ref<ClientSoldier>& soldier : Soldiers) soldier->OnDeployStateDone();
}

void ClientTeamSoldier::HideDisplayDeployClock(bool isAnim) {
    if (!clock_) return;
    // The callback holds its own reference, so the clock lives until it has been hidden and
    // returned to the pool. Clearing clock_ right away makes a second call do nothing.
    clock_->Hide([clock = Ref<Object>(&clock_->object())] { Pool::GiveBack(clock); }, isAnim);
    clock_ = nullptr;
}

// ---- marching and fighting ----

void ClientTeamSoldier::SetFightingState() {
    HideDisplayDeployClock(false);
    State = TEAM_STATE::FIGHTING;
    hasArrived_ = true;  // the other peer may have reported first
    for (const Ref<ClientSoldier>& soldier : Soldiers)
        if (!soldier->IBattleObjectIsDead()) soldier->SetFindState();
}

void ClientTeamSoldier::SetTarget(const BattleTarget& target, Vec3 targetPosition) {
    EnemyTarget = target;
    TargetPosition = targetPosition;
    Direction = (targetPosition - transform().Position()).Normalized();
    for (const Ref<ClientSoldier>& soldier : Soldiers) soldier->SetPlayAnimation(SOLDIER_ANIMATION_NAME::RUN, true);
}

// The squad dies with its last living soldier; UpdateKingdom sees the new State and removes it.
void ClientTeamSoldier::OnSoldierDeath() {
    if (!FirstAlive()) SetDeathState();
}

// CheckCanAttack compares TeamType with what an enemy can hit, so it must follow when the
// soldiers' own type changes. With nobody alive it stays as it was.
void ClientTeamSoldier::RefreshTeamType() {
    if (const Ref<ClientSoldier> soldier = FirstAlive()) TeamType = soldier->SoldierType;
}

void ClientTeamSoldier::UpdateTeamController(float updateTime) {
    // A lesson can freeze squads that are on the field, while those still deploying carry on.
    if (State != TEAM_STATE::DEPLOY && BattleLesson::Current && BattleLesson::Current->HoldsSquads()) return;
    if (hasArrived_) progress_.secondsSinceArrival += updateTime;
    if (State == TEAM_STATE::FIGHTING) progress_.secondsFighting += updateTime;
    // Deploying is handled before marching, so a squad whose State turns to MARCHING here takes
    // its first step in the same frame.
    if (State == TEAM_STATE::DEPLOY) UpdateTeamDeploying(updateTime);
    if (State == TEAM_STATE::MARCHING) UpdateTeamMarching(updateTime);
    for (size_t i = 0; i < Soldiers.size();) {
        // The local reference keeps the soldier alive after the erase below, so it can still be
        // buried. The index does not move then, because the next soldier has taken the place.
        const Ref<ClientSoldier> soldier = Soldiers[i];
        if (soldier && !soldier->IBattleObjectIsDead()) {
            soldier->UpdateSoldier(updateTime);
            ++i;
            continue;
        }
        Soldiers.erase(Soldiers.begin() + ptrdiff_t(i));
        if (soldier) Bury(*soldier);
    }
}

void ClientTeamSoldier::Bury(ClientSoldier& soldier) {
    // Noted first, while the soldier still belongs to the squad and stands where it fell.
    if (const Ref<ClientKingdom> kingdom = GameManagerController::Instance->Client_GC->GetKingdom(ClientID))
        kingdom->NoteFallen(soldier);
    soldier.LeaveSquad();
    soldier.PlayOnDeathAnim(true);
}

void ClientTeamSoldier::UpdateTeamMarching(float updateTime) {
    const auto stops = [](const Ref<ClientSoldier>& soldier) { return soldier->IsInStateNeedStopMarching(); };
    // One soldier that has to stop holds up the whole squad, which moves as a single object.
    if (std::ranges::any_of(Soldiers, stops)) return;
    Vec2 goal = TargetPosition.xy();  // of a wall, the part that the match has chosen
    // Another target may move, so its present place is read in each frame.
    if (EnemyTarget && !EnemyTarget.As<ClientWall>()) goal = EnemyTarget->Place();
    const Vec2 place = transform().Position().xy();
    const float distance = Distance(place, goal), step = GetTeamSpeed() * updateTime;
    // The step is turned into a share of the way: 0.1 of a distance of 2 is 0.05. Within 0.01 the
    // squad snaps to the goal, which also avoids dividing by zero, and a negative speed counts as
    // standing still.
    transform().SetPosition(distance > ARRIVED ? Lerp(place, goal, std::max(step, 0.0f) / distance) : goal);
}

void ClientTeamSoldier::SortTeam(float duration) {
    // Looks places up by soldier number, not by position in Soldiers, which shifts when someone
    // dies.
    for (const Ref<ClientSoldier>& soldier : Soldiers)
        if (!soldier->IBattleObjectIsDead())
            Tween::LocalMove(soldier->Ground(), places_[size_t(soldier->SoldierID)], duration).Ease(Ease::Linear);
}

// ---- level and end ----

void ClientTeamSoldier::Upgrade(const Ser_Soldier& upgradeData) {
    for (const Ref<ClientSoldier>& soldier : Soldiers)
        if (!soldier->IBattleObjectIsDead()) soldier->Upgrade(upgradeData);
}

void ClientTeamSoldier::Victory() {
    for (const Ref<ClientSoldier>& soldier : Soldiers) soldier->Victory();
}

void ClientTeamSoldier::Lose() {
    for (const Ref<ClientSoldier>& soldier : Soldiers) soldier->Lose();
}

void ClientTeamSoldier::HideTeamInTheEnd() {
    // The squad is moved far up instead of being destroyed, so references to it stay valid.
    transform().SetPosition(transform().Position() + Vec3{0, 1000, 0});
    HideDisplayDeployClock(false);
}

// Buries whoever is left, so they are noted as fallen and play their death. DestroyTeamImediate
// removes them without either.
void ClientTeamSoldier::DestroyTeam() {
    for (size_t i = Soldiers.size(); i-- > 0;) {
        const Ref<ClientSoldier> soldier = Soldiers[i];
        if (soldier) Bury(*soldier);
    }
    Soldiers.clear();
    // The clock was attached to this object when taken, so it is released to the pool before the
    // object is destroyed.
    HideDisplayDeployClock(false);
    DestroyVellGameObject();
}

void ClientTeamSoldier::DestroyTeamImediate() {
    for (size_t i = Soldiers.size(); i-- > 0;)
        if (const Ref<ClientSoldier> soldier = Soldiers[i]) soldier->DestroySoldier();
    Soldiers.clear();
    HideDisplayDeployClock(false);
    DestroyVellGameObject();
}

void ClientTeamSoldier::ImportNetworkData(const TeamJSONData& data) {
    const Vec3 flip = GameManagerController::GetFlipFromWorld();
    State = static_cast<TEAM_STATE>(data.State);
    // Positions arrive in hundredths, and x is turned to this player's view: 250 with a flip of -1
    // becomes -2.5.
    transform().SetPosition(
        {float(data.PositionX) / 100 * flip.x, float(data.PositionY) / 100, float(data.PositionZ) / 100});
    for (const std::optional<SoldierJSONData>& soldier : data.soldiers)
        if (soldier)
            if (const Ref<ClientSoldier> own = GetSoldierFromTeam(soldier->SoldierID)) own->ImportNetworkData(*soldier);
}

// ---- what others ask ----

Ser_TeamController ClientTeamSoldier::GetTeamProperties(std::vector<int>& hitPoints, std::vector<Vec3>& places) const {
    // Soldiers are given relative to this point. hitPoints and places are appended to in the same
    // order as record.Soldiers, so the caller should pass them empty if their indexes are to
    // match.
    const Vec3 place = transform().Position();
    Ser_TeamController record;
    record.ClientID = ClientID;
    record.KingdomID = KingdomID;
    record.TeamID = TeamID;
    record.DeployTime = DeployTime;
    record.PositionX = place.x;
    record.PositionY = place.y;
    record.targetTeamId = victim.teamID;
    record.targetSoldierId = victim.soldierID;
    for (const Ref<ClientSoldier>& soldier : Soldiers) {
        const Vec2 own = soldier->Place() - place.xy();
        Ser_Soldier& unit = record.Soldiers.emplace_back(soldier->Design_Data);
        unit.TeamID = TeamID;
        unit.PositionX = own.x;
        unit.PositionY = own.y;
        unit.PositionZ = 0;
        // Capped, so no soldier is reported with more than its maximum.
        hitPoints.push_back(std::min(soldier->GetCurrentHp(), soldier->MaxHp()));
        places.push_back(own);
    }
    return record;
}

Ref<ClientSoldier> ClientTeamSoldier::GetSoldierFromTeam(int soldierID) const {
    for (const Ref<ClientSoldier>& soldier : Soldiers)
        if (soldier && soldier->SoldierID == soldierID) return soldier;
    return nullptr;
}

Ref<ClientSoldier> ClientTeamSoldier::FirstAlive() const {
    for (const Ref<ClientSoldier>& soldier : Soldiers)
        if (soldier && !soldier->IBattleObjectIsDead()) return soldier;
    return nullptr;
}

bool ClientTeamSoldier::CheckCanAttack(std::span<const SOLDIER_TYPE> enemyAttackTypes) const {
    // Archers on the wall and squads that are deploying or dead cannot be chosen as targets,
    // whatever the enemy is able to hit.
    if (standsOnWall || State == TEAM_STATE::DEPLOY || State == TEAM_STATE::DEATH) return false;
    return std::ranges::find(enemyAttackTypes, TeamType) != enemyAttackTypes.end();
}

float ClientTeamSoldier::GetTeamSpeed() const {
    // The front soldier's speed counts for the squad. An empty squad gets 0 and stays where it is.
    return Soldiers.empty() ? 0 : Soldiers.front()->GetSpeed();
}

Vec2 ClientTeamSoldier::GetSizeBound() const {
    if (Soldiers.empty()) return {};
    const float bound = Soldiers.front()->Design_Data.BoundRange;
    // One soldier has no spread to measure, so the size comes from its bound alone: 0.4 gives a
    // square of 1. Two soldiers 1 apart side by side with the same bound give 1.96 by 0.96.
    if (Soldiers.size() == 1) return {2.5f * bound, 2.5f * bound};
    Vec2 low = Soldiers.front()->Place(), high = low;
    for (const Ref<ClientSoldier>& soldier : Soldiers) {
        const Vec2 place = soldier->Place();
        low = {std::min(low.x, place.x), std::min(low.y, place.y)};
        high = {std::max(high.x, place.x), std::max(high.y, place.y)};
    }
    return high - low + Vec2{2.4f, 2.4f} * bound;
}

Rect ClientTeamSoldier::GetTeamBound() const {
    const Vec2 size = GetSizeBound();
    // A single soldier is centred on its drawn body, a group on the squad's own position.
    const Vec2 center =
        Soldiers.size() == 1 ? Soldiers.front()->GetSpineSkeleton().Bounds().Center() : transform().Position().xy();
    return {center.x - size.x / 2, center.y - size.y / 2, size.x, size.y};
}

Vec2 ClientTeamSoldier::GetSoldierMeshRendererSize() const {
    const Ref<ClientSoldier> soldier = FirstAlive();
    if (!soldier) return {};
    const Rect drawn = soldier->GetSpineSkeleton().Bounds();
    return {drawn.width, drawn.height};
}

float ClientTeamSoldier::GetTeamRange() const {
    if (Soldiers.empty()) return 0;
    float radius = 0;
    // Measured from the squad's centre to its farthest soldier, then extended by the front
    // soldier's bound and range: 0.6 + 0.4 + 3 gives 4.
    for (const Ref<ClientSoldier>& soldier : Soldiers)
        radius = std::max(radius, Distance(soldier->Place(), transform().Position().xy()));
    return radius + Soldiers.front()->Design_Data.BoundRange + Soldiers.front()->Design_Data.Range;
}

std::string ClientTeamSoldier::GetTeamName() const {
    return DesignHelper::GetUnitName(TeamBestJob);
}
