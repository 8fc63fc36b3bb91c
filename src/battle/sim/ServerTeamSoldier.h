// A squad: the units deployed from one card. They march together around one anchor until they meet an enemy; from then
// on each unit acts by itself.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "battle/sim/BattleEnums.h"
#include "battle/sim/IServerBattleObject.h"

class HostServerGameManager;
class ServerKingdom;
class ServerSoldier;

// What a squad is made from.
struct Ser_TeamController {
    std::string ClientID;
    int KingdomID = 0, TeamID = 0;
    float DeployTime = 0;
    float PositionX = 0, PositionY = 0, PositionZ = 0;
    TEAM_STATE State{};
    std::vector<Ser_Soldier> Soldiers;
    int targetTeamId = -1, targetSoldierId = -1;  // chosen by the player; -1: none
};

class ServerTeamSoldier {
public:
    static constexpr float ROAD_LINE_1 = 2, ROAD_LINE_2 = 0.5f, ROAD_LINE_3 = -2;

    explicit ServerTeamSoldier(ServerKingdom& kingdom);
    ~ServerTeamSoldier();
    ServerTeamSoldier(const ServerTeamSoldier&) = delete;
    ServerTeamSoldier& operator=(const ServerTeamSoldier&) = delete;

    std::string ClientID;
    int KingdomID = 0, TeamID = 0;
    std::vector<ServerSoldier*> Soldiers;  // a dead one leaves on the squad's next tick
    SOLDIER_CLASS TeamBestJob{};
    float Range = 0, RangeFind = 0, BoundRange = 0;  // of the whole squad
    float DeployTime = 0;                            // counted by the views
    int TotalSoldierInTeam = 0;
    // Of the first unit.
    SOLDIER_RACE TeamRace{};
    SOLDIER_CLASS TeamClass{};
    SOLDIER_TYPE TeamType{};
    TargetTypes TeamTargetTypes;
    bool standsOnWall = false;

    TEAM_STATE State() const { return state_; }
    void SetState(TEAM_STATE state);
    Vec3 Position() const { return position_; }  // the anchor
    void SetPosition(Vec3 position);
    ServerKingdom& Kingdom() const { return kingdom_; }
    // Neither the wall's archers nor spells, and not while deploying or dead.
    bool CanBeTarget() const;

    void Initialize(const Ser_TeamController& teamData);
    void UpdateTeamController(float updateTime);

    void SetDeployState();
    void SetMarchingState();  // the arrival is over
    void OnDeployCompleted();
    void SetFightState(bool isSendToClient);
    void OnSoldierDeath();
    void Upgrade(const Ser_Soldier& upgradeSoldierData);
    // A host that takes over rebuilds the squad from its view.
    void SetTeamProperties(const std::vector<int>& currentHpSoldiers,
                           const std::vector<Vec3>& currentLocalPositionSoldiers, const SquadProgress& progress);

    IServerBattleObject* GetNearestEnemyTarget();
    Vec3 DetectEnemyPosition(const IServerBattleObject& enemy) const;
    float GetYLineForPosition(Vec3 position) const { return ROAD_LINE_2; }
    ServerSoldier* GetSoldierFromTeam(int soldierID) const;
    Vec3 GetDirection() const { return Direction_; }
    SOLDIER_CLASS GetPrimaryJob() const;

    // Answers of the first unit; the squad must have one.
    float GetTeamSpeed() const;
    bool GetIsMeleeType() const;
    bool GetIsRangerType() const { return !GetIsMeleeType(); }

    const std::vector<std::unique_ptr<ServerSoldier>>& AllSoldiers() const { return allSoldiers_; }  // dead ones too

private:
    void UpdateTeamMarching(float updateTime);
    bool MustFightAtOnce() const;
    void EnterFight();
    void HeadFor(IServerBattleObject& enemy, Vec3 enemyPosition);
    void HeadAlongRoad(Vec3 enemyPosition);
    float FormationRadius() const;

    ServerKingdom& kingdom_;
    TEAM_STATE state_ = TEAM_STATE::DEPLOY;
    Vec3 position_;
    IServerBattleObject* EnemyTarget_ = nullptr;
    Vec3 TargetPosition_;
    Vec3 Direction_;
    std::vector<std::unique_ptr<ServerSoldier>> allSoldiers_;
};
