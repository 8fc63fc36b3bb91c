/*
 * Turns the keys of one recipe line into a buffer of samples. FindSource maps the line's word to a
 * function, which is then called with the keys, a pitch factor and a Chance. Tone, ring and voice
 * turn f into a frequency for each sample and sum it into the phase that drives their oscillators,
 * while pluck and play read f as a single number. Shape, or a fade of their own in ring and pluck,
 * then bounds the sound in time. A required key that is missing throws.
 */
#include "SoundSources.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "SoundFont.h"

using std::numbers::pi;

// Rounded down to whole samples; a negative t gives an empty buffer.
static size_t Length(const Keys& keys) {
    return size_t(std::max(0.0, keys.Value("t") * RATE));
}

struct Envelope {
    double rise = 0.002, curve = 3;
};
// Rises, holds, then falls as (1-x)^c to exact silence at the end.
static void Shape(Samples& x, const Keys& keys, Envelope usual = {}) {
    const double rise = keys.Value("a", usual.rise), hold = keys.Value("h", 0), curve = keys.Value("c", usual.curve);
    // The floor avoids a division by zero when rise and hold use up the whole length. Example: 1 s
    // with a=0.1, h=0.4 and c=2 leaves 0.5 s to fall, so at 0.75 s the factor is (1-0.5)^2 = 0.25.
    const double fall = std::max(double(x.size()) / RATE - rise - hold, 1e-4);
    for (size_t i = 0; i < x.size(); ++i) {
        const double at = double(i) / RATE;
        const double in = at < rise ? std::pow(std::sin(pi / 2 * at / rise), 2) : 1;
        x[i] *= in * std::pow(1 - std::clamp((at - rise - hold) / fall, 0.0, 1.0), curve);
    }
}

// The frequency of each sample; vib is rate:semitones.
static Samples Frequency(const Keys& keys, double pitch, size_t n) {
    Samples f = PitchCurve(keys.Text("f"), n, pitch);
    if (keys.Has("vib")) {
        const auto [rate, depth] = NumberPair(keys.Text("vib"));
        for (size_t i = 0; i < n; ++i) f[i] *= std::exp2(depth / 12 * Sine(rate * double(i) / RATE));
    }
    return f;
}

// Counted in periods, not radians. Multiplying time by a changing frequency would make the wave
// jump; a running sum stays continuous through glides and vibrato.
static Samples Phase(const Samples& frequency) {
    Samples phase(frequency.size());
    double sum = 0;
    for (size_t i = 0; i < phase.size(); ++i) phase[i] = (sum += frequency[i]) / RATE;
    return phase;
}

// Rounds the corners of saw and square, so that nothing folds back.
static double StepFix(double x, double dt) {
    // x is the position in the period, 0 to 1, and dt its advance per sample. The correction grows
    // from 0 to 1 just before the wrap and returns from -1 to 0 just after it. For a saw with
    // dt=0.1, 0.9 at x=0.95 and -0.9 at x=0.05 become 0.65 and -0.65.
    if (x > 1 - dt) {
        const double u = (x - 1) / dt;
        return u * u + 2 * u + 1;
    }
    if (x < dt) {
        const double u = x / dt;
        return 2 * u - u * u - 1;
    }
    return 0;
}

static Samples Tone(const Keys& keys, double pitch, Chance) {
    const size_t n = Length(keys);
    const Samples f = Frequency(keys, pitch, n), phase = Phase(f);
    const std::string wave = keys.Text("wave", "sine");
    Samples y(n);
    if (wave == "sine") {
        double ratio = 0;
        Samples index(n);
        if (keys.Has("fm")) {  // ratio:index, the index a curve
            const auto [first, second] = Halves(keys.Text("fm"));
            ratio = Number(first);
            index = Curve(second, n);
        }
        for (size_t i = 0; i < n; ++i) y[i] = Sine(phase[i] + index[i] / (2 * pi) * Sine(ratio * phase[i]));
    } else if (wave == "saw" || wave == "square" || wave == "tri") {
        for (size_t i = 0; i < n; ++i) {
            // The saw jumps once per period, at u=0. The square also jumps at u=0.5, the other
            // way, hence its second correction with opposite sign. The triangle has no jump and
            // needs none.
            const double u = phase[i] - std::floor(phase[i]), dt = f[i] / RATE;
            if (wave == "saw")
                y[i] = 2 * u - 1 - StepFix(u, dt);
            else if (wave == "tri")
                y[i] = 1 - 4 * std::abs(std::fmod(u + 0.25, 1) - 0.5);
            else
                y[i] = (u < 0.5 ? 1 : -1) + StepFix(u, dt) - StepFix(std::fmod(u + 0.5, 1), dt);
        }
    } else {
        throw std::runtime_error("unknown wave \"" + wave + "\"");
    }
    Shape(y, keys);
    return y;
}

