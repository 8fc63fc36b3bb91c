// The archer on a castle wall. It never moves, shoots only units, cannot be attacked and dies with its wall.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Bowman : public ServerSoldier {
public:
    void UpdateSoldierFind(float updateTime) override;
    void Attack() override;
    bool StandsOnWall() const override { return true; }
    bool NeverMarches() const override { return true; }
};
