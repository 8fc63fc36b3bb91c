// In light graphics effects throw out fewer particles. The choice counts when an effect is trimmed.
#pragma once

#include "engine/draw/Particles.h"
#include "foundation/VellGameObject.h"

// On an effect's own object, for its whole life: half of everything.
class ParticleOptimizeComponent : public VellGameObject {
public:
    void Start() override;
};

namespace ParticleOptimizeHelperController {
// A third of what the effect was made with, however often it is asked.
void OptimizeParticleSystem(Ref<Particles> effect);
void OptimizeParticleEffectAndChilds(Ref<Effect> effect);
void PlayOptimizeParticleEffect(Ref<Effect> effect);  // from its beginning
}  // namespace ParticleOptimizeHelperController

namespace ExtensionHelper {
inline void InitializeOptimize(Ref<Effect> effect) {
    ParticleOptimizeHelperController::OptimizeParticleEffectAndChilds(effect);
}
inline void PlayOptimize(Ref<Effect> effect) {
    ParticleOptimizeHelperController::PlayOptimizeParticleEffect(effect);
}
}  // namespace ExtensionHelper
