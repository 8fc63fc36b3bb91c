/*
 * Moves the cannon ball through two timed phases, a flight along a curve and a roll along the
 * ground. InitializeSpell sets the path and must come before Fire, which hands the ball to the
 * game manager as a free object. IUpdate then advances the current phase and turns the drawing
 * along the movement. The end of the roll sets DONE, which lets CanDestroy agree, and IDestroy
 * fades the ball before pooling it.
 */
#include "battle/views/ClientCannonBallSpellSprite.h"

#include <algorithm>
#include <utility>

#include "app/audio/AudioController.h"
#include "battle/client/GameManagerController.h"
#include "battle/units/CannonBallSpell.h"
#include "battle/views/ParticleSystemAutoDestroy.h"
#include "design/SoldierData.h"
#include "engine/draw/SkeletonRenderer.h"
#include "engine/scene/Pool.h"
#include "foundation/ExtensionHelper.h"
#include "foundation/PreDefinePosition.h"

REGISTER_COMPONENT(ClientCannonBallSpellSprite);

constexpr float BEND = 3;           // how far the curve of a far shot is drawn up; a near one is straight
constexpr float FLAME_BEHIND = 90;  // the drawing burns upward
constexpr float HOP_HEIGHT = 0.2f, HOP_SECONDS = 0.2f;
constexpr float VANISH_SECONDS = 0.5f;
constexpr float FLYING_Z = -9, BEHIND_BALL = 0.01f;
constexpr float TRAIL_REACH = 0.4f;

void ClientCannonBallSpellSprite::Created() {
    VellGameObject::Created();
    ball_ = GetInChildren<SkeletonRenderer>();
}

void ClientCannonBallSpellSprite::InitializeSpell(Vec3 position, Vec3 droppedPosition, float time, bool isLongDistance,
                                                  float direct) {
    from_ = position.xy();
    dropped_ = droppedPosition.xy();
    // The control point of a quadratic curve, which passes only halfway to it: a BEND of 3 lifts
    // the middle of the flight by 1.5. Without it the point lies on the straight line and the ball
    // flies at an even speed.
    bend_ = (from_ + dropped_) / 2 + Vec2{0, isLongDistance ? BEND : 0};
    seconds_ = time;
    direct_ = direct;
    phaseTime_ = 0;
    state_ = STATE_SPELL::HIT;
    // A ball from the pool was faded out by IDestroy.
    ball_->color.a = 1;
    // A reused ball may still be mirrored from its last shot, so the sign is compared rather than
    // simply flipped.
    if (direct_ * ball_->transform().LocalScale().x < 0)  // it spins the way it rolls
        ExtensionHelper::SetLocalScaleX(ball_->transform(), -ball_->transform().LocalScale().x);
    transform().SetPosition({from_, FLYING_Z});
}

void ClientCannonBallSpellSprite::Fire() {
    GameManagerController::Instance->AddFreeGameObject(*this);
}

void ClientCannonBallSpellSprite::IUpdate(float updateTime) {
    phaseTime_ += updateTime;
    const Vec2 before = transform().Position().xy();
    if (state_ == STATE_SPELL::HIT)
        UpdatePhaseHit();
    else
        UpdatePhaseRoll();
    const Vec2 way = transform().Position().xy() - before;
    // A ball that did not move keeps its angle, as a zero vector has no direction. One falling
    // straight down gets -90 + 90 = 0, the drawing unturned.
    if (way != Vec2{}) ball_->transform().SetLocalAngle(ToDegrees(std::atan2(way.y, way.x)) + FLAME_BEHIND);
}

void ClientCannonBallSpellSprite::UpdatePhaseHit() {
    // Checked before the division, so a flight time of 0 goes straight to the roll.
    if (phaseTime_ >= seconds_) return SetPhaseRoll();
    const float t = phaseTime_ / seconds_;
    transform().SetPosition({Lerp(Lerp(from_, bend_, t), Lerp(bend_, dropped_, t), t), FLYING_Z});
}

static Vec3 OnGround(Vec2 place) {
    return {place, DepthAt(place.y)};
}

void ClientCannonBallSpellSprite::SetPhaseRoll() {
    state_ = STATE_SPELL::ROLL;
    phaseTime_ = 0;
    AudioController::Instance->PlaySound(AudioClipDefines::Instance->EFFECT_CANNON_BALL_DROP, 1);
    PlayEffect("cannon_fx", OnGround(dropped_));
    const Ser_Soldier spell = DesignHelper::GetDesignSoldierData({SOLDIER_RACE::Spell, SOLDIER_CLASS::CannonBall});
    PlayOnGround("ShockRing", dropped_, spell.Area_Attack_Radius);
    trail_ = PlayOnGround("Ground_burning_CannonSpell", dropped_, TRAIL_REACH);
    transform().SetPosition(OnGround(dropped_));
}

void ClientCannonBallSpellSprite::UpdatePhaseRoll() {
    const float t = phaseTime_ / CannonBallSpell::DURATION_ROLL;
    // Clamped so that a long last frame still ends exactly at RANGE_ROLL.
    const Vec2 place = dropped_ + Vec2{direct_ * CannonBallSpell::RANGE_ROLL * Clamp01(t), 0};
    const float hop = phaseTime_ < HOP_SECONDS ? std::sin(PI * phaseTime_ / HOP_SECONDS) * HOP_HEIGHT : 0;
    // The hop is added after the depth is taken from the ground, so the ball keeps its place in
    // the drawing order while in the air.
    transform().SetPosition(OnGround(place) + Vec3{0, hop, 0});
    if (trail_) trail_->transform.SetPosition(OnGround(place) + Vec3{0, 0, BEHIND_BALL});
    if (t < 1) return;
    state_ = STATE_SPELL::DONE;
    if (trail_) trail_->GetInChildren<Effect>()->Stop();
}

void ClientCannonBallSpellSprite::IDestroy(float) {
    ball_->AlphaTo(0, VANISH_SECONDS).Ease(Ease::Linear).Then([self = Ref<Object>(&object())] {
        Pool::GiveBack(self);
    });
}
