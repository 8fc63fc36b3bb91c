/*
 * Runs a single unit of a squad, tick by tick, through marching, standing, searching, attacking
 * and death. UpdateSoldier lets the buffs act first, then charges the attack timer, runs the step
 * of the current state, and ends with the push and the check for death. The search picks an enemy
 * afresh and attacks, detours round the fence or walks on; the attack step falls back to the
 * search when its target is lost. Blows and buffs come in from outside through Injure and AddBuff.
 * The clients learn of changes through Tell, and the kingdom's target list is marked stale when a
 * state or local position changes.
 */
#include "battle/sim/ServerSoldier.h"

#include <array>
#include <cassert>
#include <cmath>

#include "battle/sim/HostServerGameManager.h"
#include "design/SoldierData.h"
#include "engine/core/Log.h"
#include "engine/core/Text.h"
#include "foundation/PreDefinePosition.h"

using CustomPhysics::PHYSICS_BODY_TYPE;

ServerSoldier::ServerSoldier() = default;
ServerSoldier::~ServerSoldier() = default;

// ---- set-up ----

void ServerSoldier::Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) {
    // Comes first: the position, the kingdom and the host are all reached through the squad.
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

// Applies the card's additions to the bare record, without buffs. AttackSpeed is a time between
// attacks, so the card lowers it; AddRange counts in hundredths, so 50 adds 0.5 to the range.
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
    // Only the time scale is reset here. Damage, DamageArea and Speed are added to, so the caller
    // must first set them back to their unbuffed values, or buffs would pile up with each call.
    soldier.AttackTimeScale = 1;
    for (const BuffEffect& buff : soldier.BuffedList) {
        const float attackShare = buff.AttackBonusPercent / 100;
        // The share is rounded down: 0.25 of a MinDamage of 45 is 11.25 and adds 11. Several buffs
        // add up and do not multiply, since each takes its share of the record.
        soldier.Damage += buff.AttackBonus + int(std::floor(attackShare * float(record.MinDamage)));
        soldier.DamageArea += buff.AttackBonus + int(std::floor(attackShare * float(record.Area_Damage)));
        soldier.Speed += buff.SpeedBonus + buff.SpeedBonusPercent / 100 * record.Speed;
        soldier.AttackTimeScale += buff.AttackSpeedBonus + buff.AttackSpeedBonusPercent / 100;
    }
}

void ServerSoldier::Upgrade(const Ser_Soldier& upgradeData) {
    // Read before the record changes, to keep the share of hit points: 50 of 200 become 62 of 250,
    // from 62.5.
    const int oldMaximum = GetMaxHp();
    TakeRecord(upgradeData);
    Design_Data = upgradeData;
    AddBuffs(*this);  // a new level thaws nobody
    // Halves go to the even neighbour.
    if (oldMaximum > 0) CurrentHp_ = int(std::nearbyint(float(CurrentHp_) / float(oldMaximum) * float(GetMaxHp())));
}

// ---- one tick ----

void ServerSoldier::UpdateSoldier(float updateTime) {
    // A burn in here can kill the unit; the switch below then runs the step for DEATH in this same
    // tick.
    const bool isDisabled = UpdateBuffs(updateTime);
    // Charges up to AttackSpeed, which means ready. With an AttackSpeed of 2 and a time scale of
    // 0.5 this takes 4 seconds. In ATTACK the attack step moves the timer itself, beyond this
    // limit.
    if (!isDisabled && state_ != SOLDIER_STATE::DEPLOY && state_ != SOLDIER_STATE::ATTACK)
        TimeToAttack_ = std::min(AttackSpeed, TimeToAttack_ + AttackTimeScale * updateTime);

    switch (state_) {
        case SOLDIER_STATE::MARCHING: UpdateSoldierMarching(updateTime); break;
        case SOLDIER_STATE::STAND: UpdateSoldierStand(updateTime); break;
        case SOLDIER_STATE::DEPLOY: break;
        // Being disabled holds back the search and the attack; the unit keeps its state and goes
        // on from there afterwards.
        case SOLDIER_STATE::FIND:
            if (!isDisabled) UpdateSoldierFind(updateTime);
            break;
        case SOLDIER_STATE::ATTACK:
            if (!isDisabled) HandleUpdateAttack(updateTime);
            break;
        case SOLDIER_STATE::DEATH: UpdateSoldierDeath(updateTime); break;
    }
    // The push disables the unit, so the search step does not pull it the other way in the same
    // tick.
    if (IsHaveBuff(BUFF_EFFECT_TYPE::DEBUFF_PUSH_BACK)) UpdateSoldierToPosition(pushBackDes_, PUSHED_SPEED, updateTime);
    // Catches hit points that ran out by another way than Injure, which checks for itself.
    CheckDeathState();
}

