/*
 * Changes positions, scales, angles, numbers and colours over time, alone or lined up in
 * sequences. A Tween is only a key; the state is in a Run, kept in a reusable slot. RunTweens
 * advances the clock of each run that is not part of a sequence, PutAt turns the time into a round
 * and a part of it, and Show writes the value or moves a sequence's parts along. Ended runs are
 * only marked, and Sweep frees them once no callback is on the stack.
 */
#include "engine/core/Tween.h"

#include <algorithm>
#include <array>
#include <memory>

#include "engine/core/Event.h"
#include "engine/core/Random.h"
#include "engine/core/Stir.h"
#include "engine/core/WorldState.h"

namespace {
using Values = std::array<float, 4>;

enum class Kind { Position, LocalPosition, Scale, Angle, Number, Point, Tint, Sequence };
enum class Shape { Straight, Punch, Shake, Curve };

struct Run;
// A member of a sequence and the second at which its own clock, delay included, begins on the
// sequence's line.
struct Part {
    Run* run;
    double at;
};

// State of one tween or one sequence. What is over can no longer be found by its key; dropped
// marks in addition that it ended early, so that a sequence around it can count it as gone.
struct Run {
    uint64_t key = 0;  // 0: free
    Kind kind = Kind::Number;
    Shape shape = Shape::Straight;
    Ease ease = Ease::OutQuad;
    Loop loop = Loop::Restart;
    uint8_t axes = 0b1111;  // those that it writes
    bool relative = false, unscaled = false, paused = false, nested = false, hasTarget = false;
    bool hasStart = false, begun = false, over = false, dropped = false;
    int loops = 1;  // -1: endless
    float delay = 0, seconds = 0;
    double time = 0;  // how far it has come, the delay included; -1: a part of a sequence that has not begun
    Object* object = nullptr;
    Life target;
    Values start{}, end{};

    // Swings per second, not in all: Swing multiplies it by the duration.
    int vibrato = 0;
    float elasticity = 0;
    uint32_t seed = 0;
    std::vector<Vec3> curve;

    std::vector<Part> parts;  // of a sequence, by their time
    // The place on the line where the parts stand now, and where the last appended part began,
    // which is where Join puts the next one.
    double seek = 0, lastStart = 0;
    int round = 0;

    std::function<float()> readNumber;
    std::function<void(float)> writeNumber;
    std::function<Vec3()> readPoint;
    std::function<void(Vec3)> writePoint;
    std::function<Color()> readTint;
    std::function<void(Color)> writeTint;
    std::function<void()> onStart, onStep, then, onKill;
    std::string group;

