// The view of one squad: its soldiers, the clock over it while it arrives, its march.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "battle/client/IClientBattleObject.h"
#include "battle/sim/BattleEnums.h"
#include "design/Ser_Soldier.h"
#include "foundation/VellGameObject.h"

class ClientKingdom;
class ClientSoldier;
class DeployClockController;
struct Arrival;
struct Ser_TeamController;
struct TeamJSONData;

class ClientTeamSoldier : public VellGameObject {
public:
    std::string ClientID;
    int KingdomID = 0;
    int TeamID = -1;  // provisional until the host has confirmed the squad
    TEAM_STATE State = TEAM_STATE::STAND;
    SOLDIER_RACE TeamRace{};
    SOLDIER_CLASS TeamBestJob{};
    SOLDIER_TYPE TeamType{};
    bool standsOnWall = false;
    float DeployTime = 0;
    int TotalSizeInTeam = 0;
    int CardUpgradeLevel = 1;
    std::vector<Ref<ClientSoldier>> Soldiers;  // the dead leave it
    BattleTarget EnemyTarget;
    Vec3 TargetPosition;
    Vec3 Direction;  // towards its target
    Victim victim;   // of a spell that was cast on one

    // One soldier for each place; places are around the squad's position.
    void Initialize(const ClientKingdom& kingdom, const Ser_Soldier& record, std::span<const Vec3> places,
                    Vec2 position, int cardUpgradeLevel);
    void UpdateTeamController(float updateTime);

    void SetTeamID(int id);
    void SetDeployState();
    void SetMarchingState();  // it arrives, and tells the host when it has
    void SetFightingState();
    void SetDeathState() { State = TEAM_STATE::DEATH; }
    void OnSoldierDeath();   // dead with its last soldier
    void RefreshTeamType();  // that of its first living soldier
    void SetTargetDirection(Vec3 direction) { Direction = direction; }
    void SetTarget(const BattleTarget& target, Vec3 targetPosition);
    void SortTeam(float duration);

    void Upgrade(const Ser_Soldier& upgradeData);
    void Victory();
    void Lose();
    void HideTeamInTheEnd();
    void DestroyTeam();  // its soldiers play their death first
    void DestroyTeamImediate();
    void ImportNetworkData(const TeamJSONData& data);

    Ref<ClientSoldier> GetSoldierFromTeam(int soldierID) const;
    bool CheckCanAttack(std::span<const SOLDIER_TYPE> enemyAttackTypes) const;
    Vec2 GetSizeBound() const;
    Rect GetTeamBound() const;
    Vec2 GetSoldierMeshRendererSize() const;  // of its first living soldier as he is drawn; zero without one
    float GetTeamRange() const;
    float GetTeamSpeed() const;
    std::string GetTeamName() const;
    bool HasArrived() const { return hasArrived_; }
    SquadProgress Progress() const { return progress_; }
    // For a host that takes the match over; also each soldier's hit points and place in the squad.
    Ser_TeamController GetTeamProperties(std::vector<int>& hitPoints, std::vector<Vec3>& places) const;

private:
    void Bury(ClientSoldier& soldier);
    bool IsMinions() const;
    Ref<ClientSoldier> FirstAlive() const;
    Vec3 GetDeployObjectPosition() const;
    void HideDisplayDeployClock(bool isAnim);
    void UpdateTeamDeploying(float updateTime);
    void UpdateTeamMarching(float updateTime);

    // How it arrives (TeamArrival.cpp).
    void SetMarchingStateForNormalSoldiers(const Arrival& arrival);
    void SetMarchingStateForMinion();
    void SetMarchingStateForBombShipMinion();
    void SetMarchingStateForTitan();
    void ReportArrival();
    template <class Action>
    void After(float seconds, Action action);

    std::vector<Vec3> places_;
    float deployingTime_ = 0;
    bool hasArrived_ = false;
    SquadProgress progress_;
    Ref<DeployClockController> clock_;
};
