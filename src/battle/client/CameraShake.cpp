/*
 * Throws the camera to a random point around its resting place on each update until the time runs
 * out.
 */
#include "battle/client/CameraShake.h"

#include "engine/core/Random.h"

REGISTER_COMPONENT(CameraShake);

void CameraShake::Describe(Fields& f) {
    f("camera", camTransform);
    f("shakeAmount", shakeAmount);
    f("decreaseFactor", decreaseFactor);
}

void CameraShake::Created() {
    instance = this;
    if (!camTransform) camTransform = &object();
}

void CameraShake::ShakeCamera(float duration) {
    shakeDuration_ = duration;
    isShaking_ = true;
}

void CameraShake::Update(float dt) {
    if (!isShaking_) return;
    // Once the time is up, one more pass runs with no offset and puts the camera back exactly.
    isShaking_ = shakeDuration_ > 0;
    Vec2 offset;
    if (isShaking_) {
        Random& random = Random::Shared();
        const float angle = random.Real(0, 2 * PI);
        // The root spreads the points evenly over the disc; without it they would crowd at the
        // centre.
        offset = Vec2{std::cos(angle), std::sin(angle)} * (shakeAmount * std::sqrt(random.Unit()));
    }
    camTransform->transform.SetLocalPosition(originalPos_ + offset);
    shakeDuration_ -= dt * decreaseFactor;
}
