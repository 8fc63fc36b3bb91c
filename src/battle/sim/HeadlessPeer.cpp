#include "battle/sim/HeadlessPeer.h"

#include <algorithm>

#include "design/DesignHelper.h"

// Of the views, in seconds.
constexpr float START_ANIMATION = 5.22f;
constexpr float DEPLOY_CLOCK_APPEARS = 0.5f;
constexpr float DROP = 0.3f, CENTAURUS_DROP = 0.8f, LATEST_DROP = 0.2f;
constexpr float MINION_RAISE = 0.1f, BOMBSHIP_SPREAD = 1.02f, TITAN_METEOR = 1.1f;
constexpr float POINT_ICON_FLIGHT = 1.2f;

HeadlessPeer::HeadlessPeer(KingdomJoin player, uint64_t seed, MatchConnection* connection)
    : player_(std::move(player)),
      layout_(BattlefieldLayout::Get()),
      seen_(seed ^ 0x5eed),
      random(seed),
      network(*this, pipe, delays, random, connection) {
    if (connection == nullptr)
        network.SetClientID(player_.clientID);
    else
        player_.clientID = network.ClientID();
    const Ser_OverallParameters overall = DesignHelper::GetDesignOverall(1);
    stamina_ = {player_.clientID, 1, float(overall.MaxStamina), overall.StaminaOneRound, overall.StaminaRegenerate};
    points_ = {player_.clientID, 1, overall.PointToNextUpgrade};
}

void HeadlessPeer::Step(float updateTime) {
    network.UpdateNetworkServerController(updateTime);
    stamina_.UpdateStamina(updateTime);
    if (hasStarted_ && !isPlayedByMatch && stamina_.UpdateSyncStamina(updateTime))
        network.SendCommandToServerPipeCommand(COMMAND_ID::UPDATE_STAMINA_PROCESS,
                                               {player_.clientID, stamina_.GetCurrentStamina(), 0.0f});
    delays.UpdateDelayMethod(updateTime);
}

// ---- the player ----

bool HeadlessPeer::Deploy(const CharacterSoldierKind& card, Vec2 position, int targetTeamId, int targetSoldierId) {
    const int cost = DesignHelper::GetDesignSoldierData(card, level_).Cost;
    if (!stamina_.SpendStamina(cost)) return false;
    network.SendCommandToServerPipeCommand(
        COMMAND_ID::SPAWN_ARMY, {player_.clientID, pendingID_++, card.SoldierRace, card.SoldierClass, level_,
                                 card.CardUpgradeLevel, position.x, position.y, 0.0f, targetTeamId, targetSoldierId});
    return true;
}

void HeadlessPeer::Upgrade() {
    network.SendCommandToServerPipeCommand(COMMAND_ID::KINGDOM_UPGRADE, {player_.clientID});
}

// ---- the field ----

bool HeadlessPeer::CheckLineIntersectWithFence(Vec2 from, Vec2 to) const {
    return layout_.IsWayFenced(from, to, ownWallStands_, otherWallStands_);
}

// ---- the views ----

void HeadlessPeer::InitializeKingdom(const std::string& clientID, bool isHost) {
    player_.isHost = isHost;
    const std::vector<std::string> join = player_.Write(true);
    network.SendCommandToServerPipeCommand(COMMAND_ID::NEW_KINGDOM_JOIN,
                                           std::vector<Parameter>(join.begin(), join.end()));
}

void HeadlessPeer::OnExecuteCommands(int32_t frameIndex, const Command& command) {
    if (onCommand) onCommand(frameIndex, command);
    switch (command.CommandID) {
        case COMMAND_ID::NEW_KINGDOM_JOIN:
            if (++kingdoms_ == 2)
                network.SendCommandToServerPipeCommand(COMMAND_ID::READY, {player_.clientID, player_.WrittenName()});
            break;
        case COMMAND_ID::CLIENT_READY_START_BATTLE:
            delays.AddNewDelayMethod([this] { StartFight(); }, START_ANIMATION);
            break;
        case COMMAND_ID::CLIENT_SET_KINGDOM_START_BATTLE:
            // The wall's archers take their places.
            for (const int archer : {0, 1}) ReportArrival(archer, command.Text(0), DROP);
            break;
        case COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY: ShowArrival(command); break;
        case COMMAND_ID::CLIENT_SET_SOLDIER_DEATH_STATE: RewardDeath(command); break;
        case COMMAND_ID::CLIENT_SET_PILLAR_DESTROYED:
            if (command.Int(1) != WALL_PILLAR_ID) break;
            (IsOwn(command) ? ownWallStands_ : otherWallStands_) = false;
            Reward(IsOwn(command), DesignHelper::GetDesignPillarWall(1, 1).TownerUpgradePointReward);
            break;
        case COMMAND_ID::CLIENT_SET_UPGRADE: {
            if (!IsOwn(command)) break;
            level_ = command.Int(1);
            const Ser_OverallParameters overall = DesignHelper::GetDesignOverall(level_);
            stamina_.Upgrade(level_, float(overall.MaxStamina), overall.StaminaOneRound, overall.StaminaRegenerate);
            points_.AssignValues(level_, overall.PointToNextUpgrade,
                                 points_.CurrentPointUpgrade - points_.PointUpgrade);
            break;
        }
        case COMMAND_ID::CLIENT_SET_PILLAR_MAIN_DESTROYED:
            end_ = {command.Text(2), command.Text(0), command.Int(3), command.Int(1)};
            break;
        default: break;
    }
}

