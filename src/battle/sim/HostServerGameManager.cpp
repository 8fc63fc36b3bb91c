/*
 * Holds the match's two kingdoms and is where inputs turn into changes of state. OnExcuteCommands
 * takes the batch of a frame and passes each command to a handler; handlers change a kingdom and
 * use Tell to put the effect into the pipe for the views. UpdateGame advances the kingdoms tick by
 * tick until OnKingdomCrush ends the battle. Kingdoms are created by joins, and their place in the
 * list serves as their ID throughout. StateHash and CheckLinks read the whole state without
 * changing it.
 */
#include "battle/sim/HostServerGameManager.h"

#include <algorithm>
#include <bit>
#include <cassert>
#include <cmath>
#include <cstdlib>

#include "battle/net/CommandText.h"
#include "battle/net/CommandValues.h"
#include "battle/net/MatchConnection.h"
#include "battle/net/PipeCommandController.h"
#include "design/DesignHelper.h"
#include "engine/core/Log.h"
#include "foundation/PreDefinePosition.h"

using Place = PRE_DEFINE_POSITION;

// In single ticks too many pairs would fall together.
constexpr uint32_t TICKS_OF_A_TURN = 16;

HostServerGameManager::HostServerGameManager(MatchServices& services, std::string homeClientID)
    : services_(services), homeClientID_(std::move(homeClientID)) {}
HostServerGameManager::~HostServerGameManager() = default;

// A completed battle stands still, though commands are still handled.
void HostServerGameManager::UpdateGame(float updateTime) {
    if (IsCompleteBattle) return;
    // Of two deadly blows in one tick the first counts: the sides take turns in striking first.
    const size_t first = services_.KeyFrameIndex / TICKS_OF_A_TURN % 2;
    // Frames 0 to 15 start with kingdom 0, frames 16 to 31 with kingdom 1, then 0 again. The
    // modulo by the list's size keeps the index valid while only one side has joined.
    for (size_t i = 0; i < ServerKingdoms.size(); ++i)
        ServerKingdoms[(first + i) % ServerKingdoms.size()]->UpdateKingdom(updateTime);
#ifndef __OPTIMIZE__
    // Walks over all units each tick, so it is left to builds without optimization.
    CheckLinks();
#endif
}

// Stamps the effect with the current key frame, so it travels in the same batch as everything else
// that happened in this tick.
void HostServerGameManager::Tell(COMMAND_ID id, std::span<const Parameter> parameters) const {
    services_.pipe.AddCommand(int32_t(services_.KeyFrameIndex), id, parameters);
}

// Null for a client that has not joined. IDs come from commands, so handlers test the result
// before using it.
ServerKingdom* HostServerGameManager::GetKingdom(std::string_view clientID) const {
    for (const std::unique_ptr<ServerKingdom>& kingdom : ServerKingdoms)
        if (kingdom->ClientID == clientID) return kingdom.get();
    return nullptr;
}

// Gives the first kingdom with a different ID. For an unknown client that is the first in the
// list, not null, so a caller that needs both sides must also check GetKingdom.
ServerKingdom* HostServerGameManager::GetOtherKingdom(std::string_view clientID) const {
    for (const std::unique_ptr<ServerKingdom>& kingdom : ServerKingdoms)
        if (kingdom->ClientID != clientID) return kingdom.get();
    return nullptr;
}

// ---- inputs ----

