// Titans land with a blow that stuns all around them, and every hit reaches the units around the target.
#pragma once

#include "battle/sim/ServerSoldier.h"

class BaseTitan : public ServerSoldier {
public:
    void OnDeployCompleted() override;
    void Attack() override;
    bool CheckIntoSoldierAttackRange(ServerSoldier& targetSoldier) override;
};
