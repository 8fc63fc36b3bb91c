/*
 * Moves and draws beams that run from their own object to a target: lightning to a fixed point and
 * a hook that follows an object. Play stores the target and calls Begin, which clears what an
 * earlier use left. Each Animate then brings the tip nearer, counts the time it spends at the
 * target and finally returns the object to the pool. The drawing uses the resulting tip and lays
 * pieces of art along the way with Along.
 */
#include "battle/views/TwoPointBeam.h"

#include "battle/views/SoldierNames.h"
#include "engine/core/Random.h"
#include "engine/scene/Pool.h"

REGISTER_COMPONENT(TwoPointElectricLight);
REGISTER_COMPONENT(TwoPointBoneHook);

constexpr float SECONDS_TO_TARGET = 0.02f, HOLDS = 0.25f;
constexpr float REACHED = 0.1f, SHORTEST_SEEN = 0.3f;

// ---- both ----

void TwoPointBeam::Begin() {
    tip_ = From();
    movingTime_ = heldSeconds_ = 0;
    isSeen_ = false;
}

void TwoPointBeam::Stop() {
    Pool::GiveBack(&object());
}

// True after 0.25 seconds at the target. The hook stays in sight for another second, the lightning
// for none.
bool TwoPointBeam::IsEffectDone() const {
    return heldSeconds_ >= HOLDS;
}

void TwoPointBeam::Animate(float dt) {
    const std::optional<Vec2> target = Target();
    // Checked before anything moves: a target that is gone ends the beam at once, even while it is
    // still on its way.
    if (!target || heldSeconds_ >= HOLDS + secondsAfterwards_) return Stop();
    movingTime_ += dt;
    // Starts from the tip's last place, with a share that grows with time. At steps of 0.01
    // seconds the first covers half the way (0.01 / 0.02) and the second all the rest.
    tip_ = Lerp(tip_, *target, movingTime_ / SECONDS_TO_TARGET);
    // Once seen, it stays seen, even if the target then comes nearer than SHORTEST_SEEN.
    isSeen_ |= Distance(From(), tip_) >= SHORTEST_SEEN;
    // Only time within 0.1 of the target counts, so a hook whose target runs ahead holds on later.
    if (Distance(tip_, *target) < REACHED) heldSeconds_ += dt;
}

// From a piece that lies on the x axis, its middle at 0, to the way between two points.
static Affine Along(Vec2 from, Vec2 to, float pieceLength, float width = 1) {
    // The x axis is stretched to the whole way, the y axis only scaled to design pixels, so a long
    // piece does not grow thicker. From (0, 0) to (4, 0) with a piece 2 long, x is doubled and
    // moved by 2: the piece's end at 1 lands on 4.
    const Vec2 way = to - from, middle = (from + to) / 2, across = Vec2{-way.y, way.x}.Normalized();
    const float size = DESIGN_PIXEL.a * width;
    return {way.x / pieceLength, way.y / pieceLength, across.x * size, across.y * size, middle.x, middle.y};
}

// ---- lightning ----

constexpr float ART_UNIT = 0.518f;  // design pixels
constexpr float LIGHTNING_PIECE = 128 * ART_UNIT;
constexpr float JITTER = 0.15f;
constexpr float THINNEST = 0.92f, THICKEST = 1.08f;

void TwoPointElectricLight::Created() {
    piece_.SetData(SkeletonData::Find("dragonlighteffect"));
    piece_.SetLook(Atlas::Load("art/dragonlighteffect/blue"));
    piece_.SetAnimation("anim_loop", true);
}

Ref<TwoPointElectricLight> TwoPointElectricLight::Strike(Vec2 from, Vec2 to, Ref<Object> parent) {
    constexpr float BEFORE_ALL = -9;
    const Ref<Object> taken = Pool::Take(BUFF_EFFECT_PREFAB_NAME::DRAGON_ATTACK_ELECTTRIC_NAME, parent);
    if (!taken) return nullptr;
    // The position must be set before Play, because Begin takes the tip's start from it.
    taken->transform.SetPosition({from, BEFORE_ALL});
    const auto light = taken->Get<TwoPointElectricLight>();
    light->Play(to);
    return light;
}

void TwoPointElectricLight::Play(Vec3 target) {
    target_ = target.xy();
    Begin();
}

void TwoPointElectricLight::Animate(float dt) {
    TwoPointBeam::Animate(dt);
    piece_.Advance(dt);
    Random& chance = Random::Shared();
    const auto between = [&](Vec2 a, Vec2 b) {
        return (a + b) / 2 + Vec2{chance.Real(-JITTER, JITTER), chance.Real(-JITTER, JITTER)} * size_;
    };
    const Vec2 from = From(), middle = between(from, tip_);
    // Four pieces through five points: the middle is shifted at random, then the middle of each
    // half. The ends stay exact, so the lightning keeps touching both. New points at each step
    // make it flicker.
    points_ = {from, between(from, middle), middle, between(middle, tip_), tip_};
    widthAtStart_ = chance.Real(THINNEST, 1);
    widthAtTip_ = chance.Real(1, THICKEST);
}

void TwoPointElectricLight::Draw(DrawList& list) {
    if (!isSeen_) return;
    for (size_t i = 1; i < points_.size(); ++i) {
        // The width grows towards the tip: the four pieces take 0.25, 0.5, 0.75 and 1 of the way
        // from widthAtStart_ to widthAtTip_.
        const float width = Lerp(widthAtStart_, widthAtTip_, float(i) / float(points_.size() - 1));
        piece_.Draw(list, Along(points_[i - 1], points_[i], LIGHTNING_PIECE, size_ * width), tint, Skeleton::Body);
    }
}

// ---- the hook ----

constexpr float CHAIN_PIECE = 56 * ART_UNIT;
constexpr Vec2 ANCHOR_RING{69 * ART_UNIT, 0};  // where the chain ends in its drawing

void TwoPointBoneHook::Created() {
    art_ = Atlas::Load("art/prismhookeffect/blue");
}

void TwoPointBoneHook::Play(Ref<Object> target) {
    target_ = target;
    Begin();
}

// Asked anew at each step, so the hook follows. When the target object is gone, the empty result
// makes Animate stop the beam.
std::optional<Vec2> TwoPointBoneHook::Target() const {
    if (!target_) return std::nullopt;
    return target_->transform.Position().xy();
}

void TwoPointBoneHook::Draw(DrawList& list) {
    if (!isSeen_ || !art_) return;
    const Vec2 from = From(), way = tip_ - from;
    const float piece = CHAIN_PIECE * DESIGN_PIXEL.a;
    // Rounds to whole pieces, at least one, and the loop fits them to the way. A way of 2.5 pieces
    // gives 3, each a little shorter than drawn.
    const int count = std::max(1, int(way.Length() / piece + 0.5f));
    for (int i = 0; i < count; ++i)
        if (const Sprite* chain = art_->Find("core"))
            list.Add(
                *chain,
                Along(from + way * (float(i) / float(count)), from + way * (float(i + 1) / float(count)), CHAIN_PIECE),
                tint);
    // A stretch one piece long beyond the tip, in the direction of the chain. Its length is the
    // natural one, so the anchor is not distorted. The shift below takes back half a piece and the
    // ring's distance, which puts the ring right on the tip.
    const Affine atTip = Along(tip_, tip_ + way.Normalized() * piece, CHAIN_PIECE);
    if (const Sprite* anchor = art_->Find("top"))
        list.Add(*anchor, atTip * Affine{1, 0, 0, 1, -ANCHOR_RING.x - CHAIN_PIECE / 2, 0}, tint);
}
