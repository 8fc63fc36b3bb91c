// The view of one side of a battle: who plays it, how it grows, its squads, castle, wall and cannon.
#pragma once

#include <map>
#include <span>
#include <string>
#include <unordered_map>
#include <vector>

#include "battle/client/IClientBattleObject.h"
#include "battle/sim/KingdomGrowth.h"
#include "design/Ser_Soldier.h"
#include "foundation/CharacterSoldierKind.h"
#include "foundation/VellGameObject.h"

class ClientCannon;
class ClientCastle;
class ClientPillar;
class ClientSoldier;
class ClientTeamSoldier;
class ClientWall;
struct KingdomJoin;
struct KingdomJSONData;

class ClientKingdom : public VellGameObject, public KingdomGrowth {
public:
    int KingdomID = 0;  // 0: the player at this device
    std::string KingdomName;
    int KingdomTrophyScore = 0;
    std::string KingdomAnnounce;
    MINI_MAP MiniMap{};
    std::vector<Ref<ClientTeamSoldier>> Army;                   // dead squads leave it
    std::unordered_map<int, CharacterSoldierKind> FallenTeams;  // those, by their number
    struct Fallen {
        int worth;
        Vec3 place;
    };
    std::map<std::pair<int, int>, Fallen> FallenSoldiers;  // by squad and number
    std::vector<Ref<ClientPillar>> Pillars;                // the castle, then the wall
    Ref<ClientCannon> Cannon;
    int toldLevel = 1;  // the own side rises before the host says so
    int TeamCount = 0;  // squads ever added: the provisional id of the next
    bool ServerUpgradeAvaible = false;
    int Scores = 0;
    Victim lastVictim;  // of the spell that this side has asked for
    // The deck as it joined, and the wall's archer at the end.
    std::vector<SOLDIER_RACE> SoldierRaces;
    std::vector<SOLDIER_CLASS> SoldierClasses;
    std::vector<SOLDIER_SKIN_TYPE> SoldierSkinTypes;
    std::vector<int> SoldierCardUpgradeLevels;

    void Initialize(const KingdomJoin& join, int kingdomID);
    void AssignEquipmentSoldiers(std::span<const CharacterSoldierKind> cards);
    void SetClientID(const std::string& clientID);  // also of all that belongs to it
    void CreateCannon(Vec3 position);
    void UpdateKingdom(float updateTime);
    void StartBattle();

    // Returns the card's cost; the new squad is the last of the army. A card that has no units adds none.
    int AddNewTeam(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, int cardUpgradeLevel, Vec3 position);
    void AddNewTeam(Ref<ClientTeamSoldier> team);        // one that waited for the host
    Ref<ClientTeamSoldier> PullTeamSoldier(int teamID);  // out of the army, still standing
    void RemoveTeamFromKingdom(int teamID);              // gone at once
    void NoteFallen(const ClientSoldier& soldier);  // a bat's view goes when it has burst, perhaps before it is told
    Ref<ClientTeamSoldier> GetTeamSoldierFromKingdom(int teamID) const;
    Ref<ClientSoldier> GetSoldierFromKingdom(int teamID, int soldierID) const;
    Ref<ClientCastle> GetMainCastle() const;
    Ref<ClientWall> GetWall() const;

    // What a unit of this side has by its owner's talents, which joined with the deck.
    Ser_Soldier GetUnitRecord(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, int cardUpgradeLevel) const;
    SOLDIER_SKIN_TYPE GetSkin(SOLDIER_CLASS soldierClass) const;
    std::vector<CharacterSoldierKind> Cards() const;  // the deck as it joined, and the wall's archer

    void Upgrade();
    void UpgradeForTut();  // with a cooldown, and without a titan
    void Victory();
    void Lose();
    void PlayUpgradePointEffect(int numPoint, Vec2 beginPos);  // in canvas units
    void ImportNetworkData(const KingdomJSONData& data);

private:
    bool IsHome() const { return KingdomID == 0; }
    void RaiseAll();  // that stands on the field, to today's level

    std::vector<TalentBranchIndices> talents_;  // of each card of the deck
    float secondsSinceSetUp_ = 0;
};