    bool IsEndless() const { return loops < 0; }
    double Length() const { return delay + double(seconds) * std::max(1, loops); }
    // A part that has reached its end is done but not over, because its sequence may loop or be
    // rewound and need it again.
    bool IsDone() const { return over || (nested && time >= Length()); }
};

std::vector<std::unique_ptr<Run>> runs;  // by slot; addresses stay
std::vector<uint32_t> freeSlots;
std::vector<Run*> order;  // in which they were made
uint64_t lastSerial = 0;
int depth = 0;  // callbacks on the stack: nothing is freed under them

constexpr double TOLERANCE = TIME_TOLERANCE;

Run& NewRun(Kind kind, float seconds) {
    if (freeSlots.empty()) {
        freeSlots.push_back(uint32_t(runs.size()));
        runs.push_back(std::make_unique<Run>());
    }
    const uint32_t slot = freeSlots.back();
    freeSlots.pop_back();
    Run& run = *runs[slot];
    // The serial starts at 1, so no key is 0. A slot that is used again gets another serial, and
    // handles to its former run find nothing.
    run.key = ++lastSerial << 32 | slot;
    run.kind = kind;
    run.seconds = std::max(0.0f, seconds);
    order.push_back(&run);
    return run;
}

Run* Find(uint64_t key) {
    const size_t slot = key & 0xffffffff;
    if (key == 0 || slot >= runs.size()) return nullptr;
    Run& run = *runs[slot];
    return run.key == key && !run.over ? &run : nullptr;
}

// The count in depth keeps Sweep from freeing the run while its own callback is still executing.
// An exception is logged and goes no further, so the other tweens go on.
void Call(const Run& run, const std::function<void()>& action) {
    if (!action) return;
    ++depth;
    try {
        action();
    } catch (...) {
        LogFailure((run.object ? run.object->Name() + ": " : std::string()) + "tween's callback");
    }
    --depth;
}

// A sequence is gone when no target of its parts is left.
bool IsGone(const Run& run) {
    if (run.dropped || (run.hasTarget && run.target.IsOver())) return true;
    bool hasTargets = false;
    for (const Part& part : run.parts) {
        // Parts without a target, such as plain callbacks, do not count. A sequence made only of
        // those is never gone for lack of targets.
        if (!part.run->hasTarget && part.run->kind != Kind::Sequence) continue;
        if (!IsGone(*part.run)) return false;
        hasTargets = true;
    }
    return hasTargets;
}

// ---- values

Values From(Vec3 v) {
    return {v.x, v.y, v.z, 0};
}
Vec3 ToVec3(const Values& v) {
    return {v[0], v[1], v[2]};
}

Values Read(const Run& run) {
    switch (run.kind) {
        case Kind::Position: return From(run.object->transform.Position());
        case Kind::LocalPosition: return From(run.object->transform.LocalPosition());
        case Kind::Scale: return From(run.object->transform.LocalScale());
        case Kind::Angle: return {run.object->transform.LocalAngle()};
        case Kind::Number: return {run.readNumber ? run.readNumber() : run.start[0]};
        case Kind::Point: return From(run.readPoint());
        case Kind::Tint: {
            const Color c = run.readTint();
            return {c.r, c.g, c.b, c.a};
        }
        case Kind::Sequence: break;
    }
    return {};
}

void Write(const Run& run, Values v) {
    // Fills the axes that are not its own with what is there now, so that a PositionX and a
    // PositionY can run on one object without undoing each other.
    if (run.axes != 0b1111) {
        const Values now = Read(run);
        for (size_t i = 0; i < v.size(); ++i)
            if (!(run.axes >> i & 1)) v[i] = now[i];
    }
    switch (run.kind) {
        case Kind::Position: run.object->transform.SetPosition(ToVec3(v)); break;
        case Kind::LocalPosition: run.object->transform.SetLocalPosition(ToVec3(v)); break;
        case Kind::Scale: run.object->transform.SetLocalScale(ToVec3(v)); break;
        case Kind::Angle: run.object->transform.SetLocalAngle(v[0]); break;
        case Kind::Number: run.writeNumber(v[0]); break;
        case Kind::Point: run.writePoint(ToVec3(v)); break;
        case Kind::Tint: run.writeTint({v[0], v[1], v[2], v[3]}); break;
        case Kind::Sequence: break;
    }
}

// Swings to one side and the other, each smaller and longer than the one before, and ends at 0. Peak gives a swing's
// end, between -1 and 1.
template <class Peak>
Values Swing(const Run& run, float t, Peak peak) {
    // The n-th swing takes n shares of the time. A vibrato of 10 over 0.5 seconds makes 5 swings
    // and 15 shares: the first lasts 1/15 of the time, the last 5/15. The last takes whatever is
    // left, so rounding at t = 1 cannot fall behind it.
    const int swings = std::max(2, int(float(run.vibrato) * run.seconds));
    const float whole = float(swings * (swings + 1)) / 2;
    float begin = 0;
    for (int i = 0; i < swings; ++i) {
        const float length = float(i + 1) / whole;
        if (t >= begin + length && i + 1 < swings) {
            begin += length;
            continue;
        }
        const float part = ApplyEase(run.ease, (t - begin) / length);
        const Values from = i == 0 ? Values{} : peak(i - 1), to = i + 1 == swings ? Values{} : peak(i);
        const float left = 1 - float(i) / float(swings), leftAfter = 1 - float(i + 1) / float(swings);
        Values v{};
        for (size_t k = 0; k < v.size(); ++k)
            v[k] = Lerp(from[k] * (i == 0 ? 1 : left), to[k] * (i == 0 ? 1 : leftAfter), part);
        return v;
    }
    return {};
}

// The same seed and index always give the same number, so a swing's peak stays put from frame to
// frame without being stored. Index -1 gives the direction that all swings of one shake share.
float Chance(uint32_t seed, int index) {
    return Random(uint64_t(seed) << 32 | uint32_t(index)).Unit();
}

Values ShapeAt(const Run& run, float t) {
    Values v{};
    switch (run.shape) {
        case Shape::Straight: break;
        case Shape::Punch:
            v = Swing(run, t, [&](int i) {
                Values peak = run.end;
                for (float& x : peak) x *= i % 2 == 0 ? 1 : -run.elasticity;
                return peak;
            });
            break;
        case Shape::Shake:
            v = Swing(run, t, [&](int i) {
                // Back across the middle each time, up to a quarter turn to the side.
                const float angle = PI * (float(i) + (Chance(run.seed, i) - 0.5f)) + 2 * PI * Chance(run.seed, -1);
                // An angle has only two sides, so the sign alternates and chance sets the size:
                // 0.6 gives 0.8 of the strength.
                if (run.kind == Kind::Angle)
                    return Values{run.end[0] * (i % 2 ? -1 : 1) * (0.5f + Chance(run.seed, i) / 2)};
                return Values{run.end[0] * std::cos(angle), run.end[1] * std::sin(angle), run.end[2] * std::cos(angle)};
            });
            break;
        // Each piece has two control points and an end, and starts where the one before ended.
        // With six points and an eased value of 0.75, along is 1.5: the second piece, half way,
        // from curve[2] through curve[3] to curve[5]. The index is held to the last piece, so that
        // the end of the curve is still on it. The points are absolute, hence the return before
        // start is added.
        case Shape::Curve: {
            const size_t curves = run.curve.size() / 3;
            const float along = ApplyEase(run.ease, t) * float(curves);
            const size_t index = std::min(size_t(std::max(0.0f, along)), curves - 1);
            const float u = along - float(index), w = 1 - u;
            const Vec3 from = index == 0 ? ToVec3(run.start) : run.curve[index * 3 - 1];
            const Vec3* p = &run.curve[index * 3];
            return From(from * (w * w * w) + p[0] * (3 * w * w * u) + p[1] * (3 * w * u * u) + p[2] * (u * u * u));
        }
    }
    for (size_t i = 0; i < v.size(); ++i) v[i] += run.start[i];
    return v;
}

// ---- the time line

void SeekSequence(Run& run, int round, double to);

// The place in the whole run: how many rounds are behind it, and how far the present one is.
void Show(Run& run, int round, float part) {
    const bool back = run.loop == Loop::BackAndForth && round % 2 == 1;
    if (run.kind == Kind::Sequence) return SeekSequence(run, round, double(back ? 1 - part : part) * run.seconds);
    if (back) part = 1 - part;
    if (run.shape != Shape::Straight) return Write(run, ShapeAt(run, part));
    // Incremental adds the rounds behind it: in the third round, where the ease gives 0.5, the
    // value is 2.5.
    const float eased = ApplyEase(run.ease, part) + (run.loop == Loop::Incremental ? float(round) : 0);
    Values v;
    // The end is exactly what was asked for.
    for (size_t i = 0; i < v.size(); ++i) v[i] = eased == 1 ? run.end[i] : Lerp(run.start[i], run.end[i], eased);
    Write(run, v);
}

void Begin(Run& run) {
    run.begun = true;
    // The start is read now and not when the tween was made, so a delayed tween sets out from
    // where its target is after the delay. A start set by From is kept.
    if (!run.hasStart && run.kind != Kind::Sequence) {
        run.start = Read(run);
        run.hasStart = true;
    }
    // Turns a distance into a goal once the start is known: by 5 from 20 becomes 25.
    if (run.relative) {
        for (size_t i = 0; i < run.end.size(); ++i) run.end[i] += run.start[i];
        run.relative = false;
    }
    Call(run, run.onStart);
}

void PutAt(Run& run, double time) {
    const double t = time - run.delay;
    if (t < -TOLERANCE) return;
    ++depth;
    try {
        if (!run.begun) Begin(run);
        // The callback in Begin may have dropped the tween.
        if (!run.over) {
            // Three rounds of 0.5 seconds at t = 1.2 give round 2 and part 0.4. The tolerance can
            // count a round just before it is full, which would make the part slightly negative,
            // hence the 0 below it. A tween without duration goes straight to its end.
            int round = run.seconds > 0 ? int((t + TOLERANCE) / run.seconds) : run.IsEndless() ? 0 : run.loops;
            float part = run.seconds > 0 ? std::max(0.0f, float(t / run.seconds - round)) : 1;
            // Stays at the end of the last round instead of showing the start of one more: in the
            // example, t = 1.5 gives round 3 and becomes round 2, part 1.
            if (!run.IsEndless() && round >= run.loops) {
                round = run.loops - 1;
                part = 1;
            }
            Show(run, round, part);
        }
    } catch (...) {
        LogFailure((run.object ? run.object->Name() + ": " : std::string()) + "tween");
        // A failing read or write would fail again in each frame, so the run ends here, without
        // onKill.
        run.over = run.dropped = true;
    }
    --depth;
    if (!run.over) Call(run, run.onStep);
}

// Brings each part that has begun by then up to the given second, earliest first, so that of two
// parts writing the same value the later one wins. A part close enough to its end is set exactly
// on it, which marks it as done and calls its then once in this pass, even if the step jumped over
// the whole part.
void Forward(Run& run, double to) {
    // Asked for each part, since a callback may end the whole sequence.
    for (size_t i = 0; i < run.parts.size() && !run.over; ++i) {
        const auto [part, at] = run.parts[i];
        if (at > to + TOLERANCE) break;
        if (part->IsDone() || IsGone(*part)) continue;
        const double length = part->Length();
        part->time = to - at + TOLERANCE >= length ? length : to - at;
        const bool ends = part->time == length;
        PutAt(*part, part->time);
        if (ends) Call(*part, part->then);
    }
    run.seek = to;
}

// Goes from the last part to the first, so that the values from before the earliest part are
// written last and remain. It shows values directly instead of through PutAt, and so calls neither
// onStep nor then for the parts. A part of 2 seconds that starts at 1 stands at a quarter when the
// line is back at 1.5.
void Backward(Run& run, double to) {
    for (size_t i = run.parts.size(); i-- > 0;) {
        const auto [part, at] = run.parts[i];
        if (part->time < 0 || part->over || IsGone(*part)) continue;
        const double inside = std::max(0.0, to - at - part->delay);
        if (part->begun) Show(*part, 0, part->seconds > 0 ? float(std::min(1.0, inside / part->seconds)) : 0);
        part->time = to < at ? -1 : to - at;
    }
    run.seek = to;
}

void ToStart(Run& run) {
    Backward(run, 0);
    // Backward leaves parts that start at 0 with time 0, and one without duration would then count
    // as done and be skipped in the next round.
    for (const Part& part : run.parts) part.run->time = -1;
}

void SeekSequence(Run& run, int round, double to) {
    // Plays every unfinished round to its end, so that a long frame skips no part and no callback.
    // With rounds of 2 seconds, a step from 1.9 to 2.1 goes forward to 2, back to the start and
    // forward to 0.1.
    while (run.round < round && !run.over) {
        const bool wasBack = run.loop == Loop::BackAndForth && run.round % 2 == 1;
        wasBack ? Backward(run, 0) : Forward(run, run.seconds);
        ++run.round;
        if (run.loop == Loop::BackAndForth) continue;
        ToStart(run);
    }
    if (run.over) return;
    to >= run.seek ? Forward(run, to) : Backward(run, to);
}

void End(Run& run) {
    run.over = true;
    for (const Part& part : run.parts) End(*part.run);
}

// Ends the run before the callback, which therefore finds the tween no longer running and cannot
// complete it a second time.
void Finish(Run& run) {
    End(run);
    Call(run, run.then);
}

// Parts end along with it, but only the run itself gets its onKill.
void Stop(Run& run) {
    End(run);
    run.dropped = true;
    Call(run, run.onKill);
}

// Jumps to the final value and calls then, also for a tween still waiting in its delay. One
// without an end has no final value and is dropped instead.
void CompleteRun(Run& run) {
    if (run.IsDone() || IsGone(run)) return;
    if (run.IsEndless()) return Stop(run);
    run.time = run.Length();
    PutAt(run, run.time);
    if (!run.over) Finish(run);
}

void Free(Run& run) {
    for (const Part& part : run.parts) Free(*part.run);
    const uint32_t slot = uint32_t(run.key & 0xffffffff);
    // Resets the run to key 0, by which Sweep takes it out of the order, and releases what its
    // callbacks held. The slot number has to be read from the key before this.
    run = {};
    freeSlots.push_back(slot);
}

void Sweep() {
    // Called from within a callback, it leaves the work to a later Sweep. Parts are freed only
    // together with their sequence, which points to them.
    if (depth > 0) return;
    for (size_t i = 0; i < order.size(); ++i)
        if (order[i]->over && !order[i]->nested) Free(*order[i]);
    std::erase_if(order, [](const Run* run) { return run->key == 0; });
}

// Those that match at this moment: what their callbacks start is not among them.
template <class Test, class Action>
void ForEachNow(Test test, Action action) {
    // Keys instead of pointers: an action's callbacks may end other runs in the list, and Find
    // then passes over them.
    std::vector<uint64_t> keys;
    for (const Run* run : order)
        if (!run->IsDone() && test(*run)) keys.push_back(run->key);
    for (const uint64_t key : keys)
        if (Run* run = Find(key)) action(*run);
}

auto IsOn(const Referable& target) {
    return [&target](const Run& run) { return run.hasTarget && run.target.IsOf(target); };
}

void SetTarget(Run& run, const Referable& target) {
    run.hasTarget = true;
    run.target = Life(target);
}

// Moves, scales and turns belong to the transform.
Run& OnTransform(Kind kind, const Ref<Object>& target, float seconds, Values to, uint8_t axes = 0b1111) {
    Run& run = NewRun(kind, seconds);
    run.object = &*target;
    run.end = to;
    run.axes = axes;
    SetTarget(run, target->transform);
    return run;
}

Run& OnComponent(Kind kind, const Ref<Component>& target, float seconds, Values to) {
    Run& run = NewRun(kind, seconds);
    run.object = &target->object();
    run.end = to;
    SetTarget(run, *target);
    return run;
}

Run& Swinging(Run& run, Shape shape, int vibrato, float elasticity) {
    run.shape = shape;
    run.vibrato = vibrato;
    run.elasticity = elasticity;
    // Drawn once for each shake, so that two of them differ but each repeats its own path.
    if (shape == Shape::Shake) run.seed = uint32_t(Random::Shared().Int(0, 1 << 30));
    return run;
}
}  // namespace