void HostServerGameManager::ExcuteCommand(const Command& command) {
    // The layout to read follows from the handler's parameter type, so a new input needs just its
    // handler and a case. Values that cannot be read count as unsound, and the handler is not
    // called.
    const auto run = [&]<class Layout>(bool (HostServerGameManager::*handler)(const Layout&)) {
        const std::optional<Layout> values = ReadValues<Layout>(command);
        return values && (this->*handler)(*values);
    };
    using Match = HostServerGameManager;
    bool isSound = true;
    switch (command.CommandID) {
        case COMMAND_ID::READY: isSound = run(&Match::OnCommandClientReady); break;
        case COMMAND_ID::READY_TO_FIGHT: isSound = run(&Match::OnCommandReadyToFight); break;
        case COMMAND_ID::DEPLOY_COMPLETE: isSound = run(&Match::OnCommandCompletedDeploying); break;
        case COMMAND_ID::SPAWN_ARMY: isSound = run(&Match::OnCommandSpawnArmy); break;
        case COMMAND_ID::KINGDOM_UPGRADE: isSound = run(&Match::OnCommandUpgradeKingdom); break;
        case COMMAND_ID::UPDATE_STAMINA_PROCESS: isSound = run(&Match::OnCommandUpdateStaminaProcess); break;
        case COMMAND_ID::NEW_KINGDOM_JOIN: {
            const std::optional<KingdomJoin> join = KingdomJoin::Read(command);
            isSound = join && OnCommandNewKingdomJoin(*join);
            break;
        }
        default: break;  // effects come back with the batch
    }
    // An unsound input is logged and otherwise ignored; the match goes on.
    if (!isSound) Log::Warning("battle: dropped the input " + CommandText::Readable(command));
}

void HostServerGameManager::OnExcuteCommands(int32_t frameIndex) {
    const PipeCommand* const waiting = services_.pipe.GetCommand(frameIndex);
    if (waiting == nullptr) return;
    // A copy, because Tell may add to this frame's list while the loop runs over it. The loop then
    // handles only what was waiting before.
    const CommandList commands = waiting->CommandListInFrame;  // what they tell joins that batch
    for (const Command command : commands) ExcuteCommand(command);
}

bool HostServerGameManager::OnCommandClientReady(const Values::Ready& ready) {
    // A client counts as ready once. A second READY would otherwise be able to fill the place of
    // the side still missing.
    if (ready.clientID.empty() || std::ranges::count(handledClientList_, ready.clientID) != 0) {
        Log::Error("OnCommandClientReady But Already Have Client Id (Or client id null): " + ready.clientID +
                   " _NumberClientReady: " + std::to_string(handledClientList_.size()));
        return false;
    }
    // The client is counted even if its kingdom has not joined; only the name is then left as it
    // is.
    handledClientList_.push_back(ready.clientID);
    if (ServerKingdom* const kingdom = GetKingdom(ready.clientID)) kingdom->KingdomName = ready.kingdomName;

    // A match without a connection has no one to wait for over the network, so the timer calls are
    // skipped and only the count decides.
    if (!AreAllReady()) {
        if (services_.connection != nullptr) services_.connection->StartWaitForAllReady();
        return true;
    }
    if (services_.connection != nullptr) services_.connection->StopWaitForAllReady();
    const ServerKingdom *const home = GetKingdom(homeClientID_), *const other = GetOtherKingdom(homeClientID_);
    // The home side's name goes first, whichever side was ready first. A kingdom that is missing
    // gives an empty name.
    Tell(COMMAND_ID::CLIENT_READY_START_BATTLE,
         {home != nullptr ? home->KingdomName : "", other != nullptr ? other->KingdomName : ""});
    return true;
}

// Each side starts by its own command, so one meter may run a little earlier than the other.
// HeadlessBattle::StartFight watches for this.
bool HostServerGameManager::OnCommandReadyToFight(const Values::Kingdom& side) {
    ServerKingdom* const kingdom = GetKingdom(side.clientID);
    if (kingdom == nullptr) return false;
    kingdom->StartBattle();
    Tell(COMMAND_ID::CLIENT_SET_KINGDOM_START_BATTLE, {kingdom->ClientID});
    kingdom->StaminaManager.StartRunning();
    kingdom->UpgradeManager.StartRunning();
    return true;
}

// A repeated join is refused and leaves the existing kingdom untouched. Two is a hard limit:
// CheckLinks takes 1 - k for the enemy of kingdom k.
bool HostServerGameManager::OnCommandNewKingdomJoin(const KingdomJoin& join) {
    // Two sides, each once: every squad names its side by its place in the list.
    if (GetKingdom(join.clientID) != nullptr || ServerKingdoms.size() == 2) return false;
    CreateNewServerKingdom(join);
    return true;
}

