// In light graphics effects throw out fewer particles. The choice counts when an effect is trimmed.
#pragma once

#include "engine/draw/Particles.h"
#include "foundation/GameService.h"
#include "foundation/VellGameObject.h"

// On an effect's own object, for its whole life.
class ParticleOptimizeComponent : public VellGameObject {
public:
    float share = 0.5f;  // of its particles, that light graphics keep

    void Describe(Fields& f) override { f("share", share); }
    void Start() override;
};

class ParticleOptimizeHelperController : public SingleService<ParticleOptimizeHelperController> {
public:
    int AndroidVersion = 0;

    void Created() override;

    // A third of what the effect was made with, however often it is asked.
    static void OptimizeParticleSystem(Ref<Particles> effect);
    static void OptimizeParticleEffectAndChilds(Ref<Effect> effect);
    static void PlayOptimizeParticleEffect(Ref<Effect> effect);  // from its beginning
};

namespace ExtensionHelper {
inline void InitializeOptimize(Ref<Effect> effect) {
    ParticleOptimizeHelperController::OptimizeParticleEffectAndChilds(effect);
}
inline void PlayOptimize(Ref<Effect> effect) {
    ParticleOptimizeHelperController::PlayOptimizeParticleEffect(effect);
}
}  // namespace ExtensionHelper
