#include "battle/views/ParticleSystemAutoDestroy.h"

#include "engine/scene/Pool.h"

REGISTER_COMPONENT(ParticleSystemAutoDestroy);

void ParticleSystemAutoDestroy::Describe(Fields& f) {
    f("seconds", seconds);
}

void ParticleSystemAutoDestroy::Update(float dt) {
    age_ += dt;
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
