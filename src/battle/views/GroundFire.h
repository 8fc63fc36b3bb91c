// Fire on the ground, as wide as the record of its unit says. It goes out with the unit that lit it.
#pragma once

#include "battle/views/ParticleSystemAutoDestroy.h"

class ClientSoldier;

class GroundFire : public ParticleSystemAutoDestroy {
public:
    static void Light(ClientSoldier& by, Vec2 place, float seconds);
    void Update(float dt) override;

private:
    Ref<ClientSoldier> litBy_;
};