bool ServerSoldier::UpdateBuffs(float updateTime) {
    bool isDisabled = false;
    // A burn can end the unit and empty the list.
    for (size_t i = 0; i < BuffedList.size();) {
        // A finished buff goes before it can act, so it no longer disables in this tick. The index
        // stays, because the next buff moves into the gap.
        if (BuffedList[i].IsCompleteBuff()) {
            RemoveBuff(i);
            continue;
        }
        BuffEffect& buff = BuffedList[i];
        buff.UpdateBuffEffect(updateTime);
        switch (buff.Buff_Type) {
            case BUFF_EFFECT_TYPE::DEBUFF_STUNNING:
                isDisabled = true;
                // Burns when the cooldown has run out, then waits. With a unit of 1 and ticks of
                // 0.25, four ticks count down and the fifth burns again.
                if (buff.DruidCurrentCooldown <= 0) {
                    buff.DruidCurrentCooldown = buff.DruidBurningDurationUnit;
                    // The buff must not be touched after this: a deadly burn clears the list that
                    // it lives in.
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

// The timer starts a swing at AttackSpeed. With AttackSpeed 2, AttackDealDamageFrameIndex 1,
// AttackFrames 2 and a time scale of 1, the blow falls at 3 and the round ends at 4. The timer
// then returns to 0 and has to climb through the whole pause before the next swing.
void ServerSoldier::UpdateSoldierAttack(float updateTime) {
    const float hit = AttackSpeed + Design_Data.AttackDealDamageFrameIndex;
    const float end = AttackSpeed + Design_Data.AttackFrames * AttackTimeScale;

    // If the target dies before the swing has begun, the unit searches again at once. During the
    // swing it waits for the end of the round, and no further Attack is made.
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
    // The timer stays beyond the hit point for several ticks; the flag keeps it to one Attack per
    // round.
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
        // A unit that has left ATTACK in the meantime only forgets its target and is not sent back
        // to the search.
        if (state_ == SOLDIER_STATE::ATTACK) OnLoseEnemyTarget();
    } else if (!CheckIntoAttackRange(EnemyTarget_)) {
        // The target lives but has moved out of range, so it has to be followed or replaced.
        OnLoseEnemyTarget();
    }
}

void ServerSoldier::HitTarget() {
    // Asked again at the moment of the blow: a target that is gone by now takes no damage.
    if (HasLivingTarget()) EnemyTarget_->IBattleObjectInjure(Damage, AsAttacker());
}

void ServerSoldier::DoneAttackRound() {
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_DONE_ATTACK);
}

void ServerSoldier::ChangeFromFindToAttackState() {
    // The timer is left alone, so the charge gathered during the search counts: a fully charged
    // unit begins its swing at once.
    IsAttackOnce_ = false;
    SetCurrentState(SOLDIER_STATE::ATTACK);
}

// A projectile can land after its shooter's death.
void ServerSoldier::OnLoseEnemyTarget() {
    if (state_ == SOLDIER_STATE::DEATH) return;
    IsAttackOnce_ = false;
    // The charge is lost as well: the next target is first hit after a whole AttackSpeed and the
    // way to the hit point.
    TimeToAttack_ = 0;
    EnemyTarget_ = nullptr;
    // The old goal would otherwise still draw the unit on; its own place makes it stay until the
    // search finds something.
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
    // Set before the lightning is passed on: from here Injure and AddBuff turn this unit away, so
    // the list cannot grow during the loop.
    SetCurrentState(SOLDIER_STATE::DEATH);
    // The dragon's lightning leaves a dying unit at once.
    for (size_t i = 0; i < BuffedList.size(); ++i)
        if (BuffedList[i].Buff_Type == BUFF_EFFECT_TYPE::DRAGON_ELECTRIC_LIGHT)
            UpdateEffectDragonElectricLight(i, true);
    // Must follow the loop, because it clears the buffs that the loop reads.
    SetDeath();
}

void ServerSoldier::SetDeath() {
    // Set here too, since the fall of the wall calls this without going through CheckDeathState.
    SetCurrentState(SOLDIER_STATE::DEATH);
    BuffedList.clear();
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_DEATH_STATE);
    TeamController_->OnSoldierDeath();
}

void ServerSoldier::SetCurrentState(SOLDIER_STATE state) {
    state_ = state;
    // With no remembered target, IsTargetDue starts counting anew and the next aim is told at
    // once.
    aimedAt_ = nullptr;  // the views hear of the state, and forget the target
    FindMykingdom().TargetsChanged();
}

// ---- the search step ----

void ServerSoldier::UpdateSoldierFind(float updateTime) {
    // Nothing is kept from the last tick: a nearer or better enemy can take over at any time. If
    // none is found the unit does not move.
    EnemyTarget_ = nullptr;
    IServerBattleObject* const enemy = FindTargetEnemy();
    if (enemy == nullptr || enemy->IBattleObjectIsDead()) return;
    // Range is asked first, so an enemy within reach is attacked even across the fence.
    if (CheckIntoAttackRange(enemy))
        EnterAttack(*enemy);
    else if (MustDetour(*enemy))
        TakeDetour(*enemy);
    else
        TakeTarget(*enemy);
    // After a detour EnemyTarget_ is null and the step leads to the way point, otherwise to the
    // enemy.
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
    // Flying units pass over the fence.
    if (SoldierType == SOLDIER_TYPE::AIR) return false;
    const Vec3 position = GetPosition();
    // On its way to the wall a ground unit with x from -4.2 to 4.2 goes straight on; at x 5 the
    // line is checked against the fence.
    if (enemy.IsWall() && std::fabs(position.x) <= 4.2f) return false;
    return Field().CheckLineIntersectWithFence(position.xy(), DetectEnemyPosition(enemy).xy());
}

// Leads round the fence in two legs: first to the height of the lane, then along it to the side
// where the enemy is. With the lane at y 2, a unit at (1, 0) and an enemy to the right, the way
// point is (1.05, 2). From y 1.97 the unit counts as on the lane and heads sideways, keeping its
// y.
void ServerSoldier::TakeDetour(const IServerBattleObject& enemy) {
    const Vec3 position = GetPosition();
    const float lane = TeamController_->GetYLineForPosition(position);
    const float side = FindMykingdom().SideOf(DetectEnemyPosition(enemy).x - position.x);
    const bool isOnLane = std::fabs(position.y - lane) < 0.05f;
    const Vec3 wayPoint = isOnLane ? Vec3(side * -PRE_DEFINE_POSITION::BLUE_CANNON_POS_X, position.y)
                                   : Vec3(position.x + 0.05f * side, lane);
    // The clients know this point already. EnemyTarget_ needs no reset here, as the search has
    // cleared it.
    if (wayPoint.xy() == TargetPosition_.xy()) return;
    TargetPosition_ = wayPoint;
    EnemyTarget_ = nullptr;
    TellTargetPoint();
}

void ServerSoldier::TakeTarget(IServerBattleObject& enemy) {
    EnemyTarget_ = &enemy;
    TargetPosition_ = DetectEnemyPosition(enemy);
    ServerSoldier* const soldier = enemy.AsSoldier();
    // What is not a unit is taken to be a structure, so an enemy must be one of the two.
    EnemyOffsetPosition_ = soldier != nullptr ? GetSoldierOffsetPos(*soldier) : GetPillarOffsetPos(*enemy.AsPillar());
    if (IsTargetDue(enemy)) TellTarget(enemy);
}

// Views follow an enemy by themselves, but not the offset that is drawn anew in each tick.
bool ServerSoldier::IsTargetDue(const IServerBattleObject& enemy) {
    constexpr uint32_t TICKS_BETWEEN = 6;
    const uint32_t tick = Host().Services().KeyFrameIndex;
    // Holds only for the same enemy in consecutive ticks; a gap of one tick starts over. An enemy
    // aimed at from tick 100 on is told in 100, 106 and 112, a new one in 103 at once.
    const bool goesOn = aimedAt_ == &enemy && aimedIn_ + 1 == tick;
    ticksAimed_ = goesOn ? ticksAimed_ + 1 : 0;
    aimedAt_ = &enemy;
    aimedIn_ = tick;
    return ticksAimed_ % TICKS_BETWEEN == 0;
}

void ServerSoldier::MoveToTarget(float updateTime) {
    // The enemy's place is asked anew, so the unit follows one that moves; the offset keeps it
    // beside that place.
    const Vec3 destination =
        EnemyTarget_ != nullptr ? DetectEnemyPosition(*EnemyTarget_) + Vec3(EnemyOffsetPosition_) : TargetPosition_;
    UpdateSoldierToPosition(destination, Speed, updateTime);
}

void ServerSoldier::UpdateSoldierToPosition(Vec3 desPos, float speed, float updateTime) {
    const Vec3 position = GetPosition();
    const float distance = Distance(desPos, position);
    // Also keeps the division below from meeting a distance of 0.
    if (distance <= 0.01f) return;
    // Speed 0 gives the fraction 0: the unit stands.
    SetLocalPosition(Lerp(position, desPos, updateTime / (distance / speed)) - TeamController_->Position());
}

// The stored position is relative to the squad, so a squad that moves carries its units along.
// Whoever has a world position must subtract the squad's before storing it.
Vec3 ServerSoldier::GetPosition() const {
    const Vec3 anchor = TeamController_->Position();
    return {anchor.x + localPosition_.x, anchor.y + localPosition_.y, 0};
}

void ServerSoldier::SetLocalPosition(Vec3 position) {
    localPosition_ = position;
    // The kingdom's packed target list holds copies of positions, and would go on showing the old
    // place.
    FindMykingdom().TargetsChanged();
}

// ---- damage and buffs ----

void ServerSoldier::Injure(int power, const Attacker& attacker) {
    // The second test covers a unit that has no hit points left but is not in DEATH yet: it must
    // not be hit, or counted as killed, twice.
    if (state_ == SOLDIER_STATE::DEATH || CurrentHp_ < 1) return;
    // Stops at 0, while the clients get the full power: 30 hit points and a blow of 50 are told as
    // 50, with 0 left.
    CurrentHp_ = std::max(0, CurrentHp_ - power);
    const int maxHp = GetMaxHp();
    if (CurrentHp_ > maxHp) Log::Error("unit: currentHp > maxhp");
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_INJURE_STATE,
         {power, attacker.isSoldier, attacker.race, attacker.soldierClass, attacker.pillarID, CurrentHp_, maxHp});
    // A unit without a target turns on whoever hit it; one that has a target keeps it.
    if (EnemyTarget_ == nullptr && (state_ == SOLDIER_STATE::FIND || state_ == SOLDIER_STATE::MARCHING))
        ChangeTarget(attacker.clientID, attacker.teamID, attacker.soldierID);
    CheckDeathState();
    // A burn or a spark that jumped over counts as a blow of its victim's own side.
    if (CurrentHp_ == 0 && attacker.clientID != ClientID)
        Host().Tell(COMMAND_ID::CLIENT_STATISTICS_KILL_SOLDIER,
                    {attacker.clientID, attacker.teamID, attacker.soldierID, attacker.pillarID});
}

