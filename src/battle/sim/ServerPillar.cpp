/*
 * Carries a castle or wall from its record through hits and upgrades to its fall. Damage enters by
 * Injure, which tells the clients and passes on to Fall once no hit points are left; Fall runs the
 * Death hook of the kind and then reports to the host. An upgrade swaps the design record and the
 * values derived from it, and rescales the hit points instead of refilling them.
 */
#include "battle/sim/ServerPillar.h"

#include "battle/sim/HostServerGameManager.h"
#include "design/DesignHelper.h"
#include "foundation/PreDefinePosition.h"

using CustomPhysics::PHYSICS_BODY_TYPE;
using CustomPhysics::VellPhysicsBody;

void ServerPillar::Initialize(const Ser_Pillar& pillarData) {
    ClientID = pillarData.ClientID;
    KingdomID = pillarData.KingdomID;
    PillarID = pillarData.PillarID;
    State = pillarData.State;
    Design_Data = pillarData;
    TargetTypes.Add(SOLDIER_TYPE::AIR);
    TargetTypes.Add(SOLDIER_TYPE::GROUND);
    Position = {pillarData.PositionX, pillarData.PositionY};
    PositionUp = Position + Vec3(0, PRE_DEFINE_POSITION::WALL_TOP_OFFSET_Y);
    PositionDown = Position + Vec3(0, PRE_DEFINE_POSITION::WALL_BOTTOM_OFFSET_Y);
    BoundOffset = {pillarData.BoundOffsetX, pillarData.BoundOffsetY};
    BoundRange = pillarData.BoundRange;
    IsMainPillar = pillarData.IsMainPillar;
    AttackPower = PowerOf(pillarData);
    Range = pillarData.Range;
    MaxHp = HitPointsOf(pillarData);
    UpgradePointReward = pillarData.TownerUpgradePointReward;
    PhysicsBody = {PHYSICS_BODY_TYPE::CIRCLE,    nullptr, VellPhysicsBody::FIXED_MASS, 0, BoundRange, {},
                   Position + Vec3(BoundOffset), {}};
    // Needs the MaxHp set above: a new structure starts unhurt.
    CurrentHp_ = MaxHp;
    AttackLimitTime_ = AttackTime_ = 2;
}

void ServerPillar::Injure(int power, const Attacker& attacker) {
    // What still flies when the first castle falls changes nothing any more.
    if (State == PILLAR_STATE::DEATH || host_.IsCompleteBattle) return;
    // Not held at 0: 30 hit points less a blow of 50 leave -20, and the clients are told -20 too.
    CurrentHp_ -= power;
    host_.Tell(COMMAND_ID::CLIENT_STATISTICS_DMG_BUILDING,
               {attacker.clientID, attacker.teamID, attacker.soldierID, power});
    host_.Tell(COMMAND_ID::CLIENT_SET_PILLAR_INJURE_STATE, {ClientID, PillarID, power, attacker.isSoldier,
                                                            attacker.race, attacker.soldierClass, CurrentHp_, MaxHp});
    if (CurrentHp_ <= 0) Fall(attacker.clientID);
}

void ServerPillar::Fall(std::string_view attackerID) {
    // Set before anything else, so that Death and the host already find the structure dead and a
    // further Injure returns at once.
    State = PILLAR_STATE::DEATH;
    host_.Tell(COMMAND_ID::CLIENT_SET_PILLAR_DESTROYED, {ClientID, PillarID});
    Death();
    host_.OnPillarDestroy(*this, attackerID);
}

void ServerPillar::TakeNewMaximum(int maxHp) {
    // The old maximum is needed for the share, so MaxHp is replaced afterwards. With an old
    // maximum of 0 there is no share, and the hit points stay as they are.
    if (MaxHp > 0) CurrentHp_ = HitPointsAfterRise(CurrentHp_, MaxHp, maxHp);
    MaxHp = maxHp;
}

// Writes the values as given: even DEATH sends no message and does not go through Fall.
void ServerPillar::SetPillarProperties(PILLAR_STATE state, int currentHP, float attackLimitTime, float attackTime) {
    State = state;
    CurrentHp_ = currentHP;
    AttackLimitTime_ = attackLimitTime;
    AttackTime_ = attackTime;
}

void ServerCastle::Upgrade(int level, int playerLevel) {
    Design_Data = DesignHelper::GetDesignPillarMain(level, playerLevel);
    AttackPower = PowerOf(Design_Data);
    Range = Design_Data.Range;
    TakeNewMaximum(HitPointsOf(Design_Data));
}

void ServerWall::Initialize(const Ser_Pillar& pillarData) {
    ServerPillar::Initialize(pillarData);
    // Replaces the circle that the base has just made by a box. The base must run first, because
    // Position and BoundOffset come from it.
    PhysicsBody = {PHYSICS_BODY_TYPE::AABB,
                   nullptr,
                   VellPhysicsBody::FIXED_MASS,
                   0,
                   0,
                   Vec3(pillarData.BoundBoxSizeX, pillarData.BoundBoxSizeY),
                   Position + Vec3(BoundOffset),
                   {}};
}

void ServerWall::Upgrade(int level, int playerLevel) {
    Design_Data = DesignHelper::GetDesignPillarWall(level, playerLevel);
    AttackPower = PowerOf(Design_Data);
    Range = Design_Data.Range;
    UpgradePointReward = Design_Data.TownerUpgradePointReward;
    TakeNewMaximum(HitPointsOf(Design_Data));
}

void ServerWall::Death() {
    // KingdomID serves as the index into the host's list. SetDeath ends the archers directly,
    // without a blow, so their hit points play no part.
    for (const ServerTeamSoldier* team : host_.ServerKingdoms[size_t(KingdomID)]->TeamSoldiers)
        for (ServerSoldier* soldier : team->Soldiers)
            if (soldier->StandsOnWall()) soldier->SetDeath();
}
