// Shows a skeleton, in the world and in the interface.
#pragma once

#include <optional>

#include "engine/core/Tween.h"
#include "engine/draw/Effect.h"
#include "engine/draw/Skeleton.h"

class SkeletonRenderer : public Renderer {
public:
    SkeletonRenderer() { fadesAsOne = hasGround = true; }

    Skeleton skeleton;        // what plays, and who hears of it
    Color color;              // no animation changes it; half transparent the figure is one picture
    float timeScale = 1;      // stays when animations change; the skeleton and each entry have their own
    float height = 0;         // above the ground, in world units: its ring and shadow stay down there
    Color shine{0, 0, 0, 0};  // light added to the body, which the tint can only darken

    // The drawing's name and its look: a team and what changes it, "red+golden", "blue+ice+lv2". Listeners stay, and
    // the animation goes on when the new figure has it too.
    void Show(std::string_view skeletonName, std::string_view look);
    void SetLook(std::string_view look) { Show(name_, look); }
    const std::string& Look() const { return look_; }
    const std::string& SkeletonName() const { return name_; }

    TrackEntry& SetAnimation(std::string_view name, bool loop) { return skeleton.SetAnimation(name, loop); }
    // Where the bone stands: in the units of this object's children, or null when there is none of that name.
    std::optional<Vec2> BonePosition(std::string_view bone) const;
    // Presses the figure down on its feet by this share of its height; it springs back.
    void Press(float share) { pressed_ = std::max(pressed_, share); }
    Rect Bounds() const;  // of what is seen, in the world

    void Describe(Fields& f) override;
    void Created() override;
    void Disabled() override;
    void Animate(float dt) override;
    void Draw(DrawList& list) override;
    void DrawGround(DrawList& list) override;

    Tween ColorTo(Color to, float seconds);
    Tween AlphaTo(float to, float seconds);

private:
    void SpringBack(float dt);

    std::string name_, look_ = "blue", animation_;
    bool loop_ = true;
    float pressed_ = 0, pressSpeed_ = 0;  // shares of its height; a second
};

// Keeps its object on a bone of a skeleton further up in the tree: a rider on his mount, a flame on a bow.
class BoneFollower : public Component {
public:
    std::string bone;
    bool turns = false;    // takes over the bone's angle too
    bool mirrors = false;  // and its scale

    void Describe(Fields& f) override;
    void Enabled() override;
    void LateUpdate(float dt) override;

private:
    void Follow();
};

// A clip that plays as an effect: a burst, a fire, stars round a head. It has one animation for a single run, or one
// that loops until the effect is stopped, and perhaps another that ends it.
class ClipEffect : public Effect {
public:
    std::string clip, look = "blue", animation = "anim_play", ending;
    bool loop = false;
    float delay = 0;  // seconds from its start until it shows itself
    Color color;

    Skeleton skeleton;

    ClipEffect() { hasGround = true; }
    void Describe(Fields& f) override;
    void Created() override;
    void Animate(float dt) override;
    void Draw(DrawList& list) override;
    void DrawGround(DrawList& list) override;
    bool IsPlaying() const override { return isPlaying_; }
    float Length() const override;

protected:
    void PlaySelf() override;
    void StopSelf() override;
    void ClearSelf() override;
    bool IsSelfAlive() const override { return isShown_; }

private:
    bool IsSeen() const { return isShown_ && wait_ <= 0; }

    bool isPlaying_ = false, isShown_ = false;
    float wait_ = 0;
};