void HeadlessPeer::StartFight() {
    hasStarted_ = true;
    stamina_.StartRunning();
    points_.StartRunning();
    network.SendCommandToServerPipeCommand(COMMAND_ID::READY_TO_FIGHT, {player_.clientID});
}

void HeadlessPeer::ShowArrival(const Command& command) {
    const auto race = command.Enum<SOLDIER_RACE>(3);
    const auto soldierClass = command.Enum<SOLDIER_CLASS>(4);
    const Ser_Soldier record =
        DesignHelper::GetDesignSoldierData(race, soldierClass, command.Int(5), command.Int(6), 0, 0, 0, true, -1);
    const float clock = DEPLOY_CLOCK_APPEARS + record.Deploy_Time - record.CardUpgradeData.ReduceDeployTime;
    float arrival = 0;
    if (race == SOLDIER_RACE::Titan) {
        arrival = TITAN_METEOR - clock;  // no clock
    } else if (soldierClass == SOLDIER_CLASS::TreantMinion || soldierClass == SOLDIER_CLASS::NecromancerMinion) {
        arrival = record.RaiseFrameTimes + MINION_RAISE;
    } else if (soldierClass == SOLDIER_CLASS::BombShipMinion) {
        arrival = BOMBSHIP_SPREAD;
    } else if (soldierClass != SOLDIER_CLASS::Bandit) {
        for (int i = 0; i < record.Size; ++i) arrival = std::max(arrival, seen_.Real(0, LATEST_DROP));
        arrival += soldierClass == SOLDIER_CLASS::Centaurus ? CENTAURUS_DROP : DROP;
    }
    ReportArrival(command.Int(2), command.Text(0), clock + arrival);

    // The view of this spell has the host's cannon fire.
    HostServerGameManager* const host = network.HostGameManager();
    if (soldierClass != SOLDIER_CLASS::CannonBall || host == nullptr) return;
    const ServerKingdom* const own = host->GetKingdom(command.Text(0));
    const ServerKingdom* const other = host->GetOtherKingdom(command.Text(0));
    if (own != nullptr && other != nullptr)
        own->Cannon->AttackToPosition({command.Float(7), command.Float(8), command.Float(9)}, other->ClientID);
}

void HeadlessPeer::ReportArrival(int teamID, const std::string& clientID, float delay) {
    delays.AddNewDelayMethod(
        [this, teamID, client = std::string(clientID)] {
            network.SendCommandToServerPipeCommand(COMMAND_ID::DEPLOY_COMPLETE, {client, teamID});
        },
        delay);
}

void HeadlessPeer::RewardDeath(const Command& command) {
    const HostServerGameManager* const host = network.HostGameManager();
    const ServerKingdom* const kingdom = host != nullptr ? host->GetKingdom(command.Text(0)) : nullptr;
    if (kingdom == nullptr) return;
    const auto& soldiers = kingdom->AllTeams()[size_t(command.Int(1))]->AllSoldiers();
    Reward(IsOwn(command), soldiers[size_t(command.Int(2))]->Design_Data.UpgradePointReward);
}

void HeadlessPeer::Reward(bool isOwnLoss, int points) {
    if (!isOwnLoss && !isPlayedByMatch) {
        delays.AddNewDelayMethod([this, points] { points_.AddUpgradePoint(points); }, POINT_ICON_FLIGHT);
        return;
    }
    // An AI has its points in the match.
    HostServerGameManager* const host = network.HostGameManager();
    if (host == nullptr) return;
    ServerKingdom* const winner =
        isOwnLoss ? host->GetOtherKingdom(player_.clientID) : host->GetKingdom(player_.clientID);
    if (winner != nullptr) winner->UpgradeManager.AddUpgradePoint(points);
}
