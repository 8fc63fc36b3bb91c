#include "battle/views/ParticleSystemAutoDestroy.h"

#include "engine/scene/Pool.h"

REGISTER_COMPONENT(ParticleSystemAutoDestroy);

void ParticleSystemAutoDestroy::Update(float) {
    if (!effect_ || !effect_->IsAlive()) Pool::GiveBack(&object());
}

Ref<Object> PlayEffect(std::string_view effect, Vec3 position, float scale) {
    const Ref<Object> played = Pool::Take(effect);
    if (!played) return nullptr;
    played->transform.SetLocalPosition(position);
    played->transform.SetLocalScale({scale, scale, 1});
    return played;
}
