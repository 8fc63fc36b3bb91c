// One unit of a squad in the host's battle, and the base of every unit kind (battle/units). It knows no view: each
// change that must be seen is told as a command.
//
// A kind overrides the steps in which it differs and calls the base's where it only adds; all that it can override
// stands in one list. Race and JobClass are set by the factory; a kind needs Initialize only for fields of its own.
#pragma once

#include <memory>
#include <vector>

#include "battle/net/Command.h"
#include "battle/sim/BattleField.h"
#include "battle/sim/BuffEffect.h"
#include "battle/sim/IServerBattleObject.h"
#include "battle/sim/VellPhysicsBody.h"
#include "foundation/OuterDelayMethodController.h"

class HostServerGameManager;
class Random;
class ServerKingdom;
class ServerTeamSoldier;
class ServerWall;

class ServerSoldier : public IServerBattleObject, public CustomPhysics::IPhysicsBody {
public:
    ServerSoldier();
    ~ServerSoldier() override;
    ServerSoldier(const ServerSoldier&) = delete;
    ServerSoldier& operator=(const ServerSoldier&) = delete;

    // ---- what the unit is and has ----

    std::string ClientID;
    int KingdomID = 0, TeamID = 0, SoldierID = 0;
    SOLDIER_RACE Race{};
    SOLDIER_CLASS JobClass{};
    ::SOLDIER_TYPE SoldierType{};
    ::TargetTypes TargetTypes;

    // Current values: the record's, with card upgrades and buffs.
    int Damage = 0, DamageArea = 0;
    float Speed = 0;
    float Range = 0;
    float AttackSpeed = 0;  // seconds of cool-down before a round
    float AttackTimeScale = 1;
    Vec2 BoundOffset;
    float BoundRange = 0;
    float AoeDamageRange = 0;
    Ser_Soldier Design_Data;

    std::vector<BuffEffect> BuffedList;
    CustomPhysics::VellPhysicsBody PhysicsBody;

    SOLDIER_STATE State() const { return state_; }
    void SetCurrentState(SOLDIER_STATE state);  // without a command
    int GetCurrentHP() const { return CurrentHp_; }
    void SetCurrentHp(int hp) { CurrentHp_ = hp; }
    int GetMaxHp() const { return Design_Data.Hp + Design_Data.CardUpgradeData.AddHitPoint; }
    IServerBattleObject* GetEnemyTarget() const { return EnemyTarget_; }
    ServerTeamSoldier& GetTeamSoldier() const { return *TeamController_; }
    float GetTimeToAttack() const { return TimeToAttack_; }

    // ---- what a kind can override ----

