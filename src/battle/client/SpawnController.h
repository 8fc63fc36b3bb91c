// The player's deploy input: a pressed card's squad follows the finger under the rules of placement; let go, it asks the
// host for a deploy and waits for the answer.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "foundation/Enums.h"
#include "foundation/VellGameObject.h"

class ClientKingdom;
class ClientTeamSoldier;

class SpawnController : public VellGameObject {
public:
    static inline int CurrentActiveFingerID = -1;  // holds the present placement; shared with the hand

    void Initialize();
    void UpdateSpawnController(float updateTime);
    void BeginSpawn(SOLDIER_RACE race, SOLDIER_CLASS soldierClass, int cost, int level, int cardUpgradeLevel,
                    Ref<ClientKingdom> kingdom, bool isHasInput);
    void EndSpawn(bool isDrag);
    bool CanDeploy() const;
    void ClearSpawnningSoldier();
    Ref<ClientTeamSoldier> GetDraggingSelectedTeam() const;
    Ref<ClientTeamSoldier> PullPendingClientTeam(int pendingID);
};
