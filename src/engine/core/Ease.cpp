/*
 * Maps progress from 0 to 1 onto the curve of an ease. ApplyEase splits the enum value into a
 * family and a way, picks the family's "in" formula and lets Turned derive the other two ways from
 * it.
 */
#include <cmath>

#include "engine/core/Tween.h"

namespace {
constexpr float OVERSHOOT = 1.70158f;

// Four parabolas that meet at 1: the first reaches it at t = 1 / 2.75, the second dips to 0.75 at
// 1.5 / 2.75 and is back at 1 at 2 / 2.75. The later dips are shallower.
float OutBounce(float t) {
    constexpr float STRENGTH = 7.5625f, SPAN = 2.75f;
    if (t < 1 / SPAN) return STRENGTH * t * t;
    if (t < 2 / SPAN) return t -= 1.5f / SPAN, STRENGTH * t * t + 0.75f;
    if (t < 2.5f / SPAN) return t -= 2.25f / SPAN, STRENGTH * t * t + 0.9375f;
    return t -= 2.625f / SPAN, STRENGTH * t * t + 0.984375f;
}

float InElastic(float t) {
    // The shift of 1.075 makes the curve end at 1: for t = 1 the sine is taken of -0.075 * 2 * PI
    // / 0.3 = -PI / 2, which is -1.
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1.075f) * 2 * PI / 0.3f);
}

enum class Way { In, Out, InOut };

// Each curve is given as its "in" form; the others are that form turned round, or both halves.
template <class Curve>
float Turned(Way way, float t, Curve in) {
    switch (way) {
        case Way::In: return in(t);
        case Way::Out: return 1 - in(1 - t);
        // For x * x at t = 0.75: in(0.5) = 0.25, so the result is 1 - 0.125 = 0.875.
        case Way::InOut: return t < 0.5f ? in(2 * t) / 2 : 1 - in(2 - 2 * t) / 2;
    }
    return t;
}
}  // namespace

float ApplyEase(Ease ease, float t) {
    // The ends are exact this way; the exponential curve, for one, would give 1 / 1024 at 0.
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    if (ease == Ease::Linear) return t;
    // Relies on the enum listing each family as In, Out, InOut, from InSine on. Index 5 gives 5 %
    // 3 = 2, so InOut, and going back 2 lands on the In of the same family.
    const int index = static_cast<int>(ease) - static_cast<int>(Ease::InSine);
    const Way way = static_cast<Way>(index % 3);
    switch (static_cast<Ease>(static_cast<int>(ease) - index % 3)) {
        case Ease::InSine: return Turned(way, t, [](float x) { return 1 - std::cos(x * PI / 2); });
        case Ease::InQuad: return Turned(way, t, [](float x) { return x * x; });
        case Ease::InCubic: return Turned(way, t, [](float x) { return x * x * x; });
        case Ease::InQuart: return Turned(way, t, [](float x) { return x * x * x * x; });
        case Ease::InQuint: return Turned(way, t, [](float x) { return x * x * x * x * x; });
        case Ease::InExpo: return Turned(way, t, [](float x) { return std::exp2(10 * (x - 1)); });
        case Ease::InCirc: return Turned(way, t, [](float x) { return 1 - std::sqrt(1 - x * x); });
        case Ease::InBack: {
            // Turned halves the curve for InOut and with it the overshoot, so the pull is made
            // stronger there.
            const float pull = way == Way::InOut ? OVERSHOOT * 1.525f : OVERSHOOT;
            return Turned(way, t, [pull](float x) { return x * x * ((pull + 1) * x - pull); });
        }
        case Ease::InElastic: return Turned(way, t, InElastic);
        case Ease::InBounce: return Turned(way, t, [](float x) { return 1 - OutBounce(1 - x); });
        default: return t;
    }
}
