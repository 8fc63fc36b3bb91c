// Turns real time into frames of 1/60 s.
#pragma once

#include "engine/core/LostTime.h"
#include "engine/core/World.h"

class FrameClock {
public:
    // How many frames are due after so many seconds: at most five, time beyond that is forgotten.
    int FramesAfter(double seconds) {
        left_ += seconds;
        int frames = int(left_ / FRAME_SECONDS);
        // A wait close to one frame is one: else every second picture of a 60 Hz screen would stutter. What it lacks
        // is owed, so that two players' games keep the same pace whatever their screens.
        if (frames == 0 && left_ > 0 && std::abs(seconds - FRAME_SECONDS) < 0.004) frames = 1;
        left_ -= frames * double(FRAME_SECONDS);
        if (frames <= MOST) return frames;
        LostTime::seconds += left_ + (frames - MOST) * double(FRAME_SECONDS);
        left_ = 0;
        return MOST;
    }
    double UntilNext() const { return FRAME_SECONDS - left_; }

private:
    static constexpr int MOST = 5;
    double left_ = 0;
};
