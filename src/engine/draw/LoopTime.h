// How far a loop has come that may run for days: a float that only grows stands still in the end.
#pragma once

#include <cmath>

// Without the whole rounds. One of them stays: whoever asks learns that it has run through.
inline float LoopTime(float seconds, float length) {
    return length > 0 && seconds >= 2 * length ? length + std::fmod(seconds, length) : seconds;
}