// The report comes from a view's timer, so the squad may be gone by then. That is normal play and
// counts as sound, which keeps it out of the warnings.
bool HostServerGameManager::OnCommandCompletedDeploying(const Values::Team& arrived) {
    const ServerKingdom* const kingdom = GetKingdom(arrived.clientID);
    ServerTeamSoldier* const team = kingdom != nullptr ? kingdom->GetTeamSoldierFromKingdom(arrived.teamID) : nullptr;
    if (team == nullptr || team->State() == TEAM_STATE::DEATH) return true;  // it has died on arrival
    team->SetMarchingState();
    team->OnDeployCompleted();
    return true;
}

bool HostServerGameManager::OnCommandSpawnArmy(const Values::SpawnArmy& spawn) {
    // Works on a copy to adjust the level. A squad sent at level 3 while its kingdom has just
    // reached 4 is deployed at 4; a higher level in the command is kept.
    Values::SpawnArmy current = spawn;
    // A level-up may have overtaken the squad. A titan has a level of its own.
    if (const ServerKingdom* const kingdom = GetKingdom(spawn.clientID); kingdom && spawn.race != SOLDIER_RACE::Titan)
        current.level = std::max(spawn.level, kingdom->Level);
    // The cost is taken from the first unit's record afterwards, so a squad that comes back from
    // Deploy must have at least one unit. Nothing is paid if no squad was made.
    const ServerTeamSoldier* const team = Deploy(current);
    if (team == nullptr) return false;
    // The sender decides what it can afford: the host's meter runs a little behind the player's own.
    team->Kingdom().StaminaManager.PayFor(team->Soldiers.front()->Design_Data.Cost);
    return true;
}

// Goes to Deploy directly: a summoned squad costs no stamina and keeps the level it is given. The
// marker in place of a pending number tells views that no player's card is waiting for it.
void HostServerGameManager::UseSpawnCommand(const std::string& clientID, SOLDIER_RACE soldierRace,
                                            SOLDIER_CLASS soldierClass, int level, int cardUpgradeLevel,
                                            Vec3 position) {
    Deploy({clientID, Values::TeamStartDeploy::SUMMONED, soldierRace, soldierClass, level, cardUpgradeLevel, position});
}

// Null for an unknown client or a unit that cannot be made, and then no view hears of it.
ServerTeamSoldier* HostServerGameManager::Deploy(const Values::SpawnArmy& spawn) {
    ServerKingdom* const kingdom = GetKingdom(spawn.clientID);
    if (kingdom == nullptr) return nullptr;
    ServerTeamSoldier* const team =
        kingdom->AddNewArmy(spawn.race, spawn.soldierClass, spawn.level, spawn.cardUpgradeLevel, spawn.position,
                            spawn.targetTeamId, spawn.targetSoldierId);
    if (team == nullptr) return nullptr;
    // The squad stays in this state until DEPLOY_COMPLETE comes back.
    team->SetDeployState();
    // Both the sender's pending number and the match's squad number are told; later commands about
    // the squad use the latter.
    Tell(COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY,
         {spawn.clientID, spawn.pendingID, team->TeamID, spawn.race, spawn.soldierClass, spawn.level,
          spawn.cardUpgradeLevel, spawn.position.x, spawn.position.y, spawn.position.z});
    return team;
}

bool HostServerGameManager::OnCommandUpgradeKingdom(const Values::Kingdom& side) {
    ServerKingdom* const kingdom = GetKingdom(side.clientID);
    if (kingdom == nullptr) return false;
    // Raised before it is told, so the views receive the new level.
    kingdom->Upgrade();
    Tell(COMMAND_ID::CLIENT_SET_UPGRADE, {kingdom->ClientID, kingdom->Level});
    return true;
}

// Echoed as it is: each view corrects its copy of the other side's meter.
bool HostServerGameManager::OnCommandUpdateStaminaProcess(const Values::Stamina& report) {
    // The match's own meter is not corrected by this report.
    Tell(COMMAND_ID::CLIENT_SET_UPDATE_STAMINA_PROCESS, {report.clientID, report.stamina, report.theTime});
    return true;
}

