// A small flying icon: falls out of something, bounces, flies to a counter and shrinks into it. Carries souls to the
// kingdom's bar in a battle; coins, gems and experience in the menu.
#pragma once

#include <functional>

#include "engine/core/Routine.h"
#include "engine/draw/Effect.h"
#include "engine/ui/Image.h"
#include "foundation/VellGameObject.h"

class UpgradePointItemController : public VellGameObject {
public:
    enum class DropType { Exp, Coin, Gem };

    void Initialized();  // unseen, and free for a flight
    bool IsIdle() const { return isIdle_; }

    // In a battle. `count`: how many of the same burst started before it; later ones fall longer and farther.
    void StartEffect(Vec2 beginPos, Vec2 targetPos, int count, std::function<void()> whenThere);
    // In the menu, without a bounce. Experience tints the target while it arrives.
    struct Times {
        float drop = 0.3f, move = 0.5f;
    };
    void StartEffectNoTrail(Vec2 beginPos, Vec2 targetPos, Times times, int count, std::function<void()> whenThere,
                            Ref<Image> target = nullptr);
    void SetDropType(DropType dropType);

    void Describe(Fields& f) override;

private:
    Routine FlySoul(Vec2 target, int count);
    Routine FlyReward(Vec2 target, Times times, int count);
    void Begin(Vec2 beginPos, std::function<void()> whenThere);
    void Arrive();

    Ref<Image> icon_, target_;
    Ref<Effect> trail_;
    float BeginDropTime = 0.3f, DropTime = 0.2f, EndDropTime = 0.5f, MoveTime = 0.2f, EndMoveTime = 0.5f;
    bool isIdle_ = true;
    DropType dropType_ = DropType::Exp;
    std::function<void()> whenThere_;
};