void RunTweens(float dt, float unscaledDt) {
    // Tweens that callbacks start in this loop lie behind the count and first move in the next
    // frame. Access is by index, since adding them may reallocate the list.
    const size_t count = order.size();
    for (size_t i = 0; i < count; ++i) {
        Run& run = *order[i];
        const float passed = run.unscaled ? unscaledDt : dt;
        // With dt at 0 the scaled tweens stand still while the unscaled ones go on. Parts are
        // moved by their sequence only, on its clock.
        if (run.over || run.paused || run.nested || passed <= 0) continue;
        if (IsGone(run)) {
            // A tween whose target is gone ends silently: neither then nor onKill is called.
            run.over = true;
            continue;
        }
        run.time += passed;
        // What shakes or throbs only asks for attention.
        const bool leadsSomewhere = run.shape != Shape::Punch && run.shape != Shape::Shake;
        if (leadsSomewhere && !run.IsEndless() && run.time > run.delay) Stir::Note();
        PutAt(run, run.time);
        if (!run.over && !run.IsEndless() && run.time + TOLERANCE >= run.Length()) Finish(run);
    }
    Sweep();
}

// Ends everything without any callback.
void ClearTweens() {
    for (Run* run : order) run->over = true;
    Sweep();
}

// ---- kinds

