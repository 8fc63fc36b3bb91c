// The fire of a cannon ball, where the match has it: around the first on the ground or the first building that the ball
// meets; where it rolls against a building, the fire goes with it. The ball itself is seen to fly and roll on its own
// (ClientCannonBallSpellSprite).
#pragma once

#include <vector>

#include "battle/units/CannonBallSpell.h"
#include "engine/core/Object.h"

class ClientSoldier;
class ClientTeamSoldier;

class RollingFire {
public:
    void Begin(const ClientSoldier& spell);  // as the cannon shoots
    void Update(const ClientSoldier& spell, const ClientTeamSoldier& squad, float dt);
    void PutOut();

private:
    struct Fire {
        Vec2 place;
        float secondsLeft;
    };
    void Hit(const ClientSoldier& spell);
    void Roll(const ClientSoldier& spell);
    void Light(const ClientSoldier& spell, Vec2 place);
    void Show(float reach);

    std::vector<Fire> fires_;  // only the oldest burns
    BallRoll roll_;
    bool hasHit_ = false;
    float secondsToHit_ = 0, secondsToLand_ = 0;  // in the match, from its arrival on; as it is seen, from the shot on
    Ref<Object> flames_;
    Vec2 seenAt_;
};
