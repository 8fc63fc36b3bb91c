// The view of one side of a battle: who plays it, its squads, castle, wall and cannon, and its own copies of the meters.
#pragma once

#include <string>
#include <vector>

#include "battle/sim/StaminaObject.h"
#include "design/Ser_Pillar.h"
#include "foundation/VellGameObject.h"

class ClientCannon;
class ClientCastle;
class ClientPillar;
class ClientSoldier;
class ClientTeamSoldier;
class ClientWall;

// Who a side is, as it joined.
struct KingdomIdentity {
    std::string clientID;
    int kingdomID = 0;  // 0: the player at this device
    std::string name;
    int trophyScore = 0;
    std::string announce;
    int playerLevel = 1;
    MINI_MAP miniMap{};
};

class ClientKingdom : public VellGameObject {
public:
    std::string ClientID;
    int KingdomID = 0;
    std::string KingdomName;
    int KingdomTrophyScore = 0;
    std::string KingdomAnnounce;
    int KingdomPlayerLevel = 1;
    MINI_MAP MiniMap{};
    StaminaObject StaminaManager;
    UpgradeObject UpgradeManager;
    std::vector<Ref<ClientTeamSoldier>> Army;  // dead squads leave it
    std::vector<Ref<ClientPillar>> Pillars;    // the castle, then the wall
    Ref<ClientCannon> Cannon;
    int Level = 1;      // in this battle
    int TeamCount = 0;  // squads ever added: the provisional id of the next
    bool ServerUpgradeAvaible = false;
    int Scores = 0;
    // The deck as it joined, and the wall's archer at the end.
    std::vector<SOLDIER_RACE> SoldierRaces;
    std::vector<SOLDIER_CLASS> SoldierClasses;
    std::vector<SOLDIER_SKIN_TYPE> SoldierSkinTypes;
    std::vector<int> SoldierCardUpgradeLevels;

    void Initialize(const KingdomIdentity& identity, const std::vector<Ser_Pillar>& pillars, const Ser_OverallParameters& overall);
    void CreateCannon(Vec3 position);
    void UpdateKingdom(float updateTime);
    void StartBattle();

    // Returns the card's cost; the new squad is the last of the army.
    int AddNewTeam(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, int cardUpgradeLevel, Vec3 position);
    void AddNewTeam(Ref<ClientTeamSoldier> team);                // one that waited for the host
    Ref<ClientTeamSoldier> PullTeamSoldier(int teamID);          // out of the army, still standing
    void RemoveTeamFromKingdom(int teamID);                      // gone at once
    Ref<ClientTeamSoldier> GetTeamSoldierFromKingdom(int teamID) const;
    Ref<ClientSoldier> GetSoldierFromKingdom(int teamID, int soldierID) const;
    Ref<ClientCastle> GetMainCastle() const;
    Ref<ClientWall> GetWall() const;

    void Upgrade();
    void Victory();
    void Lose();
    void PlayUpgradePointEffect(int numPoint, Vec2 beginPos);  // in canvas units
};
