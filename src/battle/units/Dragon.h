// Its lightning jumps on from the unit that it strikes to others nearby.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Dragon : public ServerSoldier {
public:
    void Attack() override;

private:
    void OnArrowDropped();
    void StartChain(ServerSoldier& soldier) const;
};
