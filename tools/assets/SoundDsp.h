// Samples and what is done to them. All in double precision, and chance is a hash: a recipe sounds the same everywhere.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

constexpr int RATE = 44100;
using Samples = std::vector<double>;

struct Chance {
    uint64_t seed;
    double At(uint64_t n) const;  // number n of the seed, in 0..1 (1 excluded)
    double Signed(uint64_t n) const { return At(n) * 2 - 1; }
    uint64_t Branch(uint64_t k) const;  // the seed of something below
};
uint64_t SeedOf(std::string_view name);

// "2.5", "F#4" (a frequency), or a product such as "440*1.5*C5".
double Number(std::string_view text);
std::vector<std::string> Split(std::string_view text, char at);
// "seconds:share": what stands before and after the colon.
std::pair<std::string, std::string> Halves(const std::string& text);
std::pair<double, double> NumberPair(const std::string& text);

// Straight lines through points; constant before the first and after the last.
struct Line {
    std::vector<double> at, value;
    double operator()(double x) const;
};
Line Even(double length, std::vector<double> values);  // spread evenly over 0..length
// sin(2 pi turns), good to 1e-7 and several times as fast.
inline double Sine(double turns) {
    constexpr double ROUND = 0x1.8p52;
    double x = turns - ((turns + ROUND) - ROUND);  // the nearest whole turn away: -0.5..0.5
    x = x > 0.25 ? 0.5 - x : x < -0.25 ? -0.5 - x : x;
    const double y = x * x;
    return x * (6.2831853071795862 +
                y * (-41.341702240399755 +
                     y * (81.605249276075052 +
                          y * (-76.705859753061382 + y * (42.058693944897652 + y * -15.094642576822984)))));
}

// "a>b@0.1>c" over n samples.
Samples Curve(std::string_view text, size_t n);
// The same for frequencies: straight on the logarithm, times the pitch factor.
Samples PitchCurve(std::string_view text, size_t n, double pitch);

enum class Pass { Low, Band, High };
// State-variable filter whose frequency may move.
Samples Filter(const Samples& x, const Samples& frequency, double q, Pass pass);
Samples Filter(const Samples& x, double frequency, double q, Pass pass);

// What a room adds, as it is heard to the left and to the right; `seconds` until it has fallen by 60 dB.
std::pair<Samples, Samples> Echoes(const Samples& x, double seconds);
Samples Room(Samples x, double seconds, double share);
void Drive(Samples& x, double amount);
void MixIn(Samples& out, const Samples& x, size_t start);
double Peak(const Samples& x);
double Gain(double decibels);
