// Shakes the camera when something heavy lands.
#pragma once

#include "engine/core/Object.h"

class CameraShake : public Component {
public:
    static inline Ref<CameraShake> instance;
    float shakeAmount = 0.2f;  // world units
    float decreaseFactor = 1;

    void ShakeCamera(float duration);

    void Describe(Fields& f) override;
    void Created() override { instance = this; }
    void Enabled() override { originalPos_ = transform().LocalPosition(); }
    void Update(float dt) override;

private:
    Vec3 originalPos_;
    float shakeDuration_ = 0;
    bool isShaking_ = false;
};
