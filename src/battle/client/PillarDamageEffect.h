// Smoke and fire on damaged structures: small pairs of them at places that the template names, started once and stopped
// when the structure falls.
#pragma once

#include <vector>

#include "engine/draw/SkeletonRenderer.h"
#include "foundation/VellGameObject.h"

// Smoke, and below it a fire.
class FireOnPillarController : public VellGameObject {
public:
    Ref<ClipEffect> Smoke, Fire;

    void Initialize() { StopEffect(); }
    void StopEffect();
    void PlaySmokeAndFire();
    void PlaySmokeOnly();
    void SetSmokeOpacity(float alpha);
    void Describe(Fields& f) override;
};

// Where the copies of one pair stand.
class FireOnPillarGroup : public VellGameObject {
public:
    Ref<Object> Target;  // the part of the structure that burns
    const Template* FirePrefab = nullptr;
    std::vector<Vec3> LocalPositionList;  // on that part

    void Describe(Fields& f) override;
};

class PillarDamageEffectController : public VellGameObject {
public:
    Ref<Object> WallShadow;  // of a fence
    std::vector<Ref<FireOnPillarController>> EffectList;
    bool IsPlaying = false;

    // Makes the pairs of all groups on this object.
    void Initialize();
    void ShowDamageEffect(bool showAllEffect, bool showSmokeOnly, bool isRandomScale);  // nothing while it plays
    void StopDamageEffect();
    void SetEffectScale(Vec3 scale);
    void SetEffectSmokeAlpha(float alpha);
    void DisableShadow();
    void Describe(Fields& f) override;
};
