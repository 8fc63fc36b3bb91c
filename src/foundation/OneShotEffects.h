// Effects that code starts on an interface object, and that run once.
#pragma once

#include <string_view>

#include "engine/core/Tween.h"
#include "engine/draw/SkeletonRenderer.h"
#include "foundation/VellGameObject.h"

// Marks what is selected: its image fades in.
class GUISeletecScallingEffect : public VellGameObject {
public:
    void StartEffectLoop(Vec3 oriScale, float animTime);
    void StopEffect();  // the fade stays where it is, and the object gets that scale

private:
    Tween fade_;
    Vec3 OriginScale{1, 1, 1};
};

// A skeleton that is unseen until it plays, and gone when it has played.
class SpineGraphicEffect {
public:
    explicit SpineGraphicEffect(Ref<SkeletonRenderer> graphic);

    void PlaySpineGraphicEffect(std::string_view name) const;
    void DestroySpineGraphicEffect() const;

private:
    Ref<SkeletonRenderer> SkeletonGraphicEffect;
};
