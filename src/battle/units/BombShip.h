// A flying ship that bombs its target and sets the ground below it on fire.
#pragma once

#include "battle/units/RestlessShooter.h"

class BombShip : public RestlessShooter {
public:
    void UpdateSoldier(float updateTime) override;
    void Attack() override;
};