static Samples Noise(const Keys& keys, double, Chance chance) {
    Samples y(Length(keys));
    for (size_t i = 0; i < y.size(); ++i) y[i] = chance.Signed(i);
    Shape(y, keys);
    return y;
}

// Overtones of struck bodies, and how much faster the high ones die.
struct Body {
    std::string_view name;
    std::vector<double> overtones;
    double damp;
};
static const Body& FindBody(const std::string& name) {
    static const Body BODIES[] = {
        {"steel", {1, 1.58, 2.24, 2.76, 3.56, 4.21, 5.40, 6.85, 8.93}, 0.45},
        {"bar", {1, 2.756, 5.404, 8.933}, 0.9},
        {"bell", {0.5, 1, 1.19, 1.5, 2, 2.51, 2.66, 3.01, 4.1}, 0.6},
        {"wood", {1, 1.83, 2.57, 3.42, 4.9}, 0.9},
        {"bone", {1, 1.47, 2.09, 2.56, 3.9}, 0.5},
        {"glass", {1, 2.32, 4.25, 6.63}, 0.5},
        {"skin", {1, 1.59, 2.14, 2.30, 2.65, 2.92, 3.5}, 0.7},
        {"stone", {1, 1.43, 1.9, 2.6, 3.1, 4.2}, 0.6},
        {"coin", {1, 1.73, 2.33, 3.91, 4.11}, 0.35},
        {"marimba", {1, 3.98, 9.6}, 1.1},
    };
    for (const Body& body : BODIES)
        if (body.name == name) return body;
    throw std::runtime_error("unknown body \"" + name + "\"");
}

// A struck body: decaying sines. soft: how weakly the high ones are struck.
static Samples Ring(const Keys& keys, double pitch, Chance chance) {
    const Body& body = FindBody(keys.Text("of"));
    const double seconds = keys.Value("t"), soft = keys.Value("soft", 0.7), loose = keys.Value("loose", 0.01);
    const size_t n = Length(keys);
    const Samples f = PitchCurve(keys.Text("f"), n, pitch), phase = Phase(f);
    const double highest = n ? *std::max_element(f.begin(), f.end()) : 0;
    Samples y(n);
    for (size_t k = 0; k < body.overtones.size(); ++k) {
        // Chance is asked by k, not in turn, so an overtone skipped below does not shift the
        // numbers of the others.
        const double r = body.overtones[k], tuned = r * (1 + loose * chance.Signed(3 * k));
        if (highest * tuned > 0.4 * RATE) continue;
        const double size = std::pow(r, -soft) * (0.6 + 0.8 * chance.At(3 * k + 1));
        // exp(-6.9) is about 0.001, so the level falls to a thousandth in the time in brackets.
        // For a bar with t=2, overtone 2.756 gets 2.756^-0.9 = 0.40 of that, about 0.8 s. The cap
        // at 1 keeps the bell's 0.5 from outlasting t.
        const double fade = std::exp(-6.9 / RATE / (seconds * std::min(1.0, std::pow(r, -body.damp))));
        double level = size;
        for (size_t i = 0; i < n; ++i, level *= fade) {
            const double at = phase[i] * tuned;
            // A weaker twin beside it: nothing is quite round.
            y[i] += level * (Sine(at) + 0.5 * Sine(at * (1 + loose / 2)));
        }
    }
    const double rise = keys.Value("a", 0.0007);
    for (size_t i = 0; i < n; ++i) {
        const double at = double(i) / RATE;
        y[i] *= std::clamp(at / rise, 0.0, 1.0) * std::clamp((seconds - at) / (0.2 * seconds), 0.0, 1.0);
    }
    return y;
}

