// A shooter that lets go of a castle or wall after each round, so that it notices units that have come near.
#pragma once

#include "battle/sim/ServerSoldier.h"

class RestlessShooter : public ServerSoldier {
public:
    void DoneAttackRound() override;
};
