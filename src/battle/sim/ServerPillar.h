// Castle and wall. They only stand and take hits; the wall's two archers and the cannon do the shooting.
#pragma once

#include <string>

#include "battle/sim/IServerBattleObject.h"
#include "battle/sim/VellPhysicsBody.h"
#include "design/Ser_Pillar.h"

class HostServerGameManager;

// Shared state and behaviour of both structures. The constructor only ties the object to its host;
// Initialize has to fill it before it can take hits, since MaxHp and the current hit points begin
// at 0.
class ServerPillar : public IServerBattleObject {
public:
    explicit ServerPillar(HostServerGameManager& host) : host_(host) {}

    std::string ClientID;
    int KingdomID = 0;
    int PillarID = 0;  // 0 the castle, 1 the wall
    // The record applied last: Initialize sets it, Upgrade replaces it.
    Ser_Pillar Design_Data;
    Vec3 Position;
    // Worked out once in Initialize; SetPosition does not move them, nor the PhysicsBody.
    Vec3 PositionUp, PositionDown;  // the wall's ends
    Vec2 BoundOffset;
    float BoundRange = 0;
    PILLAR_STATE State{};
    bool IsMainPillar = false;
    int MaxHp = 0;
    int AttackPower = 0;
    float Range = 0;
    int UpgradePointReward = 0;
    ::TargetTypes TargetTypes;
    CustomPhysics::VellPhysicsBody PhysicsBody;

    virtual void Initialize(const Ser_Pillar& pillarData);
    void Injure(int power, const Attacker& attacker);
    // Does not check whether the structure is down already: a second call would report the fall
    // again. Injure guards against that by the State.
    void Fall(std::string_view attackerID);
    virtual void Upgrade(int level, int playerLevel) = 0;
    void SetPillarProperties(PILLAR_STATE state, int currentHP, float attackLimitTime, float attackTime);
    int GetCurrentHp() const { return CurrentHp_; }
    int GetMaxHp() const { return MaxHp; }
    bool IsInjured() const { return CurrentHp_ < MaxHp; }
    float GetAttackLimitTime() const { return AttackLimitTime_; }
    float GetAttackTime() const { return AttackTime_; }

    void IBattleObjectInjure(int power, const Attacker& attacker) final { Injure(power, attacker); }
    // Goes by State, not by hit points, so a structure set to DEATH directly counts as dead as
    // well.
    bool IBattleObjectIsDead() const final { return State == PILLAR_STATE::DEATH; }
    // Flattened to z 0, while GetLocalPosition keeps the z that was set.
    Vec3 GetPosition() const final { return {Position.x, Position.y, 0}; }
    Vec3 GetLocalPosition() const final { return Position; }
    Vec3 GetRotation() const final { return rotation_; }
    Vec2 GetBoundOffset() const final { return BoundOffset; }
    float GetBoundRange() const final { return BoundRange; }
    void SetPosition(Vec3 position) final { Position = position; }
    void SetLocalPosition(Vec3 position) final { Position = position; }
    void SetRotation(Vec3 rotation) final { rotation_ = rotation; }
    // Structures take no overtime buffs, so the call is accepted and does nothing.
    void StartOvertimeBuff(int) final {}
    SOLDIER_TYPE GetSoldierType() const final { return SOLDIER_TYPE::TOWER; }
    const ::TargetTypes& GetAttackTypes() const final { return TargetTypes; }
    const std::string& GetClientId() const final { return ClientID; }
    int GetIBattleObjectKingdomId() const final { return KingdomID; }
    // 0 or above here. Units' code takes a negative pillar id as the sign of a unit, so this must
    // not be negative for a structure.
    int GetIBattleObjectPillarId() const final { return PillarID; }
    // A structure belongs to no squad: -1 here and in the soldier id tells the clients so.
    int GetIBattleObjectTeamId() const final { return -1; }
    int GetIBattleObjectSoldierId() const final { return -1; }
    int GetIBattleObjectCurrentHP() const final { return CurrentHp_; }
    int GetIBattleObjectMaxHP() const final { return MaxHp; }
    ServerPillar* AsPillar() final { return this; }

protected:
    // Runs when State is DEATH already and the clients know of the fall. The castle keeps this
    // empty version.
    virtual void Death() {}  // before the attacker's side scores
    // The same share of the new maximum.
    void TakeNewMaximum(int maxHp);

    HostServerGameManager& host_;
    int CurrentHp_ = 0;  // below 0 after a killing hit
    // Both start at 2 in Initialize; this class only stores them and hands them out.
    float AttackLimitTime_ = 0, AttackTime_ = 0;

private:
    Vec3 rotation_;
};

class ServerCastle : public ServerPillar {
public:
    using ServerPillar::ServerPillar;
    void Upgrade(int level, int playerLevel) override;
};

// Differs from the castle in its box-shaped body, in taking a new reward with each upgrade, and in
// what its death brings about.
class ServerWall : public ServerPillar {
public:
    using ServerPillar::ServerPillar;
    void Initialize(const Ser_Pillar& pillarData) override;
    void Upgrade(int level, int playerLevel) override;

protected:
    void Death() override;  // its archers die with it
};
