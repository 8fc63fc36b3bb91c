// The banner over the end screen: it unfolds once, and then stirs.
#pragma once

#include "engine/core/Routine.h"
#include "engine/draw/SkeletonRenderer.h"
#include "foundation/VellGameObject.h"

class EndBattleAnimation : public VellGameObject {
public:
    void Describe(Fields& f) override;

    virtual void Initialize();  // unseen
    void PlayAnimation();

protected:
    virtual void OnAnimationAppreanceEnd();

private:
    void AnimationState_End(const TrackEntry& entry);

    std::string AppearanceAimationName = "01_appear", StayingAimationName = "02_play";
    Ref<SkeletonRenderer> SkeletonGraphicSpine;
};

// With fireflies, and fireworks without end.
class WinEndBattleAnimation : public EndBattleAnimation {
public:
    void Describe(Fields& f) override;
    void Initialize() override;

private:
    void OnAnimationAppreanceEnd() override;
    Routine LetOffFireworks();

    Ref<Effect> FireflyParticle;
    const Template* WinFireworkParticlePrefab = nullptr;
};