// ---- kingdoms ----

ServerKingdom& HostServerGameManager::CreateNewServerKingdom(const KingdomJoin& join) {
    const bool isHome = IsHost(join.clientID);
    Ser_Kingdom data;
    data.ClientID = join.clientID;
    // Taken before the kingdom is added, so the ID equals its index: 0 for the first to join, 1
    // for the second. CheckLinks holds every squad to this.
    data.KingdomID = int(ServerKingdoms.size());
    data.KingdomName = join.name;
    data.KingdomTrophyScore = join.trophy;
    data.KingdomAnnounce = join.announce;
    data.KingdomLevel = join.playerLevel;
    data.Pillars = KingdomGrowth::BuildingsOf(join, data.KingdomID, isHome);
    // Kept behind a pointer, so references to a kingdom stay valid when the list grows for the
    // second one.
    ServerKingdoms.push_back(std::make_unique<ServerKingdom>(*this, data));
    ServerKingdom& kingdom = *ServerKingdoms.back();
    kingdom.MiniMap = join.miniMap;
    kingdom.EquippedKinds.assign(join.cards.begin(), join.cards.end());

    const Vec3 archers[] = {isHome ? Vec3(Place::BLUE_BOW_MAN_UP_POS_X, Place::BLUE_BOW_MAN_UP_POS_Y)
                                   : Vec3(Place::RED_BOW_MAN_UP_POS_X, Place::RED_BOW_MAN_UP_POS_Y),
                            isHome ? Vec3(Place::BLUE_BOW_MAN_DOWN_POS_X, Place::BLUE_BOW_MAN_DOWN_POS_Y)
                                   : Vec3(Place::RED_BOW_MAN_DOWN_POS_X, Place::RED_BOW_MAN_DOWN_POS_Y)};
    // The archers must be the first squads of their kingdom, upper then lower, since peers report
    // the arrival of squads 0 and 1 for them. They bypass Deploy and are not announced.
    for (const Vec3 place : archers)
        kingdom.AddNewArmy(SOLDIER_RACE::NoneRace, SOLDIER_CLASS::BowMan, join.kingdomLevel, 1, place);
    // Every kingdom needs its cannon: StateHash and the cannon spell use it without a test for
    // null.
    kingdom.CreateCannon(isHome ? Vec3(Place::BLUE_CANNON_POS_X, Place::BLUE_CANNON_POS_Y)
                                : Vec3(Place::RED_CANNON_POS_X, Place::RED_CANNON_POS_Y));
    return kingdom;
}

// A main pillar scores 2 and the other 1, so taking both gives 3. The score is raised before the
// owner reacts, so whatever that sets off reads the new total. An unknown attacker scores nothing,
// but the owner still reacts.
void HostServerGameManager::OnPillarDestroy(const ServerPillar& pillar, std::string_view clientIDAttacker) {
    if (ServerKingdom* const attacker = GetKingdom(clientIDAttacker))
        attacker->IncreaseScore(pillar.IsMainPillar ? 2 : 1);
    if (ServerKingdom* const owner = GetKingdom(pillar.ClientID)) owner->OnPillarDestroy();
}

// Needs both sides; with one missing there is no winner and the battle goes on.
void HostServerGameManager::OnKingdomCrush(std::string_view clientID) {
    const ServerKingdom *const crushed = GetKingdom(clientID), *const winner = GetOtherKingdom(clientID);
    if (crushed == nullptr || winner == nullptr) return;
    Log::Info("<>==### win: " + winner->ClientID + " " + std::to_string(winner->NumberScore) +
              " close: " + crushed->ClientID + " " + std::to_string(crushed->NumberScore));
    IsCompleteBattle = true;
    // The loser comes first in the parameters, and HeadlessPeer reads them by position.
    Tell(COMMAND_ID::CLIENT_SET_PILLAR_MAIN_DESTROYED,
         {crushed->ClientID, crushed->NumberScore, winner->ClientID, winner->NumberScore});
}

// ---- for tests and tools ----

