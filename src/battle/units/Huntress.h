// Leaves a castle or wall as soon as another enemy is nearer.
#pragma once

#include "battle/units/Archer.h"

class Huntress : public Archer {
public:
    void DoneAttackRound() override;
};