Tween Tween::Position(Ref<Object> target, Vec3 to, float seconds) {
    return Tween(OnTransform(Kind::Position, target, seconds, ::From(to)).key);
}
Tween Tween::PositionX(Ref<Object> target, float to, float seconds) {
    return Tween(OnTransform(Kind::Position, target, seconds, {to}, 0b001).key);
}
// The goal sits in the place of its axis: y is the second value and the second bit of the mask.
Tween Tween::PositionY(Ref<Object> target, float to, float seconds) {
    return Tween(OnTransform(Kind::Position, target, seconds, {0, to}, 0b010).key);
}
Tween Tween::LocalMove(Ref<Object> target, Vec3 to, float seconds) {
    return Tween(OnTransform(Kind::LocalPosition, target, seconds, ::From(to)).key);
}
Tween Tween::LocalMoveX(Ref<Object> target, float to, float seconds) {
    return Tween(OnTransform(Kind::LocalPosition, target, seconds, {to}, 0b001).key);
}
Tween Tween::LocalMoveY(Ref<Object> target, float to, float seconds) {
    return Tween(OnTransform(Kind::LocalPosition, target, seconds, {0, to}, 0b010).key);
}
Tween Tween::Scale(Ref<Object> target, Vec3 to, float seconds) {
    return Tween(OnTransform(Kind::Scale, target, seconds, ::From(to)).key);
}
Tween Tween::ScaleX(Ref<Object> target, float to, float seconds) {
    return Tween(OnTransform(Kind::Scale, target, seconds, {to}, 0b001).key);
}
Tween Tween::Rotate(Ref<Object> target, float toDegrees, float seconds) {
    return Tween(OnTransform(Kind::Angle, target, seconds, {toDegrees}).key);
}
// For punches and shakes, end holds how far to swing and not a goal. A PunchScale by 0.2 on a
// scale of 1 first goes to 1.2 and finishes back at 1.
Tween Tween::PunchPosition(Ref<Object> target, Vec3 by, float seconds, int vibrato, float elasticity) {
    Run& run = OnTransform(Kind::LocalPosition, target, seconds, ::From(by));
    return Tween(Swinging(run, Shape::Punch, vibrato, elasticity).key);
}
Tween Tween::PunchScale(Ref<Object> target, Vec3 by, float seconds, int vibrato, float elasticity) {
    return Tween(
        Swinging(OnTransform(Kind::Scale, target, seconds, ::From(by)), Shape::Punch, vibrato, elasticity).key);
}
Tween Tween::PunchRotation(Ref<Object> target, float byDegrees, float seconds, int vibrato, float elasticity) {
    return Tween(
        Swinging(OnTransform(Kind::Angle, target, seconds, {byDegrees}), Shape::Punch, vibrato, elasticity).key);
}
Tween Tween::ShakePosition(Ref<Object> target, float seconds, Vec3 strength, int vibrato) {
    Run& run = OnTransform(Kind::LocalPosition, target, seconds, ::From(strength));
    return Tween(Swinging(run, Shape::Shake, vibrato, 1).key);
}
Tween Tween::ShakeRotation(Ref<Object> target, float seconds, float degrees, int vibrato) {
    return Tween(Swinging(OnTransform(Kind::Angle, target, seconds, {degrees}), Shape::Shake, vibrato, 1).key);
}
Tween Tween::Curve(Ref<Object> target, std::vector<Vec3> bezier, float seconds) {
    // Checked before a run is made, so that a refused curve leaves nothing behind.
    if (bezier.empty() || bezier.size() % 3 != 0)
        throw std::invalid_argument("a curve takes three points for each piece");
    Run& run = OnTransform(Kind::Position, target, seconds, ::From(bezier.back()));
    run.shape = Shape::Curve;
    run.curve = std::move(bezier);
    return Tween(run.key);
}