void ServerSoldier::AddHp(int healHP) {
    // Healing beyond the maximum is lost: 90 of 100 and 30 more give 100.
    CurrentHp_ = std::clamp(CurrentHp_ + healHP, 0, GetMaxHp());
}

bool ServerSoldier::IsHaveBuff(BUFF_EFFECT_TYPE buffType) const {
    for (const BuffEffect& buff : BuffedList)
        if (buff.Buff_Type == buffType) return true;
    return false;
}

void ServerSoldier::AddBuff(const BuffEffect& buff, const BuffGiver& giver) {
    // One buff of each type at a time: a second is dropped and does not lengthen the first.
    if (state_ == SOLDIER_STATE::DEATH || IsHaveBuff(buff.Buff_Type)) return;
    TellBuff(buff.Buff_Type, giver);
    // Copied before the list changes, so nothing below depends on where the buff is stored.
    const BUFF_EFFECT_TYPE type = buff.Buff_Type;
    const Vec3 pushBackPos = buff.PushBackPos;
    BuffedList.push_back(buff);
    UpdateBuffToStates();
    switch (type) {
        case BUFF_EFFECT_TYPE::DEBUFF_PUSH_BACK:
            pushBackDes_ = pushBackPos;
            Tell(COMMAND_ID::CLIENT_SET_POSITION_PUSH_BACK, {pushBackPos.x, pushBackPos.y, pushBackPos.z});
            // The unit goes to FIND with its target and charge gone, and stays disabled there
            // until the push is over.
            OnLoseEnemyTarget();
            break;
        case BUFF_EFFECT_TYPE::DEBUFF_STUNNING:
        case BUFF_EFFECT_TYPE::DEBUFF_BEAST_STUNNING:
        case BUFF_EFFECT_TYPE::DEBUFF_TITAN_STUNNING:
            // An interrupted round starts again after the stun.
            if (TimeToAttack_ >= AttackSpeed) {
                // Back to the start of the swing: with AttackSpeed 2, a timer at 2.7 returns to 2.
                // A charge below AttackSpeed is kept.
                TimeToAttack_ = AttackSpeed;
                IsAttackOnce_ = false;
            }
            break;
        default: break;
    }
}

