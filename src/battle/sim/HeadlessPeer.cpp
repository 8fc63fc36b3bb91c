/*
 * Plays one player's machine by reacting to the commands that the match sends out. Joins lead to
 * READY, the start command leads to a delayed StartFight, and each arrival seen is answered with
 * DEPLOY_COMPLETE after the time a view would take. The peer keeps its own stamina, points and
 * level, and remembers squads and walls only from what it has been told. When isPlayedByMatch is
 * set, points go to the kingdom in the match and the level waits for the match's command. Step
 * must keep running, since the network, the meter and the delayed calls all advance there.
 */
#include "battle/sim/HeadlessPeer.h"

#include <algorithm>

#include "battle/sim/Arrival.h"
#include "design/DesignHelper.h"

// Of the views, in seconds.
constexpr float START_ANIMATION = 5.22f;
constexpr float POINT_ICON_FLIGHT = 1.2f;

// The chance of what is only seen has a generator of its own, so drawing arrival times does not
// shift the match's rolls. The network comes last because it is handed the pipe, the delays and
// the random generator, which are declared before it.
HeadlessPeer::HeadlessPeer(KingdomJoin player, const BattleSetup& setup, MatchConnection* connection)
    : setup_(setup),
      player_(std::move(player)),
      layout_(BattlefieldLayout::Get()),
      seen_(setup.seed ^ 0x5eed),
      random(setup.seed),
      network(setup_, *this, pipe, delays, random, connection) {
    // With a connection, the client ID comes from the network and replaces the one in the join.
    // This must be settled before growth_ begins with it.
    if (connection == nullptr)
        network.SetClientID(player_.clientID);
    else
        player_.clientID = network.ClientID();
    growth_.Begin(player_.clientID, player_.playerLevel, setup_.IsLesson());
}

void HeadlessPeer::Step(float updateTime) {
    network.UpdateNetworkServerController(updateTime);
    growth_.StaminaManager.UpdateStamina(updateTime);
    // The report corrects the copies that others keep of this meter. A side played by the match
    // pays from the match's meter, so it has nothing to report.
    if (hasStarted_ && !isPlayedByMatch && growth_.StaminaManager.UpdateSyncStamina(updateTime))
        network.SendCommandToServerPipeCommand(COMMAND_ID::UPDATE_STAMINA_PROCESS,
                                               {player_.clientID, growth_.StaminaManager.GetCurrentStamina(), 0.0f});
    delays.UpdateDelayMethod(updateTime);
}

// ---- the player ----

bool HeadlessPeer::Deploy(const CharacterSoldierKind& card, Vec2 position, int targetTeamId, int targetSoldierId) {
    const Ser_Soldier record = ArmyBattleGameUtil::RecordInBattle(card, growth_.Level, player_.playerLevel);
    // Paid before the command leaves, because the match takes the sender's word for what it can
    // afford. On a refusal nothing is sent and no pending number is used up.
    if (!growth_.StaminaManager.SpendStamina(record.Cost)) return false;
    auto spawn = Values::SpawnArmy::Of(player_.clientID, pendingID_++, record, Vec3(position));
    spawn.targetTeamId = targetTeamId;
    spawn.targetSoldierId = targetSoldierId;
    network.SendCommandToServerPipeCommand(COMMAND_ID::SPAWN_ARMY, spawn.Write());
    return true;
}

// The level rises once in either mode: here for a player, or on CLIENT_SET_UPGRADE when the match
// plays this side. The points are not checked here; callers ask CanUpgrade first.
void HeadlessPeer::Upgrade() {
    network.SendCommandToServerPipeCommand(COMMAND_ID::KINGDOM_UPGRADE, {player_.clientID});
    if (!isPlayedByMatch) growth_.Rise();  // at once, without waiting for the host
}

// ---- the field ----

bool HeadlessPeer::CheckLineIntersectWithFence(Vec2 from, Vec2 to) const {
    // A fence counts until this peer has been told that its wall fell, which can be later than the
    // fall in the match.
    return layout_.IsWayFenced(from, to, ownWallStands_, otherWallStands_);
}

// ---- the views ----

void HeadlessPeer::InitializeKingdom(const std::string& clientID, bool isHost) {
    // Whether this peer is the host is known only now, so it is stored before the join is written.
    player_.isHost = isHost;
    const std::vector<std::string> join = player_.Write(true);
    network.SendCommandToServerPipeCommand(COMMAND_ID::NEW_KINGDOM_JOIN,
                                           std::vector<Parameter>(join.begin(), join.end()));
}

