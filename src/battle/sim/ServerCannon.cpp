/*
 * Runs the cannon as a small state machine: it looks for the nearest unit in reach, fires at it in
 * timed cycles, and goes back to looking when the target dies or is too far away at the end of a
 * cycle. UpdateCannon drives this with the tick; in the states STOP and DEATH it does nothing. A
 * shot does not hurt at once: a delayed call lets the ball land and deals the damage around that
 * spot. Changes of target are told to the views.
 */
#include "battle/sim/ServerCannon.h"

#include <cmath>

#include "battle/sim/HostServerGameManager.h"

ServerCannon::ServerCannon(HostServerGameManager& host, std::string clientID, Vec3 position, float attackSpeed)
    : ClientID(std::move(clientID)),
      AttackSpeed(attackSpeed),
      Position(position),
      host_(host),
      TimeToAttack_(attackSpeed) {}

void ServerCannon::Upgrade(int damage, float attackSpeed, float attackRadius, float explosionAOE) {
    Damage = damage;
    AttackSpeed = attackSpeed;
    AttackRadius = attackRadius;
    ExplosionAOE = explosionAOE;
}

void ServerCannon::UpdateCannon(float updateTime) {
    if (State == CANNON_STATE::ATTACK)
        UpdateAttack(updateTime);
    else if (State == CANNON_STATE::FINDING)
        UpdateFinding();
}

void ServerCannon::SetCannonFind() {
    EnemyTarget_ = nullptr;
    State = CANNON_STATE::FINDING;
    host_.Tell(COMMAND_ID::CLIENT_SET_CANNON_BALL_FINDING_STATE, {ClientID});
}

bool ServerCannon::IsInReach(const ServerSoldier& soldier) const {
    // Reach begins at the castle's edge, so its BoundRange is added to the radius. The own kingdom
    // must already be registered with the host, as the result is used without a check.
    const float castle = host_.GetKingdom(ClientID)->GetMainPillar().BoundRange;
    return std::fabs(soldier.GetPosition().x - Position.x) <= castle + AttackRadius + soldier.BoundRange;
}

void ServerCannon::UpdateFinding() {
    const ServerKingdom* const enemy = host_.GetOtherKingdom(ClientID);
    if (enemy == nullptr) return;
    // Means nothing until a target is set. SetCannonFind has cleared EnemyTarget_, so the first
    // unit in reach is taken at any distance.
    float nearest = 0;
    for (const ServerTeamSoldier* team : enemy->TeamSoldiers) {
        if (team->standsOnWall || team->TeamRace == SOLDIER_RACE::Spell || team->State() == TEAM_STATE::DEPLOY)
            continue;
        for (ServerSoldier* soldier : team->Soldiers) {
            if (soldier->IBattleObjectIsDead() || !IsInReach(*soldier)) continue;
            // Of equally near ones the last is taken.
            const float distance = std::fabs(soldier->GetPosition().x - Position.x);
            if (EnemyTarget_ != nullptr && distance > nearest) continue;
            EnemyTarget_ = soldier;
            nearest = distance;
        }
    }
    if (EnemyTarget_ == nullptr) return;
    State = CANNON_STATE::ATTACK;
    host_.Tell(COMMAND_ID::CLIENT_SET_CANNON_BALL_ATTACK_STATE,
               {ClientID, EnemyTarget_->ClientID, EnemyTarget_->TeamID, EnemyTarget_->SoldierID});
}

void ServerCannon::UpdateAttack(float updateTime) {
    // The pointer may outlast the squad's place in TeamSoldiers, because the kingdom keeps its
    // squads in allTeams_. Timer and shot flag are kept too, so a change of target grants no
    // second shot in the same cycle.
    if (EnemyTarget_->IBattleObjectIsDead()) return SetCannonFind();
    TimeToAttack_ += updateTime;
    // With AttackSpeed 2, TimeAttackDealDamage 0.3 and MaxTimeAttack 1, the shot falls at 2.3 and
    // the cycle ends at 3, where the timer returns to 0. The next shot comes 2.3 seconds after
    // that.
    if (TimeToAttack_ < AttackSpeed + TimeAttackDealDamage) return;
    if (!IsAttackOnce_) {
        IsAttackOnce_ = true;
        Attack();
        return;
    }
    if (TimeToAttack_ < AttackSpeed + MaxTimeAttack) return;
    TimeToAttack_ = 0;
    IsAttackOnce_ = false;
    // Distance is checked only here, so a target that walks away in mid-cycle is still fired at.
    if (Distance(EnemyTarget_->GetPosition(), Position) > AttackRadius + EnemyTarget_->BoundRange) SetCannonFind();
}

void ServerCannon::Attack() {
    const Vec3 position = EnemyTarget_->GetPosition();
    const SOLDIER_TYPE type = EnemyTarget_->SoldierType;
    const float flight = Distance(position, Position) <= DISTANCE_TO_SHOT_CANNON_BALL ? 0.12f : 0.25f;
    // Place and type are copied: the ball lands where the target stood when the shot was fired,
    // even if it has moved or died since. The call holds this cannon, which must still exist when
    // it runs.
    host_.Services().delays.AddNewDelayMethod([this, position, type] { CannonBallDropped(position, type); }, flight);
}

void ServerCannon::CannonBallDropped(Vec3 position, SOLDIER_TYPE targetType) {
    const ServerKingdom* const enemy = host_.GetOtherKingdom(ClientID);
    if (enemy == nullptr) return;
    Attacker cannon;
    cannon.pillarID = 0;
    int hits = 0;
    // Loops by index stay valid should a hit cause squads to be added to the list.
    for (size_t t = 0; t < enemy->TeamSoldiers.size(); ++t) {
        const ServerTeamSoldier& team = *enemy->TeamSoldiers[t];
        if (team.standsOnWall || team.State() == TEAM_STATE::DEATH || team.State() == TEAM_STATE::DEPLOY) continue;
        for (size_t s = 0; s < team.Soldiers.size(); ++s) {
            ServerSoldier& soldier = *team.Soldiers[s];
            const bool isAimedAt = soldier.SoldierType == targetType && !soldier.IBattleObjectIsDead();
            // Living units of the type aimed at can be hit, and units of type TOWER whatever the
            // type was.
            if (!isAimedAt && soldier.SoldierType != SOLDIER_TYPE::TOWER) continue;
            const Vec3 place = soldier.GetPosition();
            if (Distance(place, position) > ExplosionAOE + soldier.BoundRange || !IsInReach(soldier)) continue;
            // A second, narrower limit across the field: with AttackRadius 3.5 and BoundRange 0.5,
            // units 1.41 or more away in y are spared.
            if (std::fabs(place.y - position.y) >= (AttackRadius + soldier.BoundRange) * 0.353553f) continue;
            soldier.Injure(Damage, cannon);
            // Counting starts at 1 here, so a MaxTargets of 0 never matches and sets no limit.
            if (++hits == MaxTargets) return;
        }
    }
}

void ServerCannon::AttackToPosition(Vec3 position, const std::string& targetClientId) {
    // Only tells the views; no damage is dealt here.
    host_.Tell(COMMAND_ID::CLIENT_SET_ATTACK_SPELL_CANNON_BALL,
               {ClientID, targetClientId, position.x, position.y, position.z});
}
