// Changes over time:
//
//     Tween::LocalMove(icon, {0, 40}, 0.3f).Ease(Ease::OutBack).Then([...] { ... });
//     Sequence().Append(Tween::Scale(star, 1.2f, 0.1f)).Append(Tween::Scale(star, 1, 0.2f)).Start();
//
// A tween starts by itself in the frame in which it was made, reads its start value when it first moves (after its
// delay), follows the time scale, goes on while its object is inactive and ends silently when that is destroyed.
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

class Object;
class Component;

enum class Ease {
    Linear,
    InSine,
    OutSine,
    InOutSine,
    InQuad,
    OutQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    InBounce,
    OutBounce,
    InOutBounce
};
float ApplyEase(Ease ease, float t);

enum class Loop { Restart, BackAndForth, Incremental };

// A handle: copying it copies no tween. All calls on a finished tween do nothing.
class Tween {
public:
    Tween() = default;

    // Where a kind needs a component (an image's colour, a label's text), the component offers the tween itself, on top
    // of Value and Field: see ui/ and draw/.
    static Tween Position(Ref<Object> target, Vec3 to, float seconds);  // in the world
    static Tween PositionX(Ref<Object> target, float to, float seconds);
    static Tween PositionY(Ref<Object> target, float to, float seconds);
    static Tween LocalMove(Ref<Object> target, Vec3 to, float seconds);
    static Tween LocalMoveX(Ref<Object> target, float to, float seconds);
    static Tween LocalMoveY(Ref<Object> target, float to, float seconds);
    static Tween Scale(Ref<Object> target, Vec3 to, float seconds);
    static Tween Scale(Ref<Object> target, float to, float seconds) { return Scale(target, Vec3(to, to, to), seconds); }
    static Tween ScaleX(Ref<Object> target, float to, float seconds);
    static Tween Rotate(Ref<Object> target, float toDegrees, float seconds);
    static Tween PunchPosition(Ref<Object> target, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
    static Tween PunchScale(Ref<Object> target, Vec3 by, float seconds, int vibrato = 10, float elasticity = 1);
    static Tween PunchRotation(Ref<Object> target, float byDegrees, float seconds, int vibrato = 10,
                               float elasticity = 1);
    // Fades out, and ends exactly where it began.
    static Tween ShakePosition(Ref<Object> target, float seconds, Vec3 strength, int vibrato = 10);
    static Tween ShakeRotation(Ref<Object> target, float seconds, float degrees, int vibrato = 10);
    // Through the points, three for each curve: two handles and the next point.
    static Tween Curve(Ref<Object> target, std::vector<Vec3> bezier, float seconds);
    // Any value: read gives the start when it first moves, write gets each step.
    static Tween Value(Ref<Component> target, std::function<float()> read, float to, float seconds,
                       std::function<void(float)> write);
    static Tween Value(Ref<Component> target, std::function<Vec2()> read, Vec2 to, float seconds,
                       std::function<void(Vec2)> write);
    static Tween Value(Ref<Component> target, std::function<Vec3()> read, Vec3 to, float seconds,
                       std::function<void(Vec3)> write);
    static Tween Value(Ref<Component> target, std::function<Color()> read, Color to, float seconds,
                       std::function<void(Color)> write);
    static Tween Value(float from, float to, float seconds, std::function<void(float)> write);  // of nobody
    // A field of the target itself.
    template <class T>
    static Tween Field(Ref<Component> target, T& field, T to, float seconds) {
        return Value(
            target, [&field] { return field; }, to, seconds, [&field](T value) { field = value; });
    }

    Tween Ease(::Ease ease) const;  // out-quad when none is given
    Tween Delay(float seconds) const;
    Tween Loops(int times, Loop kind = Loop::Restart) const;  // -1: endless
    Tween Relative() const;
    Tween From(float value) const;            // written at once; all axes or channels
    Tween Of(const Referable& target) const;  // another target than the kind gives it: ends with it, is found by it
    Tween Group(std::string_view name) const;
    Tween Unscaled() const;
    Tween OnStart(std::function<void()> action) const;
    Tween OnStep(std::function<void()> action) const;
    Tween Then(std::function<void()> action) const;    // complete: the tween counts as finished before this runs
    Tween OnKill(std::function<void()> action) const;  // only when it ends early

    bool IsRunning() const;
    void Drop() const;      // stays where it is, no completion
    void Complete() const;  // jumps to the end; the completion runs before this returns; an endless one just stops
    void Rewind() const;    // back to its start value, its delay ahead of it again
    void Pause() const;
    void Play() const;

    // By target: an object, its transform and each of its components are different targets. Position, scale and
    // rotation belong to the transform.
    static void DropAll(const Referable& target);
    static void CompleteAll(const Referable& target);
    static void CompleteGroup(std::string_view name);  // without the endless ones; empty: all tweens
    static bool AnyOn(const Referable& target);

    uint64_t Key() const { return key_; }

private:
    friend class Sequence;
    explicit Tween(uint64_t key) : key_(key) {}
    uint64_t key_ = 0;
};

// Tweens on one time line. It starts by itself like any tween, goes on without the parts whose target is gone, and ends
// silently with the last of them.
class Sequence {
public:
    Sequence();
    Sequence& Append(Tween tween);
    Sequence& Join(Tween tween);  // with the last one appended
    Sequence& Insert(float atSeconds, Tween tween);
    Sequence& Interval(float seconds);
    Sequence& Call(std::function<void()> action);
    Tween Start() const;  // the sequence as one tween: loops, delay, Then, Drop

private:
    uint64_t key_;
};
