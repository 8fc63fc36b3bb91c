/*
 * A seeded generator: every draw advances the one state, so equal seeds and calls give equal
 * numbers.
 */
#include "engine/core/Random.h"

#include <random>

Random::Random(uint64_t seed) : state_(seed) {}

// splitmix64
uint64_t Random::Next() {
    uint64_t z = (state_ += 0x9e3779b97f4a7c15ull);
    z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9ull;
    z = (z ^ (z >> 27)) * 0x94d049bb133111ebull;
    return z ^ (z >> 31);
}

int Random::Int(int from, int to) {
    if (to <= from) return from;
    const uint64_t range = uint64_t(int64_t(to) - from);
    // Scales the upper 32 bits onto the range: for 0 to 6, a draw of 2^31 gives 3, and 6 is never
    // reached.
    return int(from + int64_t((Next() >> 32) * range >> 32));
}

float Random::Unit() {
    return float(Next() >> 40) / float((1 << 24) - 1);
}

float Random::Real(float from, float to) {
    const float t = Unit();
    return t == 1 ? to : from + (to - from) * t;
}

Random& Random::Shared() {
    static Random shared{std::random_device{}()};
    return shared;
}
