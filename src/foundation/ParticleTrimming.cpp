/*
 * Thins out particle effects unless high quality is on. The density is set, not multiplied, so
 * trimming twice changes nothing more, and the last caller's value stays.
 */
#include "foundation/ParticleTrimming.h"

#include "profile/PlayerData.h"

REGISTER_COMPONENT(ParticleOptimizeComponent);

void ParticleOptimizeComponent::Start() {
    const Ref<Particles> effect = Get<Particles>();
    if (!effect || PlayerData::IsHighQuality()) return;
    effect->density = 0.5f;  // one that waits for its cue goes on waiting
    if (effect->IsPlaying()) effect->Restart();
}

namespace ParticleOptimizeHelperController {

void OptimizeParticleSystem(Ref<Particles> effect) {
    if (!PlayerData::IsHighQuality()) effect->density = 1.0f / 3;
}

void OptimizeParticleEffectAndChilds(Ref<Effect> effect) {
    // Inactive children count too, so parts that are switched on later are already trimmed.
    for (const Ref<Particles>& each : effect->object().GetAllInChildren<Particles>(Inactive::Included))
        OptimizeParticleSystem(each);
}

void PlayOptimizeParticleEffect(Ref<Effect> effect) {
    // Trims only the effect's own object, not its children, and restarts it in either quality.
    if (const Ref<Particles> particles = effect->Get<Particles>()) OptimizeParticleSystem(particles);
    effect->Restart();
}

}  // namespace ParticleOptimizeHelperController
