// Chance. A match and its AI own a source with a seed; what is only seen draws from Random::Shared().
#pragma once

#include <cstdint>

class Random {
public:
    explicit Random(uint64_t seed = 1);

    int Int(int from, int to);         // upper end excluded; equal ends give that value
    float Real(float from, float to);  // both ends included
    float Unit();                      // 0 to 1, both included

    uint64_t State() const { return state_; }
    static Random& Shared();

private:
    uint64_t Next();
    uint64_t state_;
};
