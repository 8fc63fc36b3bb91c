#include "battle/sim/HostServerGameManager.h"

#include <algorithm>
#include <bit>
#include <cassert>
#include <cmath>
#include <cstdlib>

#include "battle/net/CommandText.h"
#include "battle/net/MatchConnection.h"
#include "battle/net/PipeCommandController.h"
#include "battle/sim/BattlefieldLayout.h"
#include "design/DesignHelper.h"
#include "engine/core/Log.h"
#include "foundation/PreDefinePosition.h"

using Place = PRE_DEFINE_POSITION;

HostServerGameManager::HostServerGameManager(MatchServices& services, std::string homeClientID)
    : services_(services), homeClientID_(std::move(homeClientID)) {}
HostServerGameManager::~HostServerGameManager() = default;

void HostServerGameManager::UpdateGame(float updateTime) {
    if (IsCompleteBattle) return;
    for (const std::unique_ptr<ServerKingdom>& kingdom : ServerKingdoms) kingdom->UpdateKingdom(updateTime);
#ifndef __OPTIMIZE__
    CheckLinks();
#endif
}

void HostServerGameManager::Tell(COMMAND_ID id, std::span<const Parameter> parameters) const {
    services_.pipe.AddCommand(int32_t(services_.KeyFrameIndex), id, parameters);
}

ServerKingdom* HostServerGameManager::GetKingdom(std::string_view clientID) const {
    for (const std::unique_ptr<ServerKingdom>& kingdom : ServerKingdoms)
        if (kingdom->ClientID == clientID) return kingdom.get();
    return nullptr;
}

ServerKingdom* HostServerGameManager::GetOtherKingdom(std::string_view clientID) const {
    for (const std::unique_ptr<ServerKingdom>& kingdom : ServerKingdoms)
        if (kingdom->ClientID != clientID) return kingdom.get();
    return nullptr;
}

// ---- inputs ----

void HostServerGameManager::ExcuteCommand(const Command& command) {
    bool isSound = true;
    switch (command.CommandID) {
        case COMMAND_ID::READY: isSound = OnCommandClientReady(command); break;
        case COMMAND_ID::READY_TO_FIGHT: isSound = OnCommandReadyToFight(command); break;
        case COMMAND_ID::NEW_KINGDOM_JOIN: isSound = OnCommandNewKingdomJoin(command); break;
        case COMMAND_ID::DEPLOY_COMPLETE: isSound = OnCommandCompletedDeploying(command); break;
        case COMMAND_ID::SPAWN_ARMY: isSound = OnCommandSpawnArmy(command); break;
        case COMMAND_ID::KINGDOM_UPGRADE: isSound = OnCommandUpgradeKingdom(command); break;
        case COMMAND_ID::UPDATE_STAMINA_PROCESS: isSound = OnCommandUpdateStaminaProcess(command); break;
        default: break;  // effects come back with the batch
    }
    if (!isSound) Log::Warning("battle: dropped the input " + CommandText::Readable(command));
}

bool HostServerGameManager::OnCommandClientReady(const Command& command) {
    const std::string clientID = command.Text(0);
    if (clientID.empty() || std::count(handledClientList_.begin(), handledClientList_.end(), clientID) != 0)
        return false;
    handledClientList_.push_back(clientID);
    if (ServerKingdom* const kingdom = GetKingdom(clientID)) kingdom->KingdomName = command.Text(1);

    if (handledClientList_.size() == 1) {
        if (services_.connection != nullptr) services_.connection->StartWaitForAllReady();
        return true;
    }
    if (services_.connection != nullptr) services_.connection->StopWaitForAllReady();
    const ServerKingdom *const home = GetKingdom(homeClientID_), *const other = GetOtherKingdom(homeClientID_);
    Tell(COMMAND_ID::CLIENT_READY_START_BATTLE,
         {home != nullptr ? home->KingdomName : "", other != nullptr ? other->KingdomName : ""});
    return true;
}

bool HostServerGameManager::OnCommandReadyToFight(const Command& command) {
    ServerKingdom* const kingdom = GetKingdom(command.Text(0));
    if (kingdom == nullptr) return false;
    kingdom->StartBattle();
    Tell(COMMAND_ID::CLIENT_SET_KINGDOM_START_BATTLE, {kingdom->ClientID});
    kingdom->StaminaManager.StartRunning();
    kingdom->UpgradeManager.StartRunning();
    return true;
}

bool HostServerGameManager::OnCommandNewKingdomJoin(const Command& command) {
    const std::optional<KingdomJoin> join = KingdomJoin::Read(command);
    // Two sides, each once: every squad names its side by its place in the list.
    if (!join || join->clientID.empty() || GetKingdom(join->clientID) != nullptr || ServerKingdoms.size() == 2)
        return false;
    CreateNewServerKingdom(*join);
    return true;
}

