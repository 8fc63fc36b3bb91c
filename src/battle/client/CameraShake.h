// Shakes the camera when something heavy lands.
#pragma once

#include "engine/core/Object.h"

class CameraShake : public Component {
public:
    static inline Ref<CameraShake> instance;
    Ref<Object> camTransform;  // what is shaken; without one, its own object
    float shakeAmount = 0.2f;  // world units
    float decreaseFactor = 1;

    void ShakeCamera(float duration);

    void Describe(Fields& f) override;
    void Created() override;
    void Enabled() override { originalPos_ = camTransform->transform.LocalPosition(); }
    void Update(float dt) override;

private:
    Vec3 originalPos_;
    float shakeDuration_ = 0;
    bool isShaking_ = false;
};
