// The client side of a battle: both kingdoms as views, the start of the battle and its end, and the one place through
// which a command changes what is seen.
#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "battle/client/TimeMananger.h"
#include "battle/net/Command.h"
#include "engine/core/Routine.h"
#include "foundation/VellGameObject.h"

class ClientKingdom;
class ClientSoldier;
class CommandExecutor;
struct CharacterSoldierKind;
struct KingdomJoin;

class KingdomManagerClient : public VellGameObject {
public:
    KingdomManagerClient();
    ~KingdomManagerClient() override;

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
    void SetClientID(const std::string& id);                                        // also of all that is this player's
    static void BlindTutorSlot(std::span<const CharacterSoldierKind> defaultList);  // the deck that will join
    // Sends this player's kingdom to the host.
    void InitializeKingdom(const std::string& clientID, bool isHost);
    void RefreshWorldScaleX(bool isHost);
    void UpdateClient(float updateTime);
    // An error in a value drops this command, never its neighbours.
    void ExecuteCommand(const Command& command);
    void OnCommandNewKingdomJoin(const KingdomJoin& join);
    void OnCommandReadyStartBattle(const std::string& hostName, const std::string& clientName);
    void OnCommandKingdomStartBattle(std::string_view clientID);

    // A card of the hand is pressed: its squad follows the finger.
    void CreateSelectTeamCharacter(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int cost, int level,
                                   int cardUpgradeLevel, bool isHasInput);
    Ref<ClientSoldier> GetNearestEnemyTargetForHome(std::string_view clientID, Vec3 position, float boundRange,
                                                    float rangeFind, std::span<const SOLDIER_TYPE> attackTypes) const;
    // Once in a battle; a second call does nothing. Who is not crushed has won.
    void EndGameProcess(const std::string& crushedClientID, int crushedNumberScore, const std::string& winClientID,
                        int winNumberScore, bool disconnect = false);

private:
    Ref<ClientKingdom> CreateInitKingdom(const KingdomJoin& join, int kingdomID);
    void CreateEquippSlots(const KingdomJoin& join, bool isEnemy);
    void PrepareForBattle();
    Routine ShowStart(std::string hostName, std::string clientName);
    void StartFight();

    std::unique_ptr<CommandExecutor> executor_;
};