bool HostServerGameManager::OnCommandCompletedDeploying(const Command& command) {
    const std::optional<int> teamID = command.ReadInt(1);
    if (!teamID) return false;
    const ServerKingdom* const kingdom = GetKingdom(command.Text(0));
    ServerTeamSoldier* const team = kingdom != nullptr ? kingdom->GetTeamSoldierFromKingdom(*teamID) : nullptr;
    if (team == nullptr) return true;  // it may have died on arrival
    team->SetMarchingState();
    team->OnDeployCompleted();
    return true;
}

bool HostServerGameManager::OnCommandSpawnArmy(const Command& command) {
    ServerKingdom* const kingdom = GetKingdom(command.Text(0));
    if (kingdom == nullptr) return false;
    for (size_t i = 6; i < 9; ++i)
        if (CommandText::IsEndlessNumber(command.Text(i))) return false;
    const int level = command.Int(4, 1), cardLevel = command.Int(5, 1);
    if (level > GAME_SETTING::MAX_LEVEL || cardLevel > GAME_SETTING::CARD_UPGRADE_MAX_LEVEL) return false;
    const Vec3 position{command.Float(6), command.Float(7), command.Float(8)};
    const float farthest = BattlefieldLayout::Get().maxMapSpawnX;
    if (std::fabs(position.x) > farthest || std::fabs(position.y) > farthest) return false;
    return Deploy(*kingdom, command.Int(1), command.Enum<SOLDIER_RACE>(2), command.Enum<SOLDIER_CLASS>(3), level,
                  cardLevel, position, command.Int(9, -1), command.Int(10, -1));
}

void HostServerGameManager::UseSpawnCommand(const std::string& clientID, SOLDIER_RACE soldierRace,
                                            SOLDIER_CLASS soldierClass, int level, int cardUpgradeLevel,
                                            Vec3 position) {
    constexpr int SUMMONED = -10;
    if (ServerKingdom* const kingdom = GetKingdom(clientID))
        Deploy(*kingdom, SUMMONED, soldierRace, soldierClass, level, cardUpgradeLevel, position, -1, -1);
}

bool HostServerGameManager::Deploy(ServerKingdom& kingdom, int pendingID, SOLDIER_RACE race, SOLDIER_CLASS soldierClass,
                                   int level, int cardUpgradeLevel, Vec3 position, int targetTeamId,
                                   int targetSoldierId) {
    ServerTeamSoldier* const team =
        kingdom.AddNewArmy(race, soldierClass, level, cardUpgradeLevel, position, targetTeamId, targetSoldierId);
    if (team == nullptr) return false;
    team->SetDeployState();
    Tell(COMMAND_ID::CLIENT_SET_TEAM_START_DEPLOY, {kingdom.ClientID, pendingID, team->TeamID, race, soldierClass,
                                                    level, cardUpgradeLevel, position.x, position.y, position.z});
    return true;
}

bool HostServerGameManager::OnCommandUpgradeKingdom(const Command& command) {
    ServerKingdom* const kingdom = GetKingdom(command.Text(0));
    if (kingdom == nullptr) return false;
    kingdom->Upgrade();
    Tell(COMMAND_ID::CLIENT_SET_UPGRADE, {kingdom->ClientID, kingdom->Level});
    return true;
}

// Echoed as it is: each view corrects its copy of the other side's meter.
bool HostServerGameManager::OnCommandUpdateStaminaProcess(const Command& command) {
    const std::optional<float> stamina = command.ReadFloat(1), time = command.ReadFloat(2);
    if (!stamina || !time) return false;
    Tell(COMMAND_ID::CLIENT_SET_UPDATE_STAMINA_PROCESS, {command.Text(0), *stamina, *time});
    return true;
}

// ---- kingdoms ----