// A string: a burst of noise that runs round a delay and loses its edge. bright 0..1, t until silence.
static Samples Pluck(const Keys& keys, double pitch, Chance chance) {
    // The averaging in the loop below delays by half a sample; taking it off here makes one round
    // last RATE / f samples.
    const double seconds = keys.Value("t"), f = keys.Value("f") * pitch, period = RATE / f - 0.5;
    const size_t n = Length(keys), lag = size_t(period), pad = lag + 2;
    const double part = period - double(lag);
    // The burst is laid out twice and the first copy dropped after filtering: by then the filter
    // has settled, so the end of the kept copy joins its beginning.
    Samples burst(2 * lag);
    for (size_t i = 0; i < lag; ++i) burst[i] = burst[i + lag] = chance.Signed(i);
    burst = Filter(burst, f * (2 + 18 * keys.Value("bright", 0.5)), 0.7, Pass::Low);
    burst.erase(burst.begin(), burst.begin() + long(lag));
    double mean = 0;
    for (const double v : burst) mean += v / double(lag);

    // Leading zeros let the loop read lag + 2 samples back without testing for the start.
    Samples y(pad + n);
    for (size_t i = 0; i < std::min(lag, n); ++i) y[pad + i] = burst[i] - mean;
    // Loss per round, 10^-3 after f * seconds rounds: f=100 and t=2 give 200 rounds at about 0.966
    // each.
    const double keep = std::pow(10, -3 / (f * seconds));
    // A two-point average and an interpolation between whole samples in one. The weights add up to
    // 1 and their mean delay is lag + 0.5 + part, which is RATE / f; the average wears down high
    // frequencies first.
    for (size_t i = pad + lag; i < y.size(); ++i)
        y[i] = keep * (0.5 * (1 - part) * y[i - lag] + 0.5 * y[i - lag - 1] + 0.5 * part * y[i - lag - 2]);
    y.erase(y.begin(), y.begin() + long(pad));
    for (size_t i = 0; i < n; ++i) {
        const double at = double(i) / RATE;
        y[i] *= 2 * std::clamp(at / 0.001, 0.0, 1.0) * std::clamp((seconds - at) / (0.3 * seconds), 0.0, 1.0);
    }
    return y;
}

// Three resonances of the mouth for each vowel; m is closed lips.
static const double* Vowel(const std::string& name) {
    struct Mouth {
        char name;
        double resonances[3];
    };
    static constexpr Mouth MOUTHS[] = {{'a', {730, 1090, 2440}}, {'e', {530, 1840, 2480}}, {'i', {300, 2200, 2950}},
                                       {'o', {500, 850, 2410}},  {'u', {320, 800, 2240}},  {'A', {660, 1700, 2410}},
                                       {'O', {640, 1190, 2390}}, {'r', {490, 1350, 1700}}, {'m', {250, 1000, 2200}}};
    for (const Mouth& mouth : MOUTHS)
        if (name.size() == 1 && name[0] == mouth.name) return mouth.resonances;
    throw std::runtime_error("unknown vowel \"" + name + "\"");
}

