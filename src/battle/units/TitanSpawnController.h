// Which titan belongs to an arena, and how one comes without a card.
#pragma once

#include <string>

#include "engine/core/Math.h"
#include "foundation/Enums.h"

class NetworkServerController;

class TitanSpawnController {
public:
    // What a kingdom of this level gets: the small titan of its arena below level 3, then the big one.
    static SOLDIER_CLASS GetTitanSoldierClass(MINI_MAP mapID, int level);

    explicit TitanSpawnController(NetworkServerController& network) : network_(network) {}
    // Asks the host for the titan like for any card. The level only decides between small and big.
    void SpawnTitan(MINI_MAP mapID, const std::string& clientID, Vec3 position, int titanLevel);

    // How much stronger, as a share, titans have become by those before them. Nothing counts them: all come alike.
    float GetStackPower() const;
    int GetNumberStackPower() const { return NumberPowerStack_; }

private:
    NetworkServerController& network_;
    int NumberPowerStack_ = -1;
};
