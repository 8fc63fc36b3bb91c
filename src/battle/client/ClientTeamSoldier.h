// The view of one squad: its soldiers, the clock over it while it arrives, its march.
#pragma once

#include <string>
#include <vector>

#include "battle/client/IClientBattleObject.h"
#include "battle/sim/BattleEnums.h"
#include "design/Ser_Soldier.h"
#include "foundation/VellGameObject.h"

class ClientSoldier;
class DeployClockController;

class ClientTeamSoldier : public VellGameObject {
public:
    std::string ClientID;
    int KingdomID = 0;
    int TeamID = -1;  // provisional until the host has confirmed the squad
    TEAM_STATE State = TEAM_STATE::STAND;
    SOLDIER_RACE TeamRace{};
    SOLDIER_CLASS TeamBestJob{};
    SOLDIER_TYPE TeamType{};
    std::vector<SOLDIER_TYPE> TeamTargetTypes;
    std::string TeamName;
    float Range = 0;
    float DeployTime = 0;
    int TotalSizeInTeam = 0;
    int CardUpgradeLevel = 1;
    std::vector<Ref<ClientSoldier>> Soldiers;
    BattleTarget EnemyTarget;
    Vec3 TargetPosition;
    Vec3 Direction;  // towards its target

    struct SetUp {
        std::string clientID;
        int kingdomID = 0, teamID = 0;
        float deployTime = 0;
        Vec3 position;
        std::vector<Ser_Soldier> soldiers;  // their positions are places in the formation
        int cardUpgradeLevel = 1;
    };
    void Initialize(const SetUp& setUp);
    void UpdateTeamController(float updateTime);

    void SetTeamID(int id);
    void SetDeployState();
    void SetMarchingState();
    void SetFightingState();
    void SetDeathState();
    void SetTargetDirection(Vec3 direction) { Direction = direction; }
    void SetTarget(const BattleTarget& target, Vec3 targetPosition);
    void SortTeam(float duration);

    void Upgrade(const Ser_Soldier& upgradeData);
    void Victory();
    void Lose();
    void HideTeamInTheEnd();
    void DestroyTeam();          // its soldiers play their death first
    void DestroyTeamImediate();

    Ref<ClientSoldier> GetSoldierFromTeam(int soldierID) const;
    bool CheckCanAttack(std::span<const SOLDIER_TYPE> enemyAttackTypes) const;
    Vec2 GetSizeBound() const;
    Rect GetTeamBound() const;
    float GetTeamSpeed() const;
};