Tween Tween::Value(Ref<Component> target, std::function<float()> read, float to, float seconds,
                   std::function<void(float)> write) {
    Run& run = OnComponent(Kind::Number, target, seconds, {to});
    run.readNumber = std::move(read);
    run.writeNumber = std::move(write);
    return Tween(run.key);
}
Tween Tween::Value(Ref<Component> target, std::function<Vec2()> read, Vec2 to, float seconds,
                   std::function<void(Vec2)> write) {
    return Value(
        target, [read = std::move(read)]() -> Vec3 { return read(); }, Vec3(to), seconds,
        [write = std::move(write)](Vec3 v) { write(v.xy()); });
}
Tween Tween::Value(Ref<Component> target, std::function<Vec3()> read, Vec3 to, float seconds,
                   std::function<void(Vec3)> write) {
    Run& run = OnComponent(Kind::Point, target, seconds, ::From(to));
    run.readPoint = std::move(read);
    run.writePoint = std::move(write);
    return Tween(run.key);
}
Tween Tween::Value(Ref<Component> target, std::function<Color()> read, Color to, float seconds,
                   std::function<void(Color)> write) {
    Run& run = OnComponent(Kind::Tint, target, seconds, {to.r, to.g, to.b, to.a});
    run.readTint = std::move(read);
    run.writeTint = std::move(write);
    return Tween(run.key);
}
// Has no target, so it runs to its end unless it is dropped or Of binds it to something.
Tween Tween::Value(float from, float to, float seconds, std::function<void(float)> write) {
    Run& run = NewRun(Kind::Number, seconds);
    run.start = {from};
    run.hasStart = true;
    run.end = {to};
    run.writeNumber = std::move(write);
    return Tween(run.key);
}