void ServerSoldier::RemoveBuff(size_t index) {
    assert(index < BuffedList.size());
    // Kept for the message, since the entry is gone after the erase.
    const BUFF_EFFECT_TYPE type = BuffedList[index].Buff_Type;
    BuffedList.erase(BuffedList.begin() + ptrdiff_t(index));
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_REMOVE_BUFF_EFFECT, {type});
    UpdateBuffToStates();
}

// Builds the values anew from the record instead of subtracting what a buff had added, so rounding
// leaves nothing behind. AttackSpeed and Range are left out because AddBuffs does not change them.
void ServerSoldier::UpdateBuffToStates() {
    Damage = Design_Data.MinDamage + Design_Data.CardUpgradeData.AddDamage;
    DamageArea = Design_Data.Area_Damage + Design_Data.CardUpgradeData.AddAreaDamage;
    Speed = Design_Data.Speed;  // the views do the same
    AddBuffs(*this);
}

// Passes the lightning from this unit to one ally nearby. A link jumps once, and the chain ends
// when its count reaches DragonMaxAoeTargets: with 3, the links counted 0, 1 and 2 jump and link 3
// does not.
void ServerSoldier::UpdateEffectDragonElectricLight(size_t index, bool isForce) {
    BuffEffect& link = BuffedList[index];
    if (link.IsDragonAttackAoeDone || link.DragonCurrentAoeTargets >= link.DragonMaxAoeTargets) return;
    // With a total of 3 and a delay of 0.5 the jump waits until the current duration is down to
    // 2.5. A dying unit forces it, as its buffs are about to be cleared.
    if (!isForce && link.DragonCurrentDuration > link.DragonTotalDuration - link.DragonChainDelay) return;
    ServerSoldier* const next = FindTargetAlly(link.DragonBurningPos, link.DragonBurningRange);
    // The link is not marked as done, so it can try again in a later tick.
    if (next == nullptr) return;
    link.IsDragonAttackAoeDone = true;

    // Both shares are of the same base damage, which is handed on unchanged: 100 gives 50 for the
    // first jump and 30 for each later one.
    const float share = link.DragonCurrentAoeTargets < 1 ? 0.5f : 0.3f;
    const int damage = int(link.DragonCurrentAttackDamage * share);
    // The pointers stay good during the delay because the kingdom keeps dead units until the
    // battle ends. If the next unit has died by then, Injure does nothing.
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
    // Names this unit as the source of the jump in the message to the clients; an id that is not a
    // number becomes -1.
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
    // Host, field, random numbers and delays are all reached from here, so none of them can be
    // used before Initialize has set the squad.
    return TeamController_->Kingdom();
}

