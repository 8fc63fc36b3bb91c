// The ring of light around a soldier who is healed. It goes back to its pool when it has risen.
#pragma once

#include "engine/draw/SkeletonRenderer.h"
#include "foundation/VellGameObject.h"

class BuffHpController : public VellGameObject {
public:
    static constexpr std::string_view HEALING_PREFAB_NAME = "HealingHpEff";

    void PlayHealingEffect();
    void playDuringBuffringEffect();  // until it is taken off

    void Created() override;

private:
    void State_Complete(const TrackEntry& entry);

    Ref<SkeletonRenderer> ring_;
};