ServerKingdom& HostServerGameManager::CreateNewServerKingdom(const KingdomJoin& join) {
    const bool isHome = IsHost(join.clientID);
    const int kingdomLevel = join.kingdomLevel, playerLevel = join.playerLevel;
    Ser_Kingdom data;
    data.ClientID = join.clientID;
    data.KingdomID = int(ServerKingdoms.size());
    data.KingdomName = join.name;
    data.KingdomTrophyScore = join.trophy;
    data.KingdomAnnounce = join.announce;
    data.KingdomLevel = playerLevel;
    data.Pillars = {DesignHelper::GetDesignPillarMain(kingdomLevel, playerLevel),
                    DesignHelper::GetDesignPillarWall(kingdomLevel, playerLevel)};
    const Vec2 places[] = {{isHome ? Place::BLUE_CASTLE_POS_X : -Place::BLUE_CASTLE_POS_X, Place::BLUE_CASTLE_POS_Y},
                           isHome ? Vec2{Place::BLUE_WALL_POS_X, Place::BLUE_WALL_POS_Y}
                                  : Vec2{Place::RED_WALL_POS_X, Place::RED_WALL_POS_Y}};
    for (int i = 0; i < 2; ++i) {
        Ser_Pillar& pillar = data.Pillars[size_t(i)];
        pillar.ClientID = join.clientID;
        pillar.KingdomID = data.KingdomID;
        pillar.PillarID = i;
        pillar.State = PILLAR_STATE::LIVE;
        pillar.PositionX = places[i].x;
        pillar.PositionY = places[i].y;
        pillar.PositionZ = 0;
    }
    ServerKingdoms.push_back(std::make_unique<ServerKingdom>(*this, data, DesignHelper::GetDesignOverall(1)));
    ServerKingdom& kingdom = *ServerKingdoms.back();
    kingdom.MiniMap = join.miniMap;
    kingdom.EquippedKinds.assign(join.cards.begin(), join.cards.end());

    const Vec3 archers[] = {isHome ? Vec3(Place::BLUE_BOW_MAN_UP_POS_X, Place::BLUE_BOW_MAN_UP_POS_Y)
                                   : Vec3(Place::RED_BOW_MAN_UP_POS_X, Place::RED_BOW_MAN_UP_POS_Y),
                            isHome ? Vec3(Place::BLUE_BOW_MAN_DOWN_POS_X, Place::BLUE_BOW_MAN_DOWN_POS_Y)
                                   : Vec3(Place::RED_BOW_MAN_DOWN_POS_X, Place::RED_BOW_MAN_DOWN_POS_Y)};
    for (const Vec3 place : archers)
        kingdom.AddNewArmy(SOLDIER_RACE::NoneRace, SOLDIER_CLASS::BowMan, kingdomLevel, 1, place);
    kingdom.CreateCannon(isHome ? Vec3(Place::BLUE_CANNON_POS_X, Place::BLUE_CANNON_POS_Y)
                                : Vec3(Place::RED_CANNON_POS_X, Place::RED_CANNON_POS_Y));
    return kingdom;
}

// The wall before the castle makes 3 points, the castle alone 1.
void HostServerGameManager::OnPillarDestroy(std::string_view clientID, std::string_view clientIDAttacker) {
    if (ServerKingdom* const attacker = GetKingdom(clientIDAttacker))
        attacker->IncreaseScore(attacker->NumberScore < 1 ? 1 : 2);
    if (ServerKingdom* const owner = GetKingdom(clientID)) owner->OnPillarDestroy();
}

void HostServerGameManager::OnKingdomCrush(std::string_view clientID) {
    // A ball in flight may bring the other castle down as well: the first one decides.
    if (IsCompleteBattle) return;
    const ServerKingdom *const crushed = GetKingdom(clientID), *const winner = GetOtherKingdom(clientID);
    if (crushed == nullptr || winner == nullptr) return;
    IsCompleteBattle = true;
    Tell(COMMAND_ID::CLIENT_SET_PILLAR_MAIN_DESTROYED,
         {crushed->ClientID, crushed->NumberScore, winner->ClientID, winner->NumberScore});
}

// ---- for tests and tools ----

uint64_t HostServerGameManager::StateHash() const {
    uint64_t hash = 14695981039346656037u;
    const auto add = [&](auto... values) {
        const auto mix = [&](uint32_t value) { hash = (hash ^ value) * 1099511628211u; };
        const auto bits = [](auto value) {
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
                add(soldier->SoldierID, soldier->State(), soldier->GetCurrentHP(), position.x, position.y,
                    soldier->GetTimeToAttack(), int(soldier->BuffedList.size()));
            }
        }
    }
    return hash;
}

namespace {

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
        assert(kingdom.KingdomID == int(k) && kingdom.Pillars.size() == 2 && kingdom.Cannon != nullptr);
        assert(std::isfinite(kingdom.StaminaManager.GetCurrentStamina()));
        for (const ServerTeamSoldier* team : kingdom.TeamSoldiers) {
            assert(&team->Kingdom() == &kingdom && team->KingdomID == int(k) && team->TeamID < kingdom.TeamCount);
            for (const ServerSoldier* soldier : team->Soldiers) {
                Demand(&soldier->GetTeamSoldier() == team && soldier->TeamID == team->TeamID, "in a foreign squad",
                       *soldier);
                Demand(IsFinite(soldier->GetPosition()) && std::isfinite(soldier->GetTimeToAttack()), "not a number",
                       *soldier);
                const IServerBattleObject* const target = soldier->GetEnemyTarget();
                if (target == nullptr) continue;
                Demand(target->GetIBattleObjectKingdomId() == 1 - int(k), "aims at its own side", *soldier);
            }
        }
    }
}
