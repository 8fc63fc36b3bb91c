// Beams from their own object to a target: the tip shoots out, holds on to it for a moment, and the beam goes back to
// its pool.
#pragma once

#include <array>
#include <memory>
#include <optional>

#include "engine/draw/Atlas.h"
#include "engine/draw/Renderer.h"
#include "engine/draw/Skeleton.h"

class TwoPointBeam : public Renderer {
public:
    void Stop();  // at once
    bool IsReachTarget() const { return heldSeconds_ > 0; }
    bool IsEffectDone() const;
    void Animate(float dt) override;

protected:
    explicit TwoPointBeam(float secondsAfterwards) : secondsAfterwards_(secondsAfterwards) {}
    void Begin();
    virtual std::optional<Vec2> Target() const = 0;  // none when it is gone
    Vec2 From() const { return transform().Position().xy(); }

    Vec2 tip_;
    bool isSeen_ = false;  // from the moment on in which it is long enough

private:
    const float secondsAfterwards_;  // that it is still seen when it is done
    float movingTime_ = 0, heldSeconds_ = 0;
};

// Chain lightning, to a fixed point.
class TwoPointElectricLight : public TwoPointBeam {
public:
    // One from the pool, in front of everything; it goes back by itself. None: its template is missing.
    static Ref<TwoPointElectricLight> Strike(Vec2 from, Vec2 to, Ref<Object> parent = {});

    TwoPointElectricLight() : TwoPointBeam(0) {}
    void Play(Vec3 target);
    void SetWidthPreview() { size_ = 200; }  // for the interface, whose units are much smaller
    void Created() override;
    void Animate(float dt) override;
    void Draw(DrawList& list) override;

private:
    std::optional<Vec2> Target() const override { return target_; }
    Vec2 target_;
    float size_ = 1;
    Skeleton piece_;
    std::array<Vec2, 5> points_;
    float widthAtStart_ = 1, widthAtTip_ = 1;
};

// A chain with an anchor. Follows its target.
class TwoPointBoneHook : public TwoPointBeam {
public:
    TwoPointBoneHook() : TwoPointBeam(1) {}
    void Play(Ref<Object> target);
    void Created() override;
    void Draw(DrawList& list) override;

private:
    std::optional<Vec2> Target() const override;
    Ref<Object> target_;
    std::shared_ptr<const Atlas> art_;
};
