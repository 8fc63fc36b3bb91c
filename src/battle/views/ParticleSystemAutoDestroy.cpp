/*
 * Takes effects from the pool, places them, and gives each back once it is over.
 */
#include "battle/views/ParticleSystemAutoDestroy.h"

#include "engine/scene/Pool.h"
#include "foundation/PreDefinePosition.h"

REGISTER_COMPONENT(ParticleSystemAutoDestroy);

void ParticleSystemAutoDestroy::Describe(Fields& f) {
    f("seconds", seconds);
}

void ParticleSystemAutoDestroy::Update(float dt) {
    age_ += dt;
    // Stopping does not remove the object; that waits until the effect is no longer alive.
    if (seconds > 0 && age_ >= seconds && effect_) effect_->Stop();
    if (!effect_ || !effect_->IsAlive()) Pool::GiveBack(&object());
}

Ref<Object> PlayEffect(std::string_view effect, Vec3 position, float scale) {
    const Ref<Object> played = Pool::Take(effect);
    if (!played) return nullptr;
    played->transform.SetLocalPosition(position);
    played->transform.SetLocalScale({scale, scale, 1});
    return played;
}

Ref<Object> PlayOnGround(std::string_view effect, Vec2 place, float reach) {
    // Added to the depth for this y, so that units standing there are drawn over the effect.
    constexpr float BEHIND_FEET = 0.03f;
    return PlayEffect(effect, {place, DepthAt(place.y) + BEHIND_FEET}, reach);
}
