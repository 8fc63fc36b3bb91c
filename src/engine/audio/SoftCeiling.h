// Keeps a sum of sounds below full scale without cutting it flat: bends from 0.6 on and stays below -1 dB, with room
// for what lies between two samples.
#pragma once

#include <cmath>

template <class Real>
Real SoftCeiling(Real x) {
    constexpr Real CEILING = Real(0.87), KNEE = Real(0.6), ROOM = CEILING - KNEE;
    const Real size = std::abs(x);
    return size <= KNEE ? x : std::copysign(KNEE + ROOM * std::tanh((size - KNEE) / ROOM), x);
}
