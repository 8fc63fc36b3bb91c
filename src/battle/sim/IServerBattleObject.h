// The common face of all that a unit can target or hit: units, castles and walls.
#pragma once

#include <string>
#include <string_view>

#include "battle/sim/BattleEnums.h"
#include "design/Ser_Soldier.h"
#include "engine/core/Math.h"

class ServerSoldier;
class ServerPillar;

constexpr int WALL_PILLAR_ID = 1;  // the castle has 0

// Who deals a hit. The text belongs to the attacker, which stays until the battle ends.
struct Attacker {
    bool isSoldier = false;
    SOLDIER_RACE race{};
    SOLDIER_CLASS soldierClass{};
    std::string_view clientID;
    int teamID = -1, soldierID = -1, pillarID = -1;
};

class IServerBattleObject {
public:
    virtual ~IServerBattleObject() = default;

    virtual void IBattleObjectInjure(int power, const Attacker& attacker) = 0;
    virtual bool IBattleObjectIsDead() const = 0;

    virtual Vec3 GetPosition() const = 0;  // in the world, z is 0
    virtual Vec3 GetLocalPosition() const = 0;
    virtual Vec3 GetRotation() const = 0;
    virtual Vec2 GetBoundOffset() const = 0;
    virtual float GetBoundRange() const = 0;
    virtual void SetPosition(Vec3 position) = 0;
    virtual void SetLocalPosition(Vec3 position) = 0;
    virtual void SetRotation(Vec3 rotation) = 0;
    virtual void StartOvertimeBuff(int healthOvertime) = 0;

    virtual SOLDIER_TYPE GetSoldierType() const = 0;
    virtual const TargetTypes& GetAttackTypes() const = 0;
    virtual const std::string& GetClientId() const = 0;
    virtual int GetIBattleObjectKingdomId() const = 0;
    virtual int GetIBattleObjectPillarId() const = 0;   // -1: a unit
    virtual int GetIBattleObjectTeamId() const = 0;     // -1: a structure
    virtual int GetIBattleObjectSoldierId() const = 0;  // -1: a structure
    virtual int GetIBattleObjectCurrentHP() const = 0;
    virtual int GetIBattleObjectMaxHP() const = 0;

    bool IsWall() const { return GetIBattleObjectPillarId() == WALL_PILLAR_ID; }
    // This object as what it is, or none.
    virtual ServerSoldier* AsSoldier() { return nullptr; }
    virtual ServerPillar* AsPillar() { return nullptr; }
};
