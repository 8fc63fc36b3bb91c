// One side of the host's battle: how it grows, castle and wall, cannon, squads and score.
#pragma once

#include <array>
#include <memory>
#include <string>
#include <vector>

#include "battle/sim/KingdomGrowth.h"
#include "battle/sim/ServerCannon.h"
#include "battle/sim/ServerPillar.h"
#include "battle/sim/ServerTeamSoldier.h"
#include "foundation/CharacterSoldierKind.h"

class HostServerGameManager;

// What a kingdom is made from.
struct Ser_Kingdom {
    std::string ClientID;
    int KingdomID = 0;
    std::string KingdomName;
    int KingdomTrophyScore = 0;
    std::string KingdomAnnounce;
    int KingdomLevel = 0;                  // of the player, not of the battle
    std::vector<Ser_TeamController> Army;  // squads that it begins with
    std::array<Ser_Pillar, 2> Pillars;
};

class ServerKingdom : public KingdomGrowth {
public:
    ServerKingdom(HostServerGameManager& host, const Ser_Kingdom& kingdomData);
    ~ServerKingdom();
    ServerKingdom(const ServerKingdom&) = delete;
    ServerKingdom& operator=(const ServerKingdom&) = delete;

    int KingdomID = 0;  // place in the host's list
    std::string KingdomName;
    int KingdomTrophyScore = 0;
    MINI_MAP MiniMap{};
    std::string KingdomAnnounce;
    std::vector<CharacterSoldierKind> EquippedKinds;     // an empty slot has no class
    std::vector<std::unique_ptr<ServerPillar>> Pillars;  // the castle, the wall
    std::vector<ServerTeamSoldier*> TeamSoldiers;        // a dead one leaves on the next tick
    std::unique_ptr<ServerCannon> Cannon;
    int TeamCount = 0;  // squads ever added: the next one's id
    bool AvaibleUpgrade = false;
    int NumberScore = 0;

    HostServerGameManager& Host() const { return host_; }
    bool IsHome() const { return isHome_; }  // the side of the host's player, on the left
    // The direction of a difference in x: -1 or 1; of none, towards the enemy's castle.
    float SideOf(float difference) const { return difference > 0 || (difference == 0 && isHome_) ? 1.0f : -1.0f; }

    void UpdateKingdom(float updateTime);
    void StartBattle();
    void OnPillarDestroy();
    void IncreaseScore(int score) { NumberScore += score; }

    ServerTeamSoldier& AddNewArmy(const Ser_TeamController& teamData);
    // A squad of a card, with the talents of the equipped one; none for a card that has no units. Nothing is paid here.
    ServerTeamSoldier* AddNewArmy(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, int cardUpgradeLevel,
                                  Vec3 position, int targetTeamId = -1, int targetSoldierId = -1);
    // With these talents, and without the player's level.
    ServerTeamSoldier* AddNewArmy(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int level, int cardUpgradeLevel,
                                  Vec3 position, const TalentBranchIndices& talents);
    void SetKingdomID(int kingdomID);  // also of its squads, units and structures

    ServerPillar& GetMainPillar() const { return *Pillars[0]; }
    ServerPillar& GetWallPillar() const { return *Pillars[1]; }
    bool HasWall() const { return GetWallPillar().State != PILLAR_STATE::DEATH; }
    ServerPillar* GetPillar(size_t index) const { return index < Pillars.size() ? Pillars[index].get() : nullptr; }
    // Only those still on the field.
    ServerTeamSoldier* GetTeamSoldierFromKingdom(int teamID) const;
    ServerSoldier* GetSoldierFromKingdom(int teamID, int soldierID) const;

    TalentBranchIndices GetEquippedCharacterKindTalentBranchIndices(SOLDIER_CLASS soldierClass) const;
    int GetEquippedCharacterCardUpgradeLevel(SOLDIER_CLASS soldierClass) const;

    void CreateCannon(Vec3 position);
    void Upgrade();        // one level up, as far as there is one
    void UpgradeForTut();  // with the tutorial's fixed values

    // Whom the other side can hit, packed for the search that every unit runs in every tick.
    struct Target {
        Vec2 position;
        float boundRange;
        SOLDIER_TYPE type;  // SPELL while the unit hides from aimed hits: nobody aims at spells
        ServerSoldier* soldier;
    };
    const std::vector<Target>& Targets();
    void TargetsChanged() { targetsAreStale_ = true; }

    const std::vector<std::unique_ptr<ServerTeamSoldier>>& AllTeams() const { return allTeams_; }  // dead ones too

private:
    ServerTeamSoldier* AddSquadOf(Ser_Soldier record, Vec3 position, int targetTeamId, int targetSoldierId);
    void UpgradeUnitsAndBuildings(bool withCardLevels);

    HostServerGameManager& host_;
    const bool isHome_;
    // An arrow may outlive its archer: squads and their units stay until the battle ends.
    std::vector<std::unique_ptr<ServerTeamSoldier>> allTeams_;
    std::vector<Target> targets_;
    bool targetsAreStale_ = true;
};
