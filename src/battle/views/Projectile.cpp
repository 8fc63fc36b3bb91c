/*
 * Flies a pooled picture from one point to another, lets its ending play out and then gives it
 * back. Launch takes the object from its pool, Initialize clears what an earlier flight left on
 * it, and Fire hands it to the GameManagerController. After that IUpdate adds up the time flown,
 * Place works out position, tilt and size from that time, and Land closes the flight once. The
 * kinds at the end share all of this code and differ only in the FlightStyle that they pass on.
 */
#include "battle/views/Projectile.h"

#include "app/audio/AudioController.h"
#include "battle/client/GameManagerController.h"
#include "battle/views/ParticleSystemAutoDestroy.h"
#include "engine/core/Random.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/scene/Pool.h"
#include "foundation/PreDefinePosition.h"

void Projectile::Created() {
    VellGameObject::Created();
    body_ = GetInChildren<ClipEffect>(Inactive::Included);
}

// Has to run before each flight, because the object has been used before. It resets the impact,
// the callback and the height, so SetImpact, WhenLanded and FlyFlat only have an effect when they
// are called after it.
void Projectile::Initialize(Vec3 position, Vec3 desPosition, float time, bool isLongDistance) {
    from_ = position;
    to_ = desPosition;
    seconds_ = time;
    flown_ = 0;
    hasLanded_ = false;
    SetImpact(style_.impact);
    whenLanded_ = nullptr;
    height_ = 0;
    // A huntress arrow with a long flight over 3 units rises 0.18 + 0.1 * 3 = 0.48 at half-way. A
    // short flight keeps height 0 and goes straight.
    if (isLongDistance)
        height_ =
            Random::Shared().Real(style_.arc.x, style_.arc.y) + style_.arcPerUnit * Distance(from_.xy(), to_.xy());
    body_->skeleton.Hide("");
    transform().SetLocalPosition(from_);
    // Sets the tilt and size of the start too, so that the upright, full-size state left by Land
    // isn't seen before the first update.
    Place();
}

void Projectile::Fire() {
    GameManagerController::Instance->AddFreeGameObject(*this);
}

void Projectile::HideArrowSprite() {
    body_->skeleton.Hide("core");
}

void Projectile::FlyFlat() {
    constexpr float HIGHEST = 0.05f;
    // The smaller of the two is taken, so a flight that is straight already stays straight.
    height_ = std::min(height_, Random::Shared().Real(0, HIGHEST));
}

void Projectile::IUpdate(float updateTime) {
    if (hasLanded_) return;
    flown_ += updateTime;
    // Placed before the end is checked: a step that goes past seconds_ still puts it right on its
    // target, as Place holds the share at 1.
    Place();
    if (flown_ >= seconds_) Land();
}

void Projectile::Place() {
    const float t = Clamp01(flown_ / seconds_);
    // The point at a share of the way, from 0 to 1. The sine is 0 at both ends and 1 in the
    // middle, so the arc meets from_ and to_ whatever its height. Easing moves the point along the
    // line but leaves the rise to the plain share.
    const auto on = [&](float part) {
        const Vec3 point = Lerp(from_, to_, style_.slowsDown ? ApplyEase(Ease::OutSine, part) : part);
        return point + Vec3{0, std::sin(PI * part) * height_, 0};
    };
    transform().SetLocalPosition(on(t));

    // What flies to the left is mirrored, or it would lie on its back.
    constexpr float AHEAD = 0.05f;
    // The direction comes from a point a little ahead and one a little behind. Both are held
    // within the path, so there is still a direction at its two ends.
    const Vec2 way = on(std::min(1.0f, t + AHEAD)).xy() - on(std::max(0.0f, t - AHEAD)).xy();
    const float side = way.x < 0 ? -1.0f : 1.0f;
    // The direction is flipped by the same side as the scale below. A way of (-1, 1) gives
    // atan2(-1, 1), which is -45 degrees, and on the mirrored picture that points up and to the
    // left.
    transform().SetLocalAngle(style_.spin != 0 ? -side * style_.spin * flown_
                                               : ToDegrees(std::atan2(way.y * side, way.x * side)));
    const Vec3& size = style_.size;
    // Two straight stretches that meet half-way: with sizes 0.5, 1, 0.5 it is 0.75 at a quarter of
    // the time.
    const float now = t < 0.5f ? Lerp(size.x, size.y, t * 2) : Lerp(size.y, size.z, t * 2 - 1);
    transform().SetLocalScale({now * side, now, 1});
}

// The flag comes first, so the callback already sees a landed shot and IUpdate does nothing more.
// Tilt, mirroring and size are undone before the body stops, or its ending would play with those
// of the last moment of flight.
void Projectile::Land() {
    hasLanded_ = true;
    transform().SetLocalAngle(0);
    transform().SetLocalScale({1, 1, 1});
    body_->Stop();  // its ending is the burst
    if (!impact_.empty()) PlayEffect(impact_, to_);
    if (whenLanded_) whenLanded_();
    if (style_.sound != nullptr) AudioController::Instance->PlaySound(*AudioClipDefines::Instance.*style_.sound, 1);
}

