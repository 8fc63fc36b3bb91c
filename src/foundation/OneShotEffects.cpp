/*
 * Runs two effects: an image that fades in by a tween, and a skeleton that appears for one
 * animation and then destroys its object.
 */
#include "foundation/OneShotEffects.h"

#include "engine/ui/Image.h"

REGISTER_COMPONENT(GUISeletecScallingEffect);

constexpr Color WHITE{1, 1, 1, 1}, UNSEEN{0, 0, 0, 0};

void GUISeletecScallingEffect::StartEffectLoop(Vec3 oriScale, float animTime) {
    OriginScale = oriScale;
    const Ref<Image> image = Get<Image>();
    // White brings full alpha with it, so the alpha is cleared after it, and the fade starts from
    // nothing.
    image->color = WHITE;
    image->SetAlpha(0);
    fade_.Drop();
    fade_ = image->FadeTo(1, animTime).Ease(Ease::Linear);
}

void GUISeletecScallingEffect::StopEffect() {
    fade_.Drop();
    transform().SetLocalScale(OriginScale);
}

SpineGraphicEffect::SpineGraphicEffect(Ref<SkeletonRenderer> graphic) : SkeletonGraphicEffect(graphic) {
    graphic->skeleton.ShowSetupPose();
    graphic->color = UNSEEN;
    // The action holds a copy of this object instead of a pointer, so the caller's own may be gone
    // before the animation ends.
    graphic->skeleton.completed.Add([effect = *this](const TrackEntry&) { effect.DestroySpineGraphicEffect(); });
}

void SpineGraphicEffect::PlaySpineGraphicEffect(std::string_view name) const {
    SkeletonGraphicEffect->color = WHITE;
    SkeletonGraphicEffect->skeleton.ShowSetupPose();
    SkeletonGraphicEffect->SetAnimation(name, false);
}

void SpineGraphicEffect::DestroySpineGraphicEffect() const {
    if (SkeletonGraphicEffect) SkeletonGraphicEffect->object().Destroy();
}
