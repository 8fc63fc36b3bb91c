// Turns real time into frames of 1/60 s.
#pragma once

#include "engine/core/World.h"

class FrameClock {
public:
    // How many frames are due after so many seconds: at most five, time beyond that is forgotten.
    int FramesAfter(double seconds) {
        // A wait close to one frame is one: else every second picture of a 60 Hz screen would stutter.
        if (std::abs(seconds - FRAME_SECONDS) < 0.004) return 1;
        left_ += seconds;
        const int frames = int(left_ / FRAME_SECONDS);
        left_ -= frames * double(FRAME_SECONDS);
        if (frames <= MOST) return frames;
        left_ = 0;
        return MOST;
    }
    double UntilNext() const { return FRAME_SECONDS - left_; }

private:
    static constexpr int MOST = 5;
    double left_ = 0;
};
