/*
 * Thins out particle effects for players without high quality, by setting the density of their
 * particles. The component does it for its own object at the start, the controller for effects
 * handed to it; both set the same field, so the later one wins.
 */
#include "app/device/ParticleTrimming.h"

#include "foundation/VellUtil.h"
#include "profile/PlayerData.h"

REGISTER_COMPONENT(ParticleOptimizeComponent);
REGISTER_COMPONENT(ParticleOptimizeHelperController);

void ParticleOptimizeComponent::Start() {
    const Ref<Particles> effect = Get<Particles>();
    if (!effect || PlayerData::IsHighQuality()) return;
    effect->density = share;  // one that waits for its cue goes on waiting
    // A running effect begins anew, so that it plays with the new density from its first particle.
    if (effect->IsPlaying()) effect->Restart();
}

void ParticleOptimizeHelperController::Created() {
    SingleService::Created();
    AndroidVersion = VellUtil::GetAndroidSdkVersion();
    Log::Info("<>==## Android Version: " + std::to_string(AndroidVersion));
}

void ParticleOptimizeHelperController::OptimizeParticleSystem(Ref<Particles> effect) {
    if (!PlayerData::IsHighQuality()) effect->density = 1.0f / 3;
}

void ParticleOptimizeHelperController::OptimizeParticleEffectAndChilds(Ref<Effect> effect) {
    for (const Ref<Particles>& each : effect->object().GetAllInChildren<Particles>(Inactive::Included))
        OptimizeParticleSystem(each);
}

void ParticleOptimizeHelperController::PlayOptimizeParticleEffect(Ref<Effect> effect) {
    // Only particles on the effect's own object are trimmed here, not those of its children. An
    // effect without any still restarts.
    if (const Ref<Particles> particles = effect->Get<Particles>()) OptimizeParticleSystem(particles);
    effect->Restart();
}
