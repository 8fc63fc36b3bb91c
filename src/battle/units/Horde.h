// Throws harpoons, which miss a target that it has left for another in the meantime.
#pragma once

#include "battle/units/RestlessShooter.h"

class Horde : public RestlessShooter {
public:
    void Attack() override;

private:
    void OnHarpoonDropped(const IServerBattleObject* aimedAt);
};
