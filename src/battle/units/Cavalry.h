// Charges: the first hit after a ride is half as strong again.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Cavalry : public ServerSoldier {
public:
    void UpdateSoldierMarching(float updateTime) override;
    void UpdateSoldierFind(float updateTime) override;
    void Attack() override;

private:
    float DistanceAllowFirstAttack_ = 0;  // ridden since the last hit
};
