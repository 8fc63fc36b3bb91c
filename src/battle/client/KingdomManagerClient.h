// The client side of a battle: both kingdoms as views, the start of the battle, and the one place through which a command
// changes what is seen.
#pragma once

#include <string>
#include <vector>

#include "battle/client/TimeMananger.h"
#include "battle/net/Command.h"
#include "foundation/VellGameObject.h"

class ClientKingdom;
class ClientSoldier;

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
    void InitializeKingdom(const std::string& clientID, bool isHost, const std::string& name);
    void UpdateClient(float updateTime);
    // An error in a value drops this command, never its neighbours.
    void ExecuteCommand(const Command& command);

    // A card of the hand is pressed: its squad follows the finger.
    void CreateSelectTeamCharacter(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int cost, int level, int cardUpgradeLevel,
                                   bool isHasInput);
    Ref<ClientSoldier> GetNearestEnemyTargetForHome(std::string_view clientID, Vec3 position, float boundRange,
                                                    float rangeFind, std::span<const SOLDIER_TYPE> attackTypes) const;
};
