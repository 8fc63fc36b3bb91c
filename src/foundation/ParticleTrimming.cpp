#include "foundation/ParticleTrimming.h"

#include "foundation/Quality.h"

REGISTER_COMPONENT(ParticleOptimizeComponent);

void ParticleOptimizeComponent::Start() {
    const Ref<Particles> effect = Get<Particles>();
    if (!effect || GraphicsQuality::IsHigh) return;
    effect->density = 0.5f;
    effect->Restart();
}

namespace ParticleOptimizeHelperController {

void OptimizeParticleSystem(Ref<Particles> effect) {
    if (!GraphicsQuality::IsHigh) effect->density = 1.0f / 3;
}

void OptimizeParticleEffectAndChilds(Ref<Effect> effect) {
    for (const Ref<Particles>& each : effect->object().GetAllInChildren<Particles>(Inactive::Included))
        OptimizeParticleSystem(each);
}

void PlayOptimizeParticleEffect(Ref<Effect> effect) {
    if (const Ref<Particles> particles = effect->Get<Particles>()) OptimizeParticleSystem(particles);
    effect->Restart();
}

}  // namespace ParticleOptimizeHelperController
