// The time of a guest's views is that of the host's match. Where his match is slow or stands still, so do they; where
// his word or their own frames come late, they hurry until they are where he is.
#pragma once

#include <algorithm>
#include <cstdint>

class GuestClock {
public:
    void Hear(int32_t frame) {  // of all that the host tells
        const double told = frame / 60.0;
        if (!isRunning_) now_ = told;
        isRunning_ = true;
        told_ = std::max(told_, told);
        sinceTold_ = 0;
    }
    // How much time passes in this frame. Before the fight he has little to say.
    float Pass(float dt, bool isFighting) {
        constexpr float LONGEST_PAUSE = 1.8f;  // a host who plays reports his stamina every 1.5 seconds
        constexpr float UNNOTICED = 0.1f, SECONDS_TO_CATCH_UP = 0.5f, FASTEST = 8;
        if (!isRunning_) return dt;
        sinceTold_ += dt;
        if (isFighting && sinceTold_ > LONGEST_PAUSE) return 0;
        const float late = float(told_ + sinceTold_ - now_);
        const float noticed = late - std::clamp(late, -UNNOTICED, UNNOTICED);
        const float passed = dt * std::clamp(1 + noticed / SECONDS_TO_CATCH_UP, 0.0f, FASTEST);
        now_ += passed;
        return passed;
    }
    int32_t Frame() const { return int32_t(now_ * 60); }  // of the host's match

private:
    double told_ = 0, now_ = 0;  // seconds of the match
    float sinceTold_ = 0;
    bool isRunning_ = false;
};