// Takes the first kingdom in the host's list that is not its own; null when there is no other.
ServerKingdom* ServerSoldier::FindEnemyKingdom() const {
    const ServerKingdom* const own = &FindMykingdom();
    for (const std::unique_ptr<ServerKingdom>& kingdom : own->Host().ServerKingdoms)
        if (kingdom.get() != own) return kingdom.get();
    return nullptr;
}

BuffGiver ServerSoldier::AsBuffGiver() const {
    return {Race, JobClass, Design_Data.Level, Design_Data.CardUpgradeData.Level};
}

// Puts the unit's three ids in front of the given values, so up to 13 may follow. The zeros only
// fill the array: 8 values are sent as 11 parameters.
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
    // Here the pillar id comes before the team and soldier ids, while TellTarget sends it last;
    // the order is part of the message.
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
    // Uses the same command and length as TellTarget; the four -1 stand where the enemy's ids
    // would be.
    Tell(COMMAND_ID::CLIENT_SET_SOLDIER_TARGET, {TargetPosition_.x, TargetPosition_.y, 0, 0, -1, -1, -1, -1});
}

// ---- the body ----

Vec3 ServerSoldier::GetPhysicsBodyVelocity() const {
    // A marching unit moves with its squad, so its velocity is the squad's and not its own.
    if (state_ != SOLDIER_STATE::MARCHING) return Velocity_;
    return TeamController_->GetDirection() * TeamController_->GetTeamSpeed();
}

