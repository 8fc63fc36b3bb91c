// Swings at all in front of it, and makes its whole side faster when it arrives.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Centaurus : public ServerSoldier {
public:
    void Attack() override;
    void OnDeployCompleted() override;

private:
    void AddBuffMoveSpeedEffectToUnit(ServerSoldier& soldier) const;
};