// ---- options

template <class Change>
static Tween With(Tween tween, Change change) {
    if (Run* run = Find(tween.Key())) change(*run);
    return tween;
}

Tween Tween::Ease(::Ease ease) const {
    return With(*this, [&](Run& run) { run.ease = ease; });
}
Tween Tween::Delay(float seconds) const {
    return With(*this, [&](Run& run) { run.delay = std::max(0.0f, seconds); });
}
Tween Tween::Loops(int times, Loop kind) const {
    return With(*this, [&](Run& run) {
        // Any negative number means endless, and 0 counts as 1.
        run.loops = times < 0 ? -1 : std::max(1, times);
        run.loop = kind;
    });
}
Tween Tween::Relative() const {
    return With(*this, [](Run& run) { run.relative = true; });
}
Tween Tween::From(float value) const {
    return With(*this, [&](Run& run) {
        run.start.fill(value);
        run.hasStart = true;
        // Written at once, so the old value is not seen until the first step or during a delay.
        // All four places are filled, and the axes decide which of them count.
        Write(run, run.start);
    });
}
Tween Tween::Of(const Referable& target) const {
    return With(*this, [&](Run& run) { SetTarget(run, target); });
}
Tween Tween::Group(std::string_view name) const {
    return With(*this, [&](Run& run) { run.group = name; });
}
Tween Tween::Unscaled() const {
    return With(*this, [](Run& run) { run.unscaled = true; });
}
Tween Tween::OnStart(std::function<void()> action) const {
    return With(*this, [&](Run& run) { run.onStart = std::move(action); });
}
Tween Tween::OnStep(std::function<void()> action) const {
    return With(*this, [&](Run& run) { run.onStep = std::move(action); });
}
Tween Tween::Then(std::function<void()> action) const {
    return With(*this, [&](Run& run) { run.then = std::move(action); });
}
Tween Tween::OnKill(std::function<void()> action) const {
    return With(*this, [&](Run& run) { run.onKill = std::move(action); });
}

