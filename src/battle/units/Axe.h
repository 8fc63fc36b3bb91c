// Its swing also hits every enemy on the ground around it.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Axe : public ServerSoldier {
public:
    void Attack() override;
};
