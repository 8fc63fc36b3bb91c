// How an AI looks over the squads of a kingdom.
#pragma once

#include "battle/sim/HostServerGameManager.h"

namespace Squads {

// The wall's archers are no card: no AI counts them.
inline bool IsDeployed(const ServerTeamSoldier& team) {
    return !team.standsOnWall;
}
inline bool IsLiving(const ServerTeamSoldier& team) {
    return IsDeployed(team) && team.State() != TEAM_STATE::DEATH && !team.Soldiers.empty();
}
inline bool IsActive(const ServerTeamSoldier& team) {  // has arrived
    return IsLiving(team) && team.State() != TEAM_STATE::DEPLOY;
}

inline bool IsNoSpell(const ServerSoldier& soldier) {
    return soldier.SoldierType != SOLDIER_TYPE::SPELL;
}
inline bool Anybody(const ServerSoldier&) {
    return true;
}

// The living soldiers of the squads that pass the test, in their order.
template <class TeamTest, class Action>
void ForEachLiving(const ServerKingdom& kingdom, TeamTest isWanted, Action action) {
    for (const ServerTeamSoldier* team : kingdom.TeamSoldiers)
        if (isWanted(*team))
            for (const ServerSoldier* soldier : team->Soldiers)
                if (!soldier->IBattleObjectIsDead()) action(*soldier);
}

template <class TeamTest, class Test>
int CountLiving(const ServerKingdom& kingdom, TeamTest isWanted, Test counts) {
    int count = 0;
    ForEachLiving(kingdom, isWanted, [&](const ServerSoldier& soldier) { count += counts(soldier); });
    return count;
}

// Who has come furthest from his own castle; of equals the first. Null: there is nobody.
template <class TeamTest, class Test>
const ServerSoldier* FindFront(const ServerKingdom& kingdom, TeamTest isWanted, Test counts) {
    const float forwards = kingdom.IsHome() ? 1.0f : -1.0f;
    const ServerSoldier* front = nullptr;
    ForEachLiving(kingdom, isWanted, [&](const ServerSoldier& soldier) {
        if (!counts(soldier)) return;
        if (front == nullptr || soldier.GetPosition().x * forwards > front->GetPosition().x * forwards)
            front = &soldier;
    });
    return front;
}

// The fallen too, as long as their squad is on the field.
inline int CountSoldiers(const ServerKingdom& kingdom) {
    int count = 0;
    for (const ServerTeamSoldier* team : kingdom.TeamSoldiers)
        if (IsDeployed(*team)) count += int(team->Soldiers.size());
    return count;
}

template <class TeamTest>
int SumOfCosts(const ServerKingdom& kingdom, TeamTest isWanted) {
    int cost = 0;
    for (const ServerTeamSoldier* team : kingdom.TeamSoldiers)
        if (isWanted(*team) && !team->Soldiers.empty()) cost += team->Soldiers.front()->Design_Data.Cost;
    return cost;
}

}  // namespace Squads