// ---- while it runs

bool Tween::IsRunning() const {
    const Run* run = Find(key_);
    return run != nullptr && !IsGone(*run);
}
void Tween::Drop() const {
    if (Run* run = Find(key_); run != nullptr && !IsGone(*run)) Stop(*run);
}
void Tween::Complete() const {
    if (Run* run = Find(key_)) CompleteRun(*run);
}
// Goes back to before the delay but remains begun: the start is not read again, and OnStart is not
// called a second time.
void Tween::Rewind() const {
    Run* run = Find(key_);
    if (run == nullptr || IsGone(*run)) return;
    run->time = 0;
    if (!run->begun) return;
    if (run->kind == Kind::Sequence) {
        ToStart(*run);
        run->round = 0;
    } else {
        Show(*run, 0, 0);
    }
}
void Tween::Pause() const {
    // Only RunTweens heeds this. A paused tween can still be completed, and a sequence moves its
    // paused parts on.
    if (Run* run = Find(key_)) run->paused = true;
}
void Tween::Play() const {
    if (Run* run = Find(key_)) run->paused = false;
}

void Tween::DropAll(const Referable& target) {
    ForEachNow(IsOn(target), [](Run& run) { Stop(run); });
}
void Tween::CompleteAll(const Referable& target) {
    ForEachNow(IsOn(target), CompleteRun);
}
void Tween::CompleteGroup(std::string_view name) {
    // An empty name stands for all groups. Endless tweens are left running, whereas CompleteAll
    // drops them, and parts are left to their sequence.
    ForEachNow(
        [name](const Run& run) { return !run.nested && !run.IsEndless() && (name.empty() || run.group == name); },
        CompleteRun);
}
size_t CountTweens() {
    // Includes parts of sequences and runs that are over but not yet swept.
    return order.size();
}

