/*
 * Turns recipe text into numbers and curves, and shapes buffers of samples at a fixed rate. Number
 * reads a value or a note, Points places such values in time, and Curve and PitchCurve spread them
 * over samples, which may then steer the moving Filter. Echoes builds on Filter, and Room on
 * Echoes. Nothing is kept between calls, so equal arguments give equal results, chance included.
 */
#include "SoundDsp.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <numbers>
#include <optional>
#include <stdexcept>

using std::numbers::pi;

// SplitMix64 entered directly at position n: no state advances, so draws may be taken in any order
// or left out without changing the others.
double Chance::At(uint64_t n) const {
    uint64_t z = seed + (n + 1) * 0x9E3779B97F4A7C15ull;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9ull;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EBull;
    // The shift leaves 53 bits, just what a double holds exactly, so rounding can never lift the
    // result to 1.
    return double((z ^ (z >> 31)) >> 11) * 0x1p-53;
}

uint64_t Chance::Branch(uint64_t k) const {
    return uint64_t(Chance{seed ^ (k * 0x51ED2701)}.At(0) * 0x1p53);
}

// FNV-1a. The bytes are taken unsigned, or names beyond ASCII would hash differently where char is
// signed.
uint64_t SeedOf(std::string_view name) {
    uint64_t h = 0xCBF29CE484222325ull;
    for (const unsigned char c : name) h = (h ^ c) * 0x100000001B3ull;
    return h;
}

// Empty parts are kept: "a>>b" gives three, and an empty text gives one empty part, so callers may
// rely on at least one.
std::vector<std::string> Split(std::string_view text, char at) {
    std::vector<std::string> parts;
    for (size_t from = 0;;) {
        const size_t to = text.find(at, from);
        parts.emplace_back(text.substr(from, to - from));
        if (to == std::string_view::npos) return parts;
        from = to + 1;
    }
}

std::pair<std::string, std::string> Halves(const std::string& text) {
    const std::vector<std::string> parts = Split(text, ':');
    if (parts.size() != 2) throw std::runtime_error("\"" + text + "\" should be two values with a colon between them");
    return {parts[0], parts[1]};
}

std::pair<double, double> NumberPair(const std::string& text) {
    const auto [first, second] = Halves(text);
    return {Number(first), Number(second)};
}

// Counts semitones from A4: C5 is 0 + 12 * 5 - 57 = 3, hence 440 * 2^(3/12) = 523.25 Hz. Whatever
// is no note comes back empty, and Number then tries it as a plain number.
static std::optional<double> NoteFrequency(std::string_view text) {
    constexpr int STEPS[] = {9, 11, 0, 2, 4, 5, 7};  // A to G above C
    if (text.size() < 2 || text.size() > 3 || text[0] < 'A' || text[0] > 'G' || !std::isdigit(text.back())) return {};
    int key = STEPS[text[0] - 'A'] + 12 * (text.back() - '0') - 57;
    if (text.size() == 3) {
        if (text[1] != '#' && text[1] != 'b') return {};
        key += text[1] == '#' ? 1 : -1;
    }
    return 440 * std::pow(2, key / 12.0);
}

double Number(std::string_view text) {
    double product = 1;
    for (const std::string& factor : Split(text, '*')) {
        double value = 0;
        if (const auto note = NoteFrequency(factor)) {
            value = *note;
        } else {
            // The whole factor must be used up, so "2x" and the empty factor in "2*" both throw.
            // from_chars also ignores the locale.
            const auto [end, failed] = std::from_chars(factor.data(), factor.data() + factor.size(), value);
            if (failed != std::errc() || end != factor.data() + factor.size())
                throw std::runtime_error("\"" + std::string(text) + "\" is no number");
        }
        product *= value;
    }
    return product;
}

double Line::operator()(double x) const {
    if (x <= at.front()) return value.front();
    if (x >= at.back()) return value.back();
    // The last point at or before x. The two tests above ensure that a later point follows, so the
    // division is never by zero, even where two points share a time and the line jumps.
    const size_t i = size_t(std::upper_bound(at.begin(), at.end(), x) - at.begin()) - 1;
    return value[i] + (value[i + 1] - value[i]) / (at[i + 1] - at[i]) * (x - at[i]);
}

Line Even(double length, std::vector<double> values) {
    // A lone value is doubled, or the spacing below would divide by zero.
    if (values.size() == 1) values.push_back(values[0]);
    Line line{{}, std::move(values)};
    for (size_t i = 0; i < line.value.size(); ++i)
        line.at.push_back(length * double(i) / double(line.value.size() - 1));
    return line;
}

// First at 0, last at the end, others spread evenly where no time is given.
static Line Points(std::string_view text, double seconds) {
    Line line;
    std::vector<bool> given;
    for (const std::string& point : Split(text, '>')) {
        const size_t mark = point.find('@');
        line.value.push_back(Number(std::string_view(point).substr(0, mark)));
        given.push_back(mark != std::string::npos);
        line.at.push_back(given.back() ? Number(std::string_view(point).substr(mark + 1)) : 0);
    }
    const size_t last = line.at.size() - 1;
    // An open end lies at the full length, but not before a first point that was given a later
    // time.
    if (!given[last]) line.at[last] = std::max(seconds, given[0] ? line.at[0] : 0);
    if (last == 0) line.at[0] = 0;
    given[0] = given[last] = true;
    for (size_t i = 1; i < last; ++i) {
        if (given[i]) continue;
        size_t next = i;
        while (!given[next]) ++next;
        line.at[i] = line.at[i - 1] + (line.at[next] - line.at[i - 1]) / double(next - i + 1);
    }
    return line;
}

