// The archer on a castle wall, whose strength is his. He never moves, shoots only units,
// cannot be attacked and dies with his wall.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Bowman : public ServerSoldier {
public:
    void Initialize(const Ser_Soldier& soldierData, ServerTeamSoldier& teamController) override;
    void Upgrade(const Ser_Soldier& upgradeData) override;
    void UpdateSoldierFind(float updateTime) override;
    void Attack() override;
    bool StandsOnWall() const override { return true; }
    bool NeverMarches() const override { return true; }
};
