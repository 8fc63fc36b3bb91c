// Its projectile also hurts the units around the spot where it lands.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Priest : public ServerSoldier {
public:
    void Attack() override;

private:
    void OnArrowDropped(Vec3 droppedPosition, const IServerBattleObject& aimedAt);
};