    virtual void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController);
    virtual void UpdateSoldier(float updateTime);  // one tick: buffs, attack timer, the state's step, push-back, death
    virtual void Upgrade(const Ser_Soldier& upgradeData);
    virtual bool StandsOnWall() const { return false; }  // nobody can hit it, and it dies with its wall

    // It arrives and marches.
    virtual void OnDeployCompleted() {}                               // may run more than once
    virtual void Resume(const SquadProgress&) {}                      // instead of the arrival, after a takeover
    virtual void UpdateSoldierMarching(float updateTime) {}           // the squad moves its marching units
    virtual bool IsInStateNeedStopMarching() const { return false; }  // halts the whole squad
    virtual bool NeverMarches() const { return false; }               // its squad fights from where it has arrived
    virtual bool MustFightAtOnce() const { return false; }            // ends the march of the whole squad

    // It looks for a target and goes there.
    virtual void StartFindEnemy(bool isSendToClient);
    virtual void UpdateSoldierFind(float updateTime);
    virtual IServerBattleObject* FindTargetEnemy() { return GetNearestEnemyTarget(); }
    virtual IServerBattleObject* GetNearestEnemyTarget();
    virtual Vec3 DetectEnemyPosition(const IServerBattleObject& enemy) const;  // where it aims: a wall has three points
    virtual bool MustDetour(const IServerBattleObject& enemy) const;           // a standing fence lies between
    virtual bool CheckIntoSoldierAttackRange(ServerSoldier& targetSoldier);

    // It attacks in rounds.
    virtual void ChangeFromFindToAttackState();
    virtual void HandleUpdateAttack(float updateTime) { UpdateSoldierAttack(updateTime); }
    virtual void UpdateSoldierAttack(float updateTime);
    virtual void Attack() { HitTarget(); }  // the moment of the hit; projectiles land later
    virtual bool CheckTargetIntoAreaRange(Vec3 droppedPosition, const IServerBattleObject& target) const;
    virtual void DoneAttackRound();
    virtual void OnLoseEnemyTarget();

    // It is hit and dies.
    virtual bool IsInCastSkillState() const { return false; }  // nobody chooses it as a target
    // May end this unit and empty its BuffedList: hold no reference into the list across it.
    virtual void Injure(int power, const Attacker& attacker);
    virtual void CheckDeathState();

    // ---- states ----

    void SetDeployTarget(int teamId, int soldierId) { TargetTeamId_ = teamId, TargetSoldierId_ = soldierId; }
    void StartDeploy() { SetCurrentState(SOLDIER_STATE::DEPLOY); }
    void StartMarching();
    void SettleDown();  // stands until it is told otherwise
    void SetDeath();    // whatever its hit points: the wall's archers, spells whose time is over
    void UpdateSoldierStand(float) {}
    void UpdateSoldierDeath(float) {}

    // ---- choosing a target (SoldierTargeting.cpp) ----

    // The first fitting unit of the own side near the point, not the nearest.
    ServerSoldier* FindTargetAlly(Vec3 position, float range) { return GetNearestAllyTarget(position, range); }
    ServerSoldier* GetNearestAllyTarget(Vec3 position, float range);
    // Strikes back at who has hit this unit, when in range.
    void ChangeTarget(std::string_view clientID, int teamID, int soldierID);
    void SetTeamTarget(IServerBattleObject* target) { EnemyTarget_ = target; }

    bool CheckCanAttackTargetTeam(const ServerTeamSoldier& targetTeam) const;
    // With a main target: whether this unit may be hit besides it.
    bool CheckCanAttackTargetSoldier(const ServerSoldier& targetSoldier, const IServerBattleObject* enemyTarget) const;
    bool CheckCanAttackSoldierType(::SOLDIER_TYPE enemyType) const;
    bool CheckCanAttack(const ::TargetTypes& enemyAttackTypes) const;

    static bool IsRangerType(SOLDIER_RACE race, SOLDIER_CLASS soldierClass);
    static bool IsMeleeType(SOLDIER_RACE race, SOLDIER_CLASS soldierClass) { return !IsRangerType(race, soldierClass); }
    bool GetIsRangerType() const { return IsRangerType(Race, JobClass); }
    bool GetIsMeleeType() const { return !GetIsRangerType(); }

    // ---- range and area tests; "dropped" is the point of impact ----

    bool CheckIntoAttackRange(IServerBattleObject* enemyTarget);
    bool CheckIntoPillarAttackRange(const ServerPillar& targetPillar) const;
    bool CheckTargetIntoAreaRangeRect(Vec3 droppedPosition, float rangeWidth, float rangeHeight,
                                      const IServerBattleObject& target) const;
    bool CheckPositionIntoAreaTarget(Vec3 droppedPosition, Vec3 targetPos, float range, float boundRange) const;
    bool CheckTargetIntoOneLine(Vec3 droppedPosition, IServerBattleObject& target) const;
    bool CheckIntoAreaRangeCustom(Vec3 droppedPosition, float range, const IServerBattleObject& target) const;
    // Where two lines in space meet; nothing when they are parallel or pass each other.
    static std::optional<Vec3> LineLineIntersection(Vec3 linePoint1, Vec3 lineVec1, Vec3 linePoint2, Vec3 lineVec2);
    // The field is seen at a slant: a range reaches less far up and down than along it.
    static constexpr float LANE_SHARE = 0.707106f;
    bool IsInLane(float targetY) const;  // for the range of this unit

    Vec3 GetNearestPillarWallPos(const ServerPillar& enemy) const;
    // A new random place beside the target on each call.
    Vec2 GetPillarOffsetPos(const ServerPillar& pillar);
    Vec2 GetSoldierOffsetPos(const ServerSoldier& target);

    // ---- hit points and buffs ----

    void AddHp(int healHP);
    // Dropped by the dead and by who holds one of its type.
    void AddBuff(const BuffEffect& buff, const BuffGiver& giver);
    void RemoveBuff(size_t index);
    bool IsHaveBuff(BUFF_EFFECT_TYPE buffType) const;
    void UpdateBuffToStates();

    // ---- places ----

    Vec3 GetPosition() const final;
    Vec3 GetLocalPosition() const final { return localPosition_; }
    void SetLocalPosition(Vec3 position) final;
    // Straight, never past the point.
    void UpdateSoldierToPosition(Vec3 desPos, float speed, float updateTime);

    // ---- IServerBattleObject, IPhysicsBody ----

    void IBattleObjectInjure(int power, const Attacker& attacker) final { Injure(power, attacker); }
    bool IBattleObjectIsDead() const final { return state_ == SOLDIER_STATE::DEATH; }
    Vec3 GetRotation() const final { return rotation_; }
    Vec2 GetBoundOffset() const final { return BoundOffset; }
    float GetBoundRange() const final { return BoundRange; }
    void SetPosition(Vec3) final {}  // follows the squad and the local position
    void SetRotation(Vec3 rotation) final { rotation_ = rotation; }
    void StartOvertimeBuff(int healthOvertime) final { CurrentHp_ += healthOvertime; }
    ::SOLDIER_TYPE GetSoldierType() const final { return SoldierType; }
    const ::TargetTypes& GetAttackTypes() const final { return TargetTypes; }
    const std::string& GetClientId() const final { return ClientID; }
    int GetIBattleObjectKingdomId() const final { return KingdomID; }
    int GetIBattleObjectPillarId() const final { return -1; }
    int GetIBattleObjectTeamId() const final { return TeamID; }
    int GetIBattleObjectSoldierId() const final { return SoldierID; }
    int GetIBattleObjectCurrentHP() const final { return CurrentHp_; }
    int GetIBattleObjectMaxHP() const final { return GetMaxHp(); }
    ServerSoldier* AsSoldier() final { return this; }

    Vec3 GetPhysicsBodyVelocity() const final;
    void SetPhysicsBodyVelocity(Vec3 velocity, SOLDIER_CLASS interactiveClass) final;
    void AddImpulsePhysicForce(Vec3 velocity) final { Velocity_ += velocity; }
    Vec3 GetPhysicsBodyPosition() const final { return GetPosition(); }
    // The collision pass against all other units; the battle step does without.
    void UpdateSoldierPhysicsBody();

    // ---- for the kinds and the mechanisms that they share ----

    HostServerGameManager& Host() const;
    Random& Chance() const;  // the match's own source
    bool IsHome() const;     // the side of the host's player, on the left
    ServerKingdom& FindMykingdom() const;
    ServerKingdom* FindEnemyKingdom() const;  // none before the second side has joined

    // Queues a command that begins with this unit's three ids.
    void Tell(COMMAND_ID id, std::initializer_list<Parameter> more = {}) const;
    void TellBuff(BUFF_EFFECT_TYPE type, const BuffGiver& giver) const;

    Attacker AsAttacker() const { return {true, Race, JobClass, ClientID, TeamID, SoldierID, -1}; }
    BuffGiver AsBuffGiver() const;
    // The plain hit of a round: Damage to the target, if it still lives.
    void HitTarget();

    // Every unit of the other side in squads that CheckCanAttackTargetTeam accepts, in order. The action may injure and
    // may add squads; a unit that dies of it can still come up. Who calls these includes HostServerGameManager.h.
    template <class Action>
    void ForEachEnemy(Action action);
    // Only those whose circle comes at least that near; for tests that most units fail.
    template <class Action>
    void ForEachEnemyNear(Vec3 center, float range, Action action);
    // Every castle and wall of the other side that stands.
    template <class Action>
    void ForEachEnemyPillar(Action action);

