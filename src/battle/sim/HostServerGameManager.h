// The authoritative match. It exists on the peer that simulates: owns the two kingdoms, executes the inputs of both
// players, and tells all that happens as commands.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "battle/net/Command.h"
#include "battle/net/KingdomJoin.h"
#include "battle/sim/BattleField.h"
#include "battle/sim/ServerKingdom.h"
#include "battle/sim/ServerSoldier.h"
#include "engine/core/Random.h"

namespace Values {
struct Kingdom;
struct Ready;
struct SpawnArmy;
struct Stamina;
struct Team;
}  // namespace Values
class MatchConnection;
class PipeCommandController;
struct BattleSetup;

// What a match works with. Handed over, never global: several battles run side by side.
struct MatchServices {
    const BattleSetup& setup;
    BattleField& field;
    PipeCommandController& pipe;
    OuterDelayMethodController& delays;
    Random& random;
    MatchConnection* connection = nullptr;  // none without an online opponent
    uint32_t KeyFrameIndex = 0;             // host ticks so far; stamps every command
};

class HostServerGameManager {
public:
    HostServerGameManager(MatchServices& services, std::string homeClientID);
    ~HostServerGameManager();

    std::vector<std::unique_ptr<ServerKingdom>> ServerKingdoms;
    bool IsCompleteBattle = false;

    void UpdateGame(float updateTime);  // one tick
    // Executes an input. One that is damaged, foreign or senseless is dropped with a log line.
    void ExcuteCommand(const Command& command);
    void OnExcuteCommands(int32_t frameIndex);  // those that wait in the pipe, if they are of that frame
    bool AreAllReady() const { return handledClientList_.size() > 1; }

    ServerKingdom* GetKingdom(std::string_view clientID) const;
    ServerKingdom* GetOtherKingdom(std::string_view clientID) const;
    bool IsHost(std::string_view clientID) const { return clientID == homeClientID_; }

    void OnPillarDestroy(const ServerPillar& pillar, std::string_view clientIDAttacker);
    void OnKingdomCrush(std::string_view clientID);
    // A squad called up by a unit; nobody pays for it.
    void UseSpawnCommand(const std::string& clientID, SOLDIER_RACE soldierRace, SOLDIER_CLASS soldierClass, int level,
                         int cardUpgradeLevel, Vec3 position);
    ServerKingdom& CreateNewServerKingdom(const KingdomJoin& join);

    MatchServices& Services() const { return services_; }
    // Queues a command for the views of both peers.
    void Tell(COMMAND_ID id, std::initializer_list<Parameter> parameters) const {
        Tell(id, std::span(parameters.begin(), parameters.size()));
    }
    void Tell(COMMAND_ID id, std::span<const Parameter> parameters) const;

    // Equal states give equal numbers: positions, hit points, states and timers of all that takes part.
    uint64_t StateHash() const;

    // Walks the whole match and stops where a link or a number is broken. Every step of a debug build ends with it.
    void CheckLinks() const;

private:
    // False: the command makes no sense now, and nothing has happened.
    bool OnCommandClientReady(const Values::Ready& ready);
    bool OnCommandReadyToFight(const Values::Kingdom& side);
    bool OnCommandNewKingdomJoin(const KingdomJoin& join);
    bool OnCommandCompletedDeploying(const Values::Team& arrived);
    bool OnCommandSpawnArmy(const Values::SpawnArmy& spawn);
    bool OnCommandUpgradeKingdom(const Values::Kingdom& side);
    bool OnCommandUpdateStaminaProcess(const Values::Stamina& report);
    ServerTeamSoldier* Deploy(const Values::SpawnArmy& spawn);

    MatchServices& services_;
    const std::string homeClientID_;
    std::vector<std::string> handledClientList_;  // who has sent READY
};

template <class Action>
void ServerSoldier::ForEachEnemy(Action action) {
    ServerKingdom* const enemy = FindEnemyKingdom();
    if (enemy == nullptr) return;
    const std::vector<ServerKingdom::Target>& targets = enemy->Targets();
    for (size_t i = 0; i < targets.size(); ++i) action(*targets[i].soldier);
}

template <class Action>
void ServerSoldier::ForEachEnemyNear(Vec3 center, float range, Action action) {
    ServerKingdom* const enemy = FindEnemyKingdom();
    if (enemy == nullptr) return;
    const std::vector<ServerKingdom::Target>& targets = enemy->Targets();
    for (size_t i = 0; i < targets.size(); ++i) {
        const float reach = range + targets[i].boundRange;
        if ((targets[i].position - center.xy()).LengthSquared() <= reach * reach) action(*targets[i].soldier);
    }
}

template <class Action>
void ServerSoldier::ForEachEnemyPillar(Action action) {
    ServerKingdom* const enemy = FindEnemyKingdom();
    if (enemy == nullptr) return;
    for (const std::unique_ptr<ServerPillar>& pillar : enemy->Pillars)
        if (pillar->State != PILLAR_STATE::DEATH) action(*pillar);
}
