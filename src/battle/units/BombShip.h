// A flying ship that bombs its target and sets the ground below it on fire. When it falls, it lets its bats out.
#pragma once

#include "battle/units/RestlessShooter.h"

class BombShip : public RestlessShooter {
public:
    void UpdateSoldier(float updateTime) override;
    void Attack() override;
    void CheckDeathState() override;
};