// Landing isn't enough: if it went back to the pool at once, the ending would be cut off.
bool Projectile::CanDestroy() const {
    return hasLanded_ && !body_->IsAlive();
}
void Projectile::IDestroy(float) {
    Pool::GiveBack(&object());
}

// Gives null when the pool has no such object or when the object has no Projectile, so callers
// check before they set anything on the shot.
Ref<Projectile> Launch(std::string_view projectile, Vec3 from, Vec3 to, float seconds, bool isLongDistance) {
    const Ref<Object> taken = Pool::Take(projectile);
    const Ref<Projectile> shot = taken ? taken->Get<Projectile>() : nullptr;
    if (!shot) return nullptr;
    shot->Initialize(from, to, seconds, isLongDistance);
    shot->Fire();
    return shot;
}

// ---- the kinds ----

namespace {

using Clips = AudioClipDefines;

// Arrows of the huntress and of the archers on the walls.
class ClientHuntressArrow : public Projectile {
public:
    ClientHuntressArrow() : Projectile({.size = {0.6f, 1, 0.8f}, .arc = {0.18f, 0.18f}, .arcPerUnit = 0.1f}) {}
};
class ClientFetcherArrow : public Projectile {
public:
    ClientFetcherArrow() : Projectile({.size = {0.6f, 1, 0.8f}, .arc = {0.5f, 1}, .impact = "FletcherFireArrow"}) {}
};
class ClientBallistaArrow : public Projectile {
public:
    // All defaults: arc and arcPerUnit are 0, so even a long flight is straight, at full size
    // throughout.
    ClientBallistaArrow() : Projectile({}) {}
};
class ClientSpearmanHarpoon : public Projectile {
public:
    ClientSpearmanHarpoon() : Projectile({.size = {0.75f, 1.05f, 0.6f}, .arc = {0.2f, 0.35f}}) {}
};
class ClientThrowerAxeWindCutter : public Projectile {
public:
    ClientThrowerAxeWindCutter() : Projectile({.size = {0.85f, 1.1f, 0.85f}, .arc = {0.15f, 0.25f}, .spin = 800}) {}
};

class ClientPriestAttackEff : public Projectile {
public:
    ClientPriestAttackEff()
        : Projectile({.size = {1, 0.7f, 0.5f}, .slowsDown = true, .sound = &Clips::EFFECT_WIDESPREAD_DAMAGE_PRIEST}) {}
};
class ClientShamanAttackEff : public Projectile {
public:
    ClientShamanAttackEff()
        : Projectile({.size = {1, 0.7f, 0.5f}, .slowsDown = true, .sound = &Clips::EFFECT_DAMAGE_REDUCTION_SHAMAN}) {}
};
class ClientVoidAttackEff : public Projectile {
public:
    ClientVoidAttackEff()
        : Projectile({.size = {1, 0.7f, 0.5f}, .slowsDown = true, .sound = &Clips::EFFECT_DAMAGE_REDUCTION_SHAMAN}) {}
};
class ClientDruidMagic : public Projectile {
public:
    ClientDruidMagic() : Projectile({.size = {1, 0.7f, 0.5f}, .slowsDown = true}) {}
};

// Of a kingdom's cannon.
class ClientCannonBall : public Projectile {
public:
    ClientCannonBall()
        : Projectile({.size = {0.5f, 1, 0.5f},
                      .arc = {0.2f, 0.2f},
                      .arcPerUnit = 0.1f,
                      .spin = 180,
                      .impact = "CannonBallExplosion"}) {}
};
class ClientBalloonBomb : public Projectile {
public:
    ClientBalloonBomb()
        : Projectile({.spin = 500, .impact = "castle_shot_explosion", .sound = &Clips::EFFECT_BOMB_BALLOON}) {}
};
// Flames of the bomb ship and rockets of the bazooka: who shoots them says what burns where they land.
class ClientFireBullet : public Projectile {
public:
    ClientFireBullet() : Projectile({}) {}
};

REGISTER_COMPONENT(ClientHuntressArrow);
REGISTER_COMPONENT(ClientFetcherArrow);
REGISTER_COMPONENT(ClientBallistaArrow);
REGISTER_COMPONENT(ClientSpearmanHarpoon);
REGISTER_COMPONENT(ClientThrowerAxeWindCutter);
REGISTER_COMPONENT(ClientPriestAttackEff);
REGISTER_COMPONENT(ClientShamanAttackEff);
REGISTER_COMPONENT(ClientVoidAttackEff);
REGISTER_COMPONENT(ClientDruidMagic);
REGISTER_COMPONENT(ClientCannonBall);
REGISTER_COMPONENT(ClientBalloonBomb);
REGISTER_COMPONENT(ClientFireBullet);

}  // namespace