// A throat: harmonics of f shaped by vowels (say=o>a). size: length of the throat; breath, rough: 0..1.
static Samples Voice(const Keys& keys, double pitch, Chance chance) {
    constexpr size_t STEP = 64, SHAKE = 400;  // samples between which mouth and pitch are worked out
    const size_t n = Length(keys);
    const double size = keys.Value("size", 1), breath = keys.Value("breath", 0.1), rough = keys.Value("rough", 0);

    const Samples f = Frequency(keys, pitch, n);
    Samples shaken(n);
    for (size_t i = 0; i < n; ++i) {
        const double from = chance.Signed(i / SHAKE), to = chance.Signed(i / SHAKE + 1);
        shaken[i] = f[i] * (1 + (0.01 + 0.06 * rough) * (from + (to - from) * double(i % SHAKE) / SHAKE));
    }
    const Samples phase = Phase(shaken);

    const std::vector<std::string> vowels = Split(keys.Text("say"), '>');
    // One point more than there are blocks, because between also reads the point after i: n=130
    // gives 3 blocks and 4 points, and i=129 reads points 2 and 3.
    const size_t steps = (n + STEP - 1) / STEP + 1;
    Samples mouth[4], pitchAt(steps);
    for (size_t m = 0; m < 4; ++m) {
        std::vector<double> values;
        for (const std::string& vowel : vowels) values.push_back((m < 3 ? Vowel(vowel)[m] : 3500) / size);
        const Line line = Even(double(n), values);
        for (size_t i = 0; i < steps; ++i) mouth[m].push_back(line(double(i * STEP)));
    }
    for (size_t i = 0; i < steps; ++i) pitchAt[i] = f[std::min(i * STEP, n - 1)];

    const auto between = [](const Samples& values, size_t i) {
        const double from = values[i / STEP], to = values[i / STEP + 1];
        return from + (to - from) * double(i % STEP) / STEP;
    };
    Samples y(n), gain(steps);
    // Counted at the lowest pitch, which needs the most: 100 Hz gives 70. Where the pitch climbs
    // to 200 Hz, harmonics from the 38th on pass 7500 Hz and get a gain of 0.
    const int harmonics = int(7000 / *std::min_element(f.begin(), f.end()));
    for (int h = 1; h <= harmonics; ++h) {
        for (size_t i = 0; i < steps; ++i) {
            const double hf = h * pitchAt[i];
            gain[i] = hf < 7500 ? 1 : 0;
            for (const Samples& resonance : mouth) {
                const double m = resonance[i];
                // One resonance: close to 1 far below m, m / (60 + 0.05 * m) at m itself (about
                // 5.9 for 500 Hz), falling off above. The four multiply.
                gain[i] *= m * m / std::hypot(m * m - hf * hf, (60 + 0.05 * m) * hf);
            }
        }
        for (size_t i = 0; i < n; ++i) y[i] += between(gain, i) * Sine(h * phase[i] + h * h * 0.0477);
    }
    double power = 0;
    for (size_t i = 0; i < n; ++i) {
        y[i] *= 1 - rough * (0.5 + 0.5 * Sine(phase[i] / 2 + 0.25));  // every second pulse weaker: a growl
        power += y[i] * y[i] / double(n);
    }
    // Levels the voice to an RMS of a third before breath is added, so breath keeps its proportion
    // whatever the vowels. The tiny term avoids dividing by zero on silence.
    for (double& v : y) v /= std::sqrt(power) * 3 + 1e-9;
    if (breath != 0) {
        Samples air(n), at(n);
        for (size_t i = 0; i < n; ++i) air[i] = Chance{chance.seed + 1}.Signed(i);
        constexpr double SHARES[] = {1, 0.7, 0.4};
        for (size_t m = 0; m < 3; ++m) {
            for (size_t i = 0; i < n; ++i) at[i] = between(mouth[m], i);
            const Samples hiss = Filter(air, at, 4, Pass::Band);
            for (size_t i = 0; i < n; ++i) y[i] += breath * SHARES[m] * hiss[i];
        }
    }
    Shape(y, keys, {0.015, 1.5});
    return y;
}

// A note of the sound font. For kit:76 (key 76 of the drum kit) f is the speed at which the drum is played back.
static Samples Play(const Keys& keys, double pitch, Chance) {
    const size_t n = Length(keys);
    const int force = int(keys.Value("vel", 100));
    const std::string of = keys.Text("of");
    const SoundFont::Lease font;
    Samples y;
    if (of.starts_with("kit:")) {
        y = font->Note(128, 0, int(Number(of.substr(4))), 12 * std::log2(keys.Value("f", 1) * pitch), force, n);
    } else {
        const int program = InstrumentNumber(of);
        // The nearest key is played and the remainder passed on: 450 Hz is key 69.39, so 69 and
        // 0.39.
        const double key = 69 + 12 * std::log2(keys.Value("f") * pitch / 440), nearest = std::nearbyint(key);
        y = font->Note(0, program, int(nearest), key - nearest, force, n, font->Skip(program, int(nearest)));
    }
    Shape(y, keys, {0.0005, 0.7});
    return y;
}

Source FindSource(std::string_view word) {
    if (word == "tone") return Tone;
    if (word == "noise") return Noise;
    if (word == "ring") return Ring;
    if (word == "pluck") return Pluck;
    if (word == "voice") return Voice;
    if (word == "play") return Play;
    return nullptr;
}