void HeadlessPeer::OnExecuteCommands(int32_t frameIndex, const Command& command) {
    // The listener runs before the peer's own reaction, so it still sees the state from before the
    // command.
    if (onCommand) onCommand(frameIndex, command);
    switch (command.CommandID) {
        case COMMAND_ID::NEW_KINGDOM_JOIN:
            if (const auto join = KingdomJoin::Read(command)) joins_.push_back(*join);
            // READY waits for both joins, since later arrivals look up their owner's deck and
            // level in joins_.
            if (joins_.size() == 2)
                network.SendCommandToServerPipeCommand(COMMAND_ID::READY, {player_.clientID, player_.WrittenName()});
            break;
        case COMMAND_ID::CLIENT_READY_START_BATTLE:
            delays.AddNewDelayMethod([this] { StartFight(); }, START_ANIMATION);
            break;
        case COMMAND_ID::CLIENT_SET_KINGDOM_START_BATTLE: {
            Ser_Soldier archer;
            archer.JobClass = SOLDIER_CLASS::BowMan;
            // The match puts the two wall archers down while a kingdom joins, without announcing
            // an arrival. They are reported here as squads 0 and 1 once their side starts.
            for (const int post : {0, 1})
                ReportArrival(post, command.Text(0),
                              Arrival(archer, 1, seen_, setup_.IsLesson()).SecondsUntilMarch(archer));
            break;
        }
        case COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY:
            if (const auto deploy = ReadValues<Values::TeamStartDeploy>(command)) ShowArrival(*deploy);
            break;
        case COMMAND_ID::CLIENT_SET_SOLDIER_DEATH_STATE:
            if (const auto fallen = ReadValues<Values::Soldier>(command)) ShowDeath(*fallen);
            break;
        case COMMAND_ID::CLIENT_SET_PILLAR_DESTROYED:
            if (const auto fallen = ReadValues<Values::Pillar>(command)) ShowFall(*fallen);
            break;
        case COMMAND_ID::CLIENT_SET_UPGRADE:
            if (isPlayedByMatch && IsOwn(command)) growth_.Rise();
            break;
        case COMMAND_ID::CLIENT_SET_PILLAR_MAIN_DESTROYED:
            // The command names the loser first: 0 and 1 are the loser and its score, 2 and 3 the
            // winner and its score. Setting end_ is what makes HeadlessBattle::IsOver true.
            end_ = {command.Text(2), command.Text(0), command.Int(3), command.Int(1)};
            break;
        default: break;
    }
}

void HeadlessPeer::StartFight() {
    hasStarted_ = true;
    // The own meters start now, while the match starts its copies when READY_TO_FIGHT arrives, so
    // those run slightly behind.
    growth_.StaminaManager.StartRunning();
    growth_.UpgradeManager.StartRunning();
    network.SendCommandToServerPipeCommand(COMMAND_ID::READY_TO_FIGHT, {player_.clientID});
}

// The owner must be in joins_, because the result of the search is dereferenced; ShowArrival
// checks that first.
Ser_Soldier HeadlessPeer::RecordOf(const Values::TeamStartDeploy& deploy) const {
    CharacterSoldierKind unit{deploy.race, deploy.soldierClass, {}, {}, 0, deploy.cardUpgradeLevel};
    const auto join = std::ranges::find(joins_, deploy.clientID, &KingdomJoin::clientID);
    // A unit that is not a card itself is traced to the card it belongs to and takes that card's
    // talents. If the deck lacks the card, the default talents stay.
    const SOLDIER_CLASS played = DesignHelper::GetCardOfUnit(deploy.soldierClass);
    const auto card = std::ranges::find(join->cards, played, &CharacterSoldierKind::SoldierClass);
    if (card != join->cards.end()) unit.TalentBranchSelectedIndices = card->TalentBranchSelectedIndices;
    return ArmyBattleGameUtil::RecordInBattle(unit, deploy.level, join->playerLevel);
}

