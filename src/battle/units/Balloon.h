// Drops a slow bomb where its target stands.
#pragma once

#include "battle/sim/ServerSoldier.h"

class Balloon : public ServerSoldier {
public:
    void Attack() override;

private:
    void OnBombExplosion(Vec3 droppedPosition);
};
