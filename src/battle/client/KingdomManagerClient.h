// The client side of a battle: both kingdoms as views, the start of the battle and its end, and the one place through
// which a command changes what is seen.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "battle/client/TimeMananger.h"
#include "battle/net/Command.h"
#include "engine/core/Routine.h"
#include "foundation/VellGameObject.h"

class ClientKingdom;
class ClientPillar;
class ClientSoldier;
class ClientTeamSoldier;
struct KingdomJoin;

class KingdomManagerClient : public VellGameObject {
public:
    Vec3 WorldScale;  // x is -1 on a guest
    TimeMananger BattleTimeManager;
    std::string ClientID;  // of the player at this device
    Ref<ClientKingdom> Kingdom;
    std::vector<Ref<ClientKingdom>> RemoteKingdoms;

    Ref<ClientKingdom> HomeKingdom() const { return Kingdom; }
    Ref<ClientKingdom> EnemyKingdom() const { return RemoteKingdoms.empty() ? nullptr : RemoteKingdoms.front(); }
    Ref<ClientKingdom> GetKingdom(std::string_view clientID) const;
    const std::string& GetClientID() const { return ClientID; }

    void Initialize();
    // Sends this player's kingdom to the host.
    void InitializeKingdom(const std::string& clientID, bool isHost);
    void RefreshWorldScaleX(bool isHost);
    void UpdateClient(float updateTime);
    // An error in a value drops this command, never its neighbours.
    void ExecuteCommand(const Command& command);

    // A card of the hand is pressed: its squad follows the finger.
    void CreateSelectTeamCharacter(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int cost, int level,
                                   int cardUpgradeLevel, bool isHasInput);
    Ref<ClientSoldier> GetNearestEnemyTargetForHome(std::string_view clientID, Vec3 position, float boundRange,
                                                    float rangeFind, std::span<const SOLDIER_TYPE> attackTypes) const;
    // Once in a battle; a second call does nothing.
    void EndGameProcess(const std::string& crushedClientID, int crushedNumberScore, const std::string& winClientID,
                        int winNumberScore);

private:
    void OnCommandNewKingdomJoin(const KingdomJoin& join);
    Ref<ClientKingdom> CreateInitKingdom(const KingdomJoin& join, int kingdomID);
    void CreateEquippSlots(const KingdomJoin& join, bool isEnemy);
    void PrepareForBattle();
    void OnCommandReadyStartBattle(const std::string& hostName, const std::string& clientName);
    Routine ShowStart(std::string hostName, std::string clientName);
    void StartFight();
    void OnCommandKingdomStartBattle(std::string_view clientID);

    // What the values of a command name. None when it does not exist on this peer.
    Ref<ClientKingdom> KingdomAt(const Command& command, size_t index) const;
    Ref<ClientTeamSoldier> TeamAt(const Command& command, size_t kingdom, size_t team) const;
    Ref<ClientSoldier> SoldierAt(const Command& command, size_t kingdom, size_t team, size_t soldier) const;
    Ref<ClientPillar> PillarAt(const Command& command, size_t kingdom, size_t pillar) const;
    Vec3 PlaceAt(const Command& command, size_t x) const;  // x and y, as this player sees them

    void Dispatch(const Command& command);
    void DispatchToSoldier(const Command& command, ClientSoldier& soldier);
    void OnCommandPillarDestroyed(ClientPillar& pillar);
    void OnCommandPillarInjureState(const Command& command, ClientPillar& pillar);
    void OnCommandSetSoldierDeathState(ClientSoldier& soldier);
    void OnCommandSetTeamTarget(const Command& command, ClientTeamSoldier& team);
    void OnCommandSetTeamStartDeploy(const Command& command);
    void OnCommandSetGameData(const Command& command);
    void OnCommandCannonBallDropped(const Command& command);
    // A loss of one side brings the other one nearer to its next level.
    void RewardLoss(bool isHomeLoss, int points, Vec3 place);
};
