// Effects that end by themselves.
#pragma once

#include <string_view>

#include "engine/draw/Effect.h"

// Gives its object back to the pool as soon as nothing of its effects is alive.
class ParticleSystemAutoDestroy : public Component {
public:
    float seconds = 0;  // after which an endless effect is stopped; 0: it has an end

    void Describe(Fields& f) override;
    void Created() override { effect_ = GetInChildren<Effect>(Inactive::Included); }
    void Enabled() override { age_ = 0; }
    void Update(float dt) override;

private:
    Ref<Effect> effect_;
    float age_ = 0;
};

// The effect of this template at a place in the world. Its template has a ParticleSystemAutoDestroy.
Ref<Object> PlayEffect(std::string_view effect, Vec3 position, float scale = 1);
// The same under the feet of those who stand there, as far as it reaches: at scale 1 its drawing covers a reach of 1.
Ref<Object> PlayOnGround(std::string_view effect, Vec2 place, float reach);
