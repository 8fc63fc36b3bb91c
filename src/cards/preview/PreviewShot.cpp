/*
 * Flies a picture of a projectile along a curve and, at chosen moments of a unit's animation,
 * launches one. PlayArrowFire copies the inactive prefab, switches the copy on and calls
 * Initialize and then Fire; from there Update moves it each frame until Land destroys it. Both
 * calls are virtual, so the arrow kinds change the path or the look and leave the flight itself to
 * PreviewShot. AnimationCue listens to the skeleton's events, works out how long the flight may
 * take and fires through its PreviewWeapon.
 */
#include "cards/preview/PreviewShot.h"

#include "battle/views/SoldierNames.h"
#include "cards/preview/ClipSpineReviewController.h"
#include "engine/core/World.h"
#include "engine/draw/Effect.h"
#include "engine/scene/Template.h"

constexpr float IMPACT_SECONDS = 2;

void PreviewShot::Describe(Fields& f) {
    f("spin", spin_);
    f("FireEffect", FireEffect);
}

// The middle point pulls the curve without lying on it: from (0, 0) to (10, 0) with offset (0, 8)
// it is (5, 8), and halfway the shot is at (5, 4), half the offset up.
void PreviewShot::Initialize(Vec2 position, Vec2 desPosition, float timeFly, Vec2 offset) {
    StartPos = position;
    endPos_ = desPosition;
    MiddlePos = (position + desPosition) / 2 + offset;
    duration_ = timeFly;
    isStarted = false;
    transform().SetPosition(position);
    // The curve leaves its start towards the middle point, so the shot already looks the right way
    // before it moves.
    const Vec2 way = MiddlePos - position;
    transform().SetLocalAngle(ToDegrees(std::atan2(way.y, way.x)));
}

// Needs Initialize first: with duration_ still 0 the next Update would land the shot at once.
void PreviewShot::Fire() {
    bT = 0;
    isStarted = true;
}

void PreviewShot::Update(float dt) {
    if (!isStarted) return;
    // The second test also guards the division below. A time equal to duration_ is still drawn, so
    // the end point itself can be shown: with 0.25 seconds and steps of 0.125 the shot is drawn at
    // 0, 0.125 and 0.25 and lands on the fourth update.
    if (bT > duration_ || duration_ <= 0) return Land();
    // The direction is the way covered since the last frame, so it must be taken before the
    // position is set.
    const Vec2 place = Bezier(bT / duration_, StartPos, MiddlePos, endPos_), way = place - transform().Position().xy();
    // Spin is computed from the whole time flown, so no rounding adds up. On the first update a
    // shot without spin has not moved yet and its direction would be zero; it keeps the angle from
    // Initialize.
    if (spin_ != 0)
        transform().SetLocalAngle(-spin_ * bT);
    else if (bT > 0)
        transform().SetLocalAngle(ToDegrees(std::atan2(way.y, way.x)));
    transform().SetPosition(place);
    bT += dt;
}

Routine PreviewShot::RestartFireEffect() {
    co_await Seconds{0.01f};
    // Tested after the wait, because the effect may have gone in the meantime.
    if (FireEffect) FireEffect->Restart();
}

void PreviewShot::Land() {
    if (const Ref<Object> impact = object().Find("Impact")) {
        // The impact changes parent before the shot is destroyed, or it would go with it. Its
        // position is set after that, so the new parent cannot shift it.
        impact->SetParent(object().Parent());
        impact->transform.SetPosition(endPos_);
        impact->SetActive(true);
        impact->Destroy(IMPACT_SECONDS);
    }
    object().Destroy();
}

