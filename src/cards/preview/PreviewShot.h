// What flies in a preview. Only a picture: the clip says when the dummy is hit.
#pragma once

#include "engine/core/Object.h"
#include "engine/core/Routine.h"

class ClipSpineReviewController;
class Effect;
class SkeletonRenderer;

// Flies for a fixed time and destroys itself. A child "Impact" stays behind where it ends, and plays.
class PreviewShot : public Component {
public:
    // In the world.
    virtual void Initialize(Vec2 position, Vec2 desPosition, float timeFly, Vec2 offset);
    virtual void Fire();

    void Describe(Fields& f) override;
    void Update(float dt) override;

    static Vec2 Bezier(float t, Vec2 a, Vec2 b, Vec2 c) { return Lerp(Lerp(a, b, t), Lerp(b, c, t), t); }

    Ref<Effect> FireEffect;  // its trail, if it has one
    Routine RestartFireEffect();

protected:
    Vec2 StartPos, MiddlePos, endPos_;
    float duration_ = 0;

private:
    void Land();

    float spin_ = 0;  // degrees a second; without it a shot looks where it flies
    float bT = 0;
    bool isStarted = false;
};

// How a unit shoots, as its template says.
struct PreviewWeapon {
    Ref<Object> arrowPrefab;                // an inactive PreviewShot, copied for each shot
    Ref<Object> BulleyesTransform, endPos;  // none: the unit's bone "bulleye", its dummy's chest
    float durationShoot = 0.12f;
    Vec2 offsetShoot{0, 8};  // bends the flight

    void Describe(Fields& f);
    void PlayArrowFire(const ClipSpineReviewController& clip, const SkeletonRenderer& unit) const;
};

// Adds to a unit's animation what the battle's view would: at one of its events an effect plays, or a shot leaves
// that arrives with the animation's next hit.
class AnimationCue : public Component {
public:
    void Describe(Fields& f) override;
    void Created() override;

private:
    void OnEvent(const struct TrackEntry& entry, std::string_view event);

    std::string event_ = "shoot";
    Ref<Object> effect_;
    PreviewWeapon weapon_;
};