bool Tween::AnyOn(const Referable& target) {
    return std::any_of(order.begin(), order.end(),
                       [on = IsOn(target)](const Run* run) { return !run->IsDone() && on(*run); });
}

// ---- sequences

static Run* AddPart(uint64_t sequence, uint64_t part, double at) {
    Run* whole = Find(sequence);
    Run* run = Find(part);
    if (whole == nullptr || run == nullptr || run->nested || run == whole) return nullptr;
    if (run->IsEndless()) throw std::invalid_argument("an endless tween cannot be part of a sequence");
    run->nested = true;
    run->time = -1;
    // Parts with equal times stay in the order in which they were added, which is also the order
    // in which they write.
    const auto after = std::upper_bound(whole->parts.begin(), whole->parts.end(), at,
                                        [](double t, const Part& p) { return t < p.at; });
    whole->parts.insert(after, {run, at});
    whole->seconds = std::max(whole->seconds, float(at + run->Length()));
    return run;
}

// It is in the running list from here on, and an empty one would be finished by the next
// RunTweens, so the parts have to be added before that.
Sequence::Sequence() : key_(NewRun(Kind::Sequence, 0).key) {}

Sequence& Sequence::Append(Tween tween) {
    if (Run* whole = Find(key_)) {
        // Appending 1 second and then 2 puts the second tween at 1 and makes the whole 3 long. A
        // Join of 3 seconds then also starts at 1 and stretches it to 4.
        whole->lastStart = whole->seconds;
        AddPart(key_, tween.key_, whole->lastStart);
    }
    return *this;
}
Sequence& Sequence::Join(Tween tween) {
    if (const Run* whole = Find(key_)) AddPart(key_, tween.key_, whole->lastStart);
    return *this;
}
Sequence& Sequence::Insert(float atSeconds, Tween tween) {
    AddPart(key_, tween.key_, atSeconds);
    return *this;
}
Sequence& Sequence::Interval(float seconds) {
    // Moves both the end and the place for Join behind the gap.
    if (Run* whole = Find(key_)) whole->lastStart = whole->seconds += seconds;
    return *this;
}
Sequence& Sequence::Call(std::function<void()> action) {
    // A tween without duration that writes nothing: Forward reaches its end as soon as the line
    // comes to it and calls the action, again in each round that restarts.
    return Append(Tween::Value(0, 0, 0, [](float) {}).Then(std::move(action)));
}
Tween Sequence::Start() const {
    return Tween(key_);
}
