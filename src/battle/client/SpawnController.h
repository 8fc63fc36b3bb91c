// The player's deploy input: a pressed card's squad follows the finger under the rules of placement; let go, it asks
// the host for a deploy and waits for the answer.
#pragma once

#include <vector>

#include "foundation/Enums.h"
#include "foundation/VellGameObject.h"

class AlertObjectManager;
class ClientKingdom;
class ClientTeamSoldier;

// A squad that was let go, until the host has confirmed it.
struct PendingClientTeam {
    Ref<ClientTeamSoldier> PendingTeam;
    int ID = 0;
    float secondsToEnd = 15;
};

class SpawnController : public VellGameObject {
public:
    static inline int CurrentActiveFingerID = -1;  // holds the present placement; shared with the hand

    void Initialize();
    void UpdateSpawnController(float updateTime);
    // With input the squad follows the active finger; without, it waits for the next touch on the field.
    void BeginSpawn(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int cost, int level, int cardUpgradeLevel,
                    Ref<ClientKingdom> kingdom, bool isHasInput);
    // Deploys the squad or takes it back, and says and tells the hand which. isDrag false: a touch on the field places
    // a card that was selected before.
    bool EndSpawn(bool isDrag);
    bool CanDeploy() const { return canDeploy_; }
    bool IsOverField() const { return !isOutside_; }
    void ClearSpawnningSoldier();
    Ref<ClientTeamSoldier> GetDraggingSelectedTeam() const;
    Ref<ClientTeamSoldier> PullPendingClientTeam(int pendingID);
    // Again, of a new host: the lost one has answered none of these.
    void AskForPendingTeams() const;
    std::vector<Ref<ClientTeamSoldier>> WaitingTeams() const;

    void Describe(Fields& f) override;
    void Created() override;
    void Destroyed() override { CurrentActiveFingerID = -1; }

private:
    void TouchUpdate(float updateTime);
    void NoteRestingFingers();
    void UpdatePendingTeams(float updateTime);
    void UpdateSolderTeamSpawn(ClientTeamSoldier& team, float updateTime, Vec2 touchPosition);
    bool UpdateRightDeployPosition(ClientTeamSoldier& team);
    void PushOffStructures(ClientTeamSoldier& team);
    Vec3 GetRightDeployBallistaPosition(const ClientTeamSoldier& team) const;
    void RefuseForOtherReasons(const ClientTeamSoldier& team);
    void Deploy(ClientTeamSoldier& team);
    static void AskForDeploy(const PendingClientTeam& pending);
    void ForgetTeam();

    Ref<AlertObjectManager> alerts_;
    float MAX_SPEED = 100, MIN_SPEED = 10;  // of the squad behind the finger: free, and while a structure pushes it off
    float speed_ = MAX_SPEED;

    Ref<ClientKingdom> kingdom_;  // of the dragged squad; none when no card is being placed
    int newTeamID_ = -1;
    bool isInputDown_ = false;         // a card is being placed
    bool isWaitingForTouch_ = false;   // it was selected, and no finger moves it yet
    std::vector<int> restingFingers_;  // lay there before the card was touched, and don't mean it
    bool isOutside_ = true;            // where no squad can stand: it is not seen there
    bool canDeploy_ = false;
    std::vector<PendingClientTeam> pendingTeams_;
    int pendingCount_ = 0;
};
