// The time of a guest's views is that of the host's match. Where his match is slow or stands still, so do they; where
// his word or their own frames come late, they hurry until they are where he is.
#pragma once

#include <algorithm>
#include <cstdint>

class GuestClock {
public:
    void PassRealTime(double seconds) { latest_ += seconds; }
    // Of all that the host tells. His first word may have come late.
    void Hear(int32_t frame) {
        constexpr double LONGEST_SILENCE = 12;
        const double told = frame / 60.0;
        if (!isRunning_) now_ = told, latest_ = told + LONGEST_SILENCE;
        isRunning_ = true;
        told_ = std::max(told_, std::min(told, latest_));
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
    double latest_ = 0;          // no host can be further
    float sinceTold_ = 0;
    bool isRunning_ = false;
};
