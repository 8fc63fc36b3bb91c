/*
 * Measures sounds for loudness, and finds peaks that lie between samples. Both loudness measures
 * run Steps, which weights the samples with Ear and sums their power over short steps, then
 * Blocks, which slides a window of 0.4 s over those steps. They part after that: one averages the
 * windows through two gates, the other takes the loudest. TruePeak shares none of this and works
 * on the unweighted samples.
 */
#include "Loudness.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

using std::numbers::pi;

namespace {

// The ear's weighting: a shelf for the head and a cut below the voice.
class Ear {
public:
    Ear() {
        constexpr double SHELF = 1681.974450955533, SHELF_DB = 3.999843853973347, SHELF_Q = 0.7071752369554196,
                         CUT = 38.13547087602444, CUT_Q = 0.5003270373238773;
        double k = std::tan(pi * SHELF / RATE), whole = 1 + k / SHELF_Q + k * k;
        const double high = Gain(SHELF_DB), band = std::pow(high, 0.4996667741545416);
        shelf_ = {(high + band * k / SHELF_Q + k * k) / whole, 2 * (k * k - high) / whole,
                  (high - band * k / SHELF_Q + k * k) / whole, 2 * (k * k - 1) / whole,
                  (1 - k / SHELF_Q + k * k) / whole};
        k = std::tan(pi * CUT / RATE), whole = 1 + k / CUT_Q + k * k;
        cut_ = {1, -2, 1, 2 * (k * k - 1) / whole, (1 - k / CUT_Q + k * k) / whole};
    }
    double Hear(double v) { return cut_.Step(shelf_.Step(v)); }

private:
    struct Biquad {
        double b0 = 1, b1 = 0, b2 = 0, a1 = 0, a2 = 0, s1 = 0, s2 = 0;
        // s1 must be renewed before s2, since it needs the s2 of the sample before.
        double Step(double v) {
            const double out = b0 * v + s1;
            s1 = b1 * v - a1 * out + s2;
            s2 = b2 * v - a2 * out;
            return out;
        }
    };
    Biquad shelf_, cut_;
};

// Weighted power of each step of so many samples, both sides together.
Samples Steps(const Stereo& x, size_t step) {
    Samples power(x.size() / step + 1);
    const bool isOneSided = x.right.empty();
    for (const Samples* side : {&x.left, &x.right}) {
        // The filters remember what they heard, so each side starts with fresh ones.
        Ear ear;
        for (size_t i = 0; i < side->size(); ++i) {
            const double heard = ear.Hear((*side)[i]);
            power[i / step] += heard * heard / double(step) * (isOneSided ? 2 : 1);
        }
    }
    return power;
}

// Means of so many steps that follow one another.
Samples Blocks(const Samples& steps, size_t count) {
    Samples blocks;
    double sum = 0;
    for (size_t i = 0; i < steps.size(); ++i) {
        // A running sum: the new step comes in, the one that leaves the window goes out. Rounding
        // can leave it a hair below zero, hence the max below.
        sum += steps[i] - (i >= count ? steps[i - count] : 0);
        if (i + 1 >= count) blocks.push_back(std::max(sum, 0.0) / double(count));
    }
    return blocks;
}

double Lufs(double power) {
    return -0.691 + 10 * std::log10(power + 1e-12);
}

double MeanAbove(const Samples& blocks, double gate) {
    double sum = 0, count = 0;
    for (const double power : blocks)
        if (Lufs(power) > gate) sum += power, ++count;
    return count ? sum / count : 0;
}

}  // namespace

double Loudness::Whole(const Stereo& x) {
    Samples steps = Steps(x, RATE / 10);
    steps.pop_back();  // not a whole one
    const Samples blocks = Blocks(steps, 4);
    // The first mean takes the blocks above -70, the second those above a gate 10 dB under that
    // mean: a first mean of -20 puts the gate at -30.
    return Lufs(MeanAbove(blocks, Lufs(MeanAbove(blocks, -70)) - 10));
}

double Loudness::Loudest(const Stereo& x) {
    constexpr size_t WINDOW = 40;
    Samples steps = Steps(x, RATE / 100);
    // The zeros make room for at least one whole window, as max needs a block.
    steps.resize(steps.size() + WINDOW);
    return Lufs(std::ranges::max(Blocks(steps, WINDOW)));
}

double Loudness::TruePeak(const Stereo& x) {
    constexpr int BETWEEN = 4, REACH = 6;
    std::array<std::array<double, 2 * REACH>, BETWEEN> kernels{};
    for (int phase = 1; phase < BETWEEN; ++phase)
        for (int tap = 0; tap < 2 * REACH; ++tap) {
            // Distance from the wanted point to the tap, in samples. For phase 2, taps 5 and 6 lie
            // at -0.5 and 0.5. As phase 0 is left out it is never zero, so the division holds.
            const double at = tap - REACH + 1 - double(phase) / BETWEEN;
            kernels[size_t(phase)][size_t(tap)] =
                std::sin(pi * at) / (pi * at) * (0.5 + 0.5 * std::cos(pi * at / (REACH + 1)));
        }
    double peak = std::max(Peak(x.left), Peak(x.right));
    const double worth = peak * 0.7;  // only beside a high sample can something higher lie
    for (const Samples* side : {&x.left, &x.right})
        for (size_t i = REACH; i + REACH < side->size(); ++i) {
            if (std::max(std::abs((*side)[i]), std::abs((*side)[i + 1])) < worth) continue;
            for (int phase = 1; phase < BETWEEN; ++phase) {
                double v = 0;
                for (size_t tap = 0; tap < 2 * REACH; ++tap)
                    v += kernels[size_t(phase)][tap] * (*side)[i + tap - REACH + 1];
                peak = std::max(peak, std::abs(v));
            }
        }
    return 20 * std::log10(peak + 1e-12);
}