namespace {

// Half faded when it arrives.
class UIHuntressArrow : public PreviewShot {
public:
    void Fire() override {
        constexpr float FADE_SECONDS = 0.2f;
        PreviewShot::Fire();
        const float seconds = std::min(FADE_SECONDS, duration_);
        // The delay makes the fade end on arrival: a flight of 0.5 seconds waits 0.3 and fades for
        // 0.2, while one of 0.12 fades all the way.
        object().GetOrAdd<Group>()->FadeTo(0.5f, seconds).Delay(duration_ - seconds);
    }
};

// Level with where it starts.
class UIBallistaArrow : public UIHuntressArrow {
public:
    // The offset is dropped as well as the height of the target; either would take the flight off
    // the level.
    void Initialize(Vec2 position, Vec2 desPosition, float timeFly, Vec2) override {
        PreviewShot::Initialize(position, {desPosition.x, position.y}, timeFly, {});
    }
};

// Straight, with its trail behind it.
class UIVoidAttackEff : public PreviewShot {
public:
    // Without an offset the middle point lies halfway on the line, which makes the curve a
    // straight flight at constant speed.
    void Initialize(Vec2 position, Vec2 desPosition, float timeFly, Vec2) override {
        PreviewShot::Initialize(position, desPosition, timeFly, {});
    }
    void Fire() override {
        PreviewShot::Fire();
        if (!FireEffect) return;
        FireEffect->object().SetActive(true);
        FireEffect->Play();
    }
};

REGISTER_COMPONENT(PreviewShot);
REGISTER_COMPONENT(UIHuntressArrow);
REGISTER_COMPONENT(UIBallistaArrow);
REGISTER_COMPONENT(UIVoidAttackEff);
REGISTER_COMPONENT(AnimationCue);

}  // namespace

// ---- PreviewWeapon ----

void PreviewWeapon::Describe(Fields& f) {
    // Owners pass in their own Fields, so these names must not clash with the owner's.
    f("arrowPrefab", arrowPrefab);
    f("BulleyesTransform", BulleyesTransform);
    f("endPos", endPos);
    f("durationShoot", durationShoot);
    f("offsetShoot", offsetShoot);
}

// Both ends are world positions, read once: the shot does not follow a target that moves later. A
// unit without the bone shoots from its own origin.
void PreviewWeapon::PlayArrowFire(const ClipSpineReviewController& clip, const SkeletonRenderer& unit) const {
    const Vec2 from = BulleyesTransform ? BulleyesTransform->transform.Position().xy()
                                        : unit.transform().ToWorld(unit.BonePosition("bulleye").value_or(Vec2{}));
    const Ref<Object> arrow = Instantiate(arrowPrefab, clip.Effects());
    arrow->SetActive(true);
    const Ref<PreviewShot> shot = arrow->Get<PreviewShot>();
    shot->Initialize(from, endPos ? endPos->transform.Position().xy() : clip.AimOf(unit), durationShoot, offsetShoot);
    shot->Fire();
}

// ---- AnimationCue ----

void AnimationCue::Describe(Fields& f) {
    f("event", event_);
    f("effect", effect_);
    weapon_.Describe(f);
}

void AnimationCue::Created() {
    // Needs a SkeletonRenderer on the same object.
    Get<SkeletonRenderer>()->skeleton.keyed.Add(this, &AnimationCue::OnEvent);
}

void AnimationCue::OnEvent(const TrackEntry& entry, std::string_view event) {
    if (event != event_) return;
    if (effect_) effect_->ForEachInChildren<Effect>([](Effect& part) { part.Restart(Below::LeftOut); });
    if (!weapon_.arrowPrefab) return;

    const Ref<SkeletonRenderer> unit = Get<SkeletonRenderer>();
    // Looks through this clip's part of the shared event list and takes the first hit that is not
    // yet past. If none follows, no shot leaves.
    for (const ClipEvent& later : entry.data->events.subspan(entry.clip->firstEvent, entry.clip->eventCount)) {
        if (later.time < entry.trackTime || entry.data->Name(later.name) != EVENT_SPINE_ANIMATION_NAME::DEAL_DAMAGE)
            continue;
        // A shot needs a frame to start and one to land.
        weapon_.durationShoot = (later.time - entry.trackTime) / unit->timeScale - 2 * FRAME_SECONDS;
        // The cue has to sit somewhere below a clip controller, which supplies the parent for the
        // shot and the aim.
        return weapon_.PlayArrowFire(*object().GetInParents<ClipSpineReviewController>(), *unit);
    }
}
