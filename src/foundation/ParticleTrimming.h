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
void OptimizeParticleEffectAndChilds(Ref<Particles> effect);
void PlayOptimizeParticleEffect(Ref<Particles> effect);  // from its beginning
}  // namespace ParticleOptimizeHelperController
