// Drops fire bombs that hurt all on the ground, buildings too, but strike nobody directly.
#pragma once

#include "battle/units/RestlessShooter.h"

class Helicopter : public RestlessShooter {
public:
    void UpdateSoldier(float updateTime) override;
    void Attack() override;
};