Samples Curve(std::string_view text, size_t n) {
    const Line line = Points(text, double(n) / RATE);
    Samples out(n);
    for (size_t i = 0; i < n; ++i) out[i] = line(double(i) / RATE);
    return out;
}

constexpr size_t STEP = 16;  // samples between which curves are worked out

Samples PitchCurve(std::string_view text, size_t n, double pitch) {
    Line line = Points(text, double(n) / RATE);
    if (line.value.size() == 1) return Samples(n, line.value[0] * pitch);
    // On the logarithm equal times make equal intervals: halfway from 440 to 880 lies 622, not
    // 660. Frequencies must therefore be above zero.
    for (double& v : line.value) v = std::log(v);
    const auto at = [&](size_t i) { return std::exp(line(double(i) / RATE)) * pitch; };
    Samples out(n);
    double from = at(0);
    for (size_t begin = 0; begin < n; begin += STEP) {
        // May lie beyond the last sample, which is harmless because a Line stays constant after
        // its end.
        const double to = at(begin + STEP);
        for (size_t i = begin; i < std::min(begin + STEP, n); ++i)
            out[i] = from + (to - from) * double(i - begin) / double(STEP);
        from = to;
    }
    return out;
}

namespace {
// Solves the feedback within the same sample, hence the division. The low, band and high outputs
// add up to the input. s1 and s2 carry the past, so each signal needs its own state and its
// samples in order.
struct FilterState {
    double k, s1 = 0, s2 = 0;
    double Step(double v, double g, Pass pass) {
        const double band = (s1 + g * (v - s2)) / (1 + g * (g + k));
        const double low = s2 + g * band;
        s1 = 2 * band - s1;
        s2 = 2 * low - s2;
        return pass == Pass::Low ? low : pass == Pass::Band ? k * band : v - k * band - low;
    }
};
double Warp(double frequency) {
    // The tangent makes the digital filter turn at the frequency asked for. It grows without bound
    // towards half the rate, so the clamp stops at 0.45 of it.
    return std::tan(pi * std::clamp(frequency, 20.0, 0.45 * RATE) / RATE);
}
}  // namespace

Samples Filter(const Samples& x, const Samples& frequency, double q, Pass pass) {
    FilterState state{1 / q};
    Samples out(x.size());
    double g = 0;
    for (size_t i = 0; i < x.size(); ++i) {
        if (i % STEP == 0) g = Warp(frequency[i]);
        out[i] = state.Step(x[i], g, pass);
    }
    return out;
}

Samples Filter(const Samples& x, double frequency, double q, Pass pass) {
    FilterState state{1 / q};
    const double g = Warp(frequency);
    Samples out(x.size());
    for (size_t i = 0; i < x.size(); ++i) out[i] = state.Step(x[i], g, pass);
    return out;
}

// Four delays that feed one another.
std::pair<Samples, Samples> Echoes(const Samples& x, double seconds) {
    constexpr double DELAYS[] = {0.0131, 0.0173, 0.0211, 0.0269};
    const size_t n = x.size() + size_t(seconds * RATE);
    Samples soft = Filter(x, 4500, 0.7, Pass::Low), left(n), right(n);
    soft.resize(n);
    size_t lag[4];
    double keep[4];
    std::array<Samples, 4> line;
    for (int i = 0; i < 4; ++i) {
        lag[i] = size_t(DELAYS[i] * (0.6 + seconds) * RATE);
        // The loss for one pass, chosen so that the passes within `seconds` multiply to a
        // thousandth, which is -60 dB. `seconds` must be above zero.
        keep[i] = std::pow(10, -3.0 * double(lag[i]) / RATE / seconds);
        line[i].resize(n + lag[i] + 1);  // begins with lag + 1 zeros
    }
    for (size_t t = 0; t < n; ++t) {
        double now[4], late[4];
        for (int i = 0; i < 4; ++i) {
            now[i] = line[i][t + 1];
            // Mixing in the previous sample dulls the echo a little more on every round. The half
            // balances the sums below, which would otherwise double the loudness; only `keep` and
            // this dulling let it fade.
            late[i] = (0.65 * now[i] + 0.35 * line[i][t]) * keep[i] / 2;
        }
        const double a = late[0] + late[1], b = late[0] - late[1], c = late[2] + late[3], d = late[2] - late[3];
        const double in = soft[t] * 0.5;
        line[0][t + lag[0] + 1] = a + c + in;
        line[1][t + lag[1] + 1] = b + d + in;
        line[2][t + lag[2] + 1] = a - c + in;
        line[3][t + lag[3] + 1] = b - d + in;
        // The sides add the same four delays with different signs, so they differ without further
        // echoes.
        left[t] = now[0] - now[1] + now[2] - now[3];
        right[t] = now[0] + now[1] - now[2] - now[3];
    }
    return {std::move(left), std::move(right)};
}

// Takes the left side only. The result is longer than x by the fading time.
Samples Room(Samples x, double seconds, double share) {
    const Samples heard = Echoes(x, seconds).first;
    x.resize(heard.size());
    for (size_t i = 0; i < x.size(); ++i) x[i] += share * heard[i];
    return x;
}

void Drive(Samples& x, double amount) {
    // Divided by its own value at 1, so full scale stays full scale while quieter samples rise:
    // with amount 2, 0.5 becomes 0.79.
    for (double& v : x) v = std::tanh(v * amount) / std::tanh(amount);
}

void MixIn(Samples& out, const Samples& x, size_t start) {
    out.resize(std::max(out.size(), start + x.size()));
    for (size_t i = 0; i < x.size(); ++i) out[start + i] += x[i];
}

double Peak(const Samples& x) {
    double peak = 0;
    for (const double v : x) peak = std::max(peak, std::abs(v));
    return peak;
}

double Gain(double decibels) {
    return std::pow(10, decibels / 20);
}
