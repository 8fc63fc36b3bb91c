// What units throw and shoot: it flies to its point, may burst there, and goes back to its pool. Only a picture: the
// host decides what is hit.
#pragma once

#include <functional>
#include <string_view>

#include "app/audio/AudioClipDefines.h"
#include "battle/client/IFreeGameObject.h"
#include "foundation/VellGameObject.h"

class ClipEffect;

// How one kind flies. Sizes: at the start, half-way, at the end.
struct FlightStyle {
    Vec3 size{1, 1, 1};
    Vec2 arc = {};         // how high a long flight rises over the straight line: by chance between the two,
    float arcPerUnit = 0;  // and by this more for each unit of the way
    float spin = 0;        // degrees a second; 0: it points along its way
    bool slowsDown = false;
    std::string_view impact = {};                    // an effect of its own where it lands
    const Clip* AudioClipDefines::*sound = nullptr;  // of its landing
};

class Projectile : public VellGameObject, public IFreeGameObject {
public:
    explicit Projectile(const FlightStyle& style) : style_(style) {}

    // Only long flights go in an arc.
    void Initialize(Vec3 position, Vec3 desPosition, float time, bool isLongDistance);
    void Fire();
    void HideArrowSprite();  // of a shot that is too short to be seen: only what it trails is left
    void FlyFlat();          // a long flight that hardly rises
    void SetImpact(std::string_view effect) { impact_ = effect; }  // seen where it lands
    void WhenLanded(std::function<void()> action) { whenLanded_ = std::move(action); }

    bool HasLanded() const { return hasLanded_; }

    void IUpdate(float updateTime) override;
    void IDestroy(float delayTime) override;
    bool CanDestroy() const override;

    void Created() override;

private:
    void Place();
    void Land();

    const FlightStyle style_;
    Ref<ClipEffect> body_;
    std::string_view impact_;
    std::function<void()> whenLanded_;
    Vec3 from_, to_;
    float seconds_ = 0, flown_ = 0, height_ = 0;
    bool hasLanded_ = false;
};

// Takes one from its pool and sends it off.
Ref<Projectile> Launch(std::string_view projectile, Vec3 from, Vec3 to, float seconds, bool isLongDistance);
