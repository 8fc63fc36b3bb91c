// Throws harpoons from a flying mount. When its hit points run out the mount is lost, and the rider falls to its death.
#pragma once

#include "battle/units/RestlessShooter.h"

class WingsRider : public RestlessShooter {
public:
    void Attack() override;
    void CheckDeathState() override;
    void Upgrade(const Ser_Soldier& upgradeData) override;

private:
    void FallDown();

    bool IsRising_ = true;  // in the saddle
    bool IsFallingDown_ = false;
};