protected:
    BattleField& Field() const;
    void TellAttackState(const IServerBattleObject& target) const;  // CLIENT_SET_SOILDER_ATTACK_STATE
    void TellTarget(const IServerBattleObject& target) const;       // CLIENT_SET_SOLDIER_TARGET, with an enemy
    void TellTargetPoint() const;                                   // CLIENT_SET_SOLDIER_TARGET, without
    // Runs the action a moment from now, whatever has become of this unit. Units outlive it.
    template <class Action>
    void Later(float seconds, Action action) const {
        Delays().AddNewDelayMethod(std::move(action), seconds);
    }
    OuterDelayMethodController& Delays() const;

    bool HasLivingTarget() const { return EnemyTarget_ != nullptr && !EnemyTarget_->IBattleObjectIsDead(); }
    // Whether a projectile that was aimed at this object still finds it: it is the current target and lives.
    bool IsStillTarget(const IServerBattleObject* aimedAt) const {
        return aimedAt == EnemyTarget_ && HasLivingTarget();
    }

    // Parts of the search step, for kinds that search in their own way.
    void TakeDetour(const IServerBattleObject& enemy);  // sets and tells the next way point
    void TakeTarget(IServerBattleObject& enemy);        // heads for it, with a new random offset
    void EnterAttack(IServerBattleObject& enemy);       // it is in range
    void MoveToTarget(float updateTime);

    int CurrentHp_ = 0;
    float TimeToAttack_ = 0;  // runs up to AttackSpeed while waiting, beyond it in a round
    bool IsAttackOnce_ = false;
    bool Is_Hook_Attack_ = false;
    int CurrentNumBullet_ = 0;
    IServerBattleObject* EnemyTarget_ = nullptr;  // stays after its death
    Vec3 TargetPosition_;
    Vec2 EnemyOffsetPosition_;
    Vec3 Direction_;
    Vec3 Velocity_;
    Vec3 pushBackDes_;
    int TargetTeamId_ = -1, TargetSoldierId_ = -1;  // given with the deploy
    ServerTeamSoldier* TeamController_ = nullptr;

private:
    ServerSoldier* FindSoldierInSight(ServerKingdom& enemy) const;
    void UpdateEffectDragonElectricLight(size_t index, bool isForce);
    bool UpdateBuffs(float updateTime);  // true: disabled in this tick
    bool IsTargetDue(const IServerBattleObject& enemy);
    void TakeRecord(const Ser_Soldier& record);

    SOLDIER_STATE state_ = SOLDIER_STATE::STAND;
    const IServerBattleObject* aimedAt_ = nullptr;  // in the tick aimedIn_, and in so many before it
    uint32_t aimedIn_ = 0, ticksAimed_ = 0;
    Vec3 localPosition_, rotation_;
};