uint64_t HostServerGameManager::StateHash() const {
    // FNV-1a over 32-bit words instead of bytes. The order of the values counts, so two runs agree
    // only if their kingdoms, squads and units also stand in the same order.
    uint64_t hash = 14695981039346656037u;
    const auto add = [&](auto... values) {
        const auto mix = [&](uint32_t value) { hash = (hash ^ value) * 1099511628211u; };
        const auto bits = [](auto value) {
            // Floats enter with their exact bits. Converted to integers, 1.25 and 1.5 would both
            // be 1 and small drifts between two runs would stay hidden.
            if constexpr (std::is_same_v<decltype(value), float>)
                return std::bit_cast<uint32_t>(value);
            else
                return uint32_t(value);
        };
        (mix(bits(values)), ...);
    };
    for (const std::unique_ptr<ServerKingdom>& kingdom : ServerKingdoms) {
        add(kingdom->Level, kingdom->NumberScore, kingdom->TeamCount, kingdom->StaminaManager.GetCurrentStamina());
        for (const std::unique_ptr<ServerPillar>& pillar : kingdom->Pillars) add(pillar->GetCurrentHp(), pillar->State);
        add(kingdom->Cannon->State);
        for (const ServerTeamSoldier* team : kingdom->TeamSoldiers) {
            add(team->TeamID, team->State(), team->Position().x, team->Position().y);
            for (const ServerSoldier* soldier : team->Soldiers) {
                const Vec3 position = soldier->GetPosition();
                // Of the buffs only the number is mixed in; a difference in their remaining time
                // shows once it affects another value.
                add(soldier->SoldierID, soldier->State(), soldier->GetCurrentHP(), position.x, position.y,
                    soldier->GetTimeToAttack(), int(soldier->BuffedList.size()));
            }
        }
    }
    return hash;
}

namespace {

// Unlike assert, this also works where NDEBUG is set, and it names the unit before it aborts.
void Demand(bool isSound, std::string_view what, const ServerSoldier& soldier) {
    if (isSound) return;
    Log::Error("battle: " + std::string(what) + ": " + std::string(NameOf(soldier.JobClass)) + " " +
               std::to_string(soldier.SoldierID) + " of squad " + std::to_string(soldier.TeamID) + ", client " +
               soldier.ClientID);
    std::abort();
}

bool IsFinite(Vec3 v) {
    return std::isfinite(v.x) && std::isfinite(v.y) && std::isfinite(v.z);
}

}  // namespace

void HostServerGameManager::CheckLinks() const {
    for (size_t k = 0; k < ServerKingdoms.size(); ++k) {
        const ServerKingdom& kingdom = *ServerKingdoms[k];
        // Squads and targets refer to kingdoms by index, so an ID that differs from the place in
        // the list would point at the wrong side.
        assert(kingdom.KingdomID == int(k) && kingdom.Pillars.size() == 2 && kingdom.Cannon != nullptr);
        assert(std::isfinite(kingdom.StaminaManager.GetCurrentStamina()));
        for (const ServerTeamSoldier* team : kingdom.TeamSoldiers) {
            assert(&team->Kingdom() == &kingdom && team->KingdomID == int(k) && team->TeamID < kingdom.TeamCount);
            for (const ServerSoldier* soldier : team->Soldiers) {
                // The link to the squad and the stored number must agree, since some code follows
                // the one and commands carry the other.
                Demand(&soldier->GetTeamSoldier() == team && soldier->TeamID == team->TeamID, "in a foreign squad",
                       *soldier);
                // One value that is not finite would spread through distances and timers, so it is
                // caught in the tick where it appears.
                Demand(IsFinite(soldier->GetPosition()) && std::isfinite(soldier->GetTimeToAttack()), "not a number",
                       *soldier);
                const IServerBattleObject* const target = soldier->GetEnemyTarget();
                if (target == nullptr) continue;
                // Having no target is fine, but a target must belong to the other side: kingdom 0
                // aims at 1 - 0 = 1, kingdom 1 at 0.
                Demand(target->GetIBattleObjectKingdomId() == 1 - int(k), "aims at its own side", *soldier);
            }
        }
    }
}