void HeadlessPeer::ShowArrival(const Values::TeamStartDeploy& deploy) {
    if (std::ranges::count(joins_, deploy.clientID, &KingdomJoin::clientID) == 0) return;
    const Ser_Soldier record = RecordOf(deploy);
    std::vector<Squad>& squads = squads_[deploy.clientID == player_.clientID ? 0 : 1];
    // Squad numbers are used as indices. Number 4 in an empty list makes five entries; the gaps
    // have no worth and no leader, so AnyPrey passes over them.
    squads.resize(std::max(squads.size(), size_t(deploy.teamID) + 1));
    squads[size_t(deploy.teamID)] = {record.UpgradePointReward, record.Size > 0, deploy.position.xy()};
    ReportArrival(deploy.teamID, deploy.clientID,
                  Arrival(record, size_t(record.Size), seen_, setup_.IsLesson()).SecondsUntilMarch(record));

    // The view of this spell has the host's cannon fire.
    const HostServerGameManager* const host = network.HostGameManager();
    if (deploy.soldierClass != SOLDIER_CLASS::CannonBall || host == nullptr) return;
    const ServerKingdom *const own = host->GetKingdom(deploy.clientID), *const other =
                                                                            host->GetOtherKingdom(deploy.clientID);
    if (own != nullptr && other != nullptr) own->Cannon->AttackToPosition(deploy.position, other->ClientID);
}

void HeadlessPeer::ReportArrival(int teamID, const std::string& clientID, float delay) {
    // The client ID is copied into the call, which runs long after the command it came from is
    // gone. Until the report arrives, a deployed squad does not get its order to march.
    delays.AddNewDelayMethod(
        [this, teamID, client = std::string(clientID)] {
            network.SendCommandToServerPipeCommand(COMMAND_ID::DEPLOY_COMPLETE, {client, teamID});
        },
        delay);
}

void HeadlessPeer::ShowDeath(const Values::Soldier& fallen) {
    std::vector<Squad>& squads = squads_[fallen.clientID == player_.clientID ? 0 : 1];
    int worth = 0;
    if (size_t(fallen.teamID) < squads.size()) {
        Squad& squad = squads[size_t(fallen.teamID)];
        // Unit 0 leads. Once it has died the squad is no longer offered as prey, while other
        // losses leave it on the list.
        squad.leads = squad.leads && fallen.soldierID != 0;
        worth = squad.worth;
    }
    // Tests put squads down that nobody has seen arrive.
    if (const HostServerGameManager* const host = network.HostGameManager(); host != nullptr && worth == 0)
        if (const ServerKingdom* const owner = host->GetKingdom(fallen.clientID))
            worth = owner->AllTeams()[size_t(fallen.teamID)]
                        ->AllSoldiers()[size_t(fallen.soldierID)]
                        ->Design_Data.UpgradePointReward;
    Earn(rewards_.OfSoldier(network, fallen, worth));
}

std::optional<HeadlessPeer::Prey> HeadlessPeer::AnyPrey() const {
    const std::vector<Squad>& squads = squads_[1];
    const auto last = std::find_if(squads.rbegin(), squads.rend(), [](const Squad& squad) { return squad.leads; });
    if (last == squads.rend()) return std::nullopt;
    // Searches from the newest squad backwards. With five squads and the last leader in number 3,
    // rend - last is 4, and minus one gives 3 again. The place is where the squad arrived, not
    // where it stands now.
    return Prey{int(squads.rend() - last) - 1, 0, last->place};
}

void HeadlessPeer::ShowFall(const Values::Pillar& fallen) {
    // Other pillars change no fence and earn nothing here.
    if (fallen.pillarID != WALL_PILLAR_ID) return;
    (fallen.clientID == player_.clientID ? ownWallStands_ : otherWallStands_) = false;
    const int worth = DesignHelper::GetDesignPillarWall(1, 1).TownerUpgradePointReward;
    Earn(LossRewards::OfPillar(network, fallen.clientID, worth));
}

// A player's points count only after the icon's flight of 1.2 seconds, while a side played by the
// match gets them at once. The latter needs its kingdom to have joined.
void HeadlessPeer::Earn(int points) {
    if (points == 0) return;
    if (!isPlayedByMatch)
        return delays.AddNewDelayMethod([this, points] { growth_.UpgradeManager.AddUpgradePoint(points); },
                                        POINT_ICON_FLIGHT);
    // An AI has its points in the match.
    if (const HostServerGameManager* const host = network.HostGameManager())
        host->GetKingdom(player_.clientID)->UpgradeManager.AddUpgradePoint(points);
}