void ServerSoldier::SetPhysicsBodyVelocity(Vec3 velocity, SOLDIER_CLASS interactiveClass) {
    // A collision may shove a unit that is after another unit, or any pair with a Giant in it.
    // Others, such as those after a structure, keep their velocity. UpdateSoldierPhysicsBody
    // selects its pairs by the same rule.
    const bool hasUnitTarget = EnemyTarget_ != nullptr && EnemyTarget_->GetIBattleObjectPillarId() < 0;
    if (JobClass == SOLDIER_CLASS::Giant || interactiveClass == SOLDIER_CLASS::Giant || hasUnitTarget)
        Velocity_ = velocity;
}

void ServerSoldier::UpdateSoldierPhysicsBody() {
    if (StandsOnWall()) return;
    const bool hasUnitTarget = EnemyTarget_ != nullptr && EnemyTarget_->GetIBattleObjectPillarId() < 0;
    const bool isAir = SoldierType == SOLDIER_TYPE::AIR;
    // Both sides are gone through, so units collide with their own side as well as with the enemy.
    for (const std::unique_ptr<ServerKingdom>& kingdom : Host().ServerKingdoms)
        for (const ServerTeamSoldier* team : kingdom->TeamSoldiers) {
            // Whole squads are ruled out before their units are looked at. Fliers meet only
            // fliers, and ground units only ground units.
            if (team->standsOnWall || team->State() == TEAM_STATE::DEATH || team->State() == TEAM_STATE::DEPLOY ||
                (team->TeamType == SOLDIER_TYPE::AIR) != isAir)
                continue;
            for (ServerSoldier* other : team->Soldiers) {
                if (other == this || other->state_ == SOLDIER_STATE::DEPLOY || other->state_ == SOLDIER_STATE::DEATH)
                    continue;
                if (hasUnitTarget || JobClass == SOLDIER_CLASS::Giant || other->JobClass == SOLDIER_CLASS::Giant)
                    PhysicsBody.UpdatePhysics(other->PhysicsBody);
            }
        }
}
