// Stands between games and their server. It passes on what both say, until a line has carried some seconds of a battle:
// then it says to the game what no server would, and perhaps hangs up.
#pragma once

#include <atomic>
#include <thread>

#include "server/testing/WildFrames.h"

namespace server {

class LyingRelay {
public:
    LyingRelay(uint16_t server, unsigned seed);
    ~LyingRelay();
    LyingRelay(const LyingRelay&) = delete;

    int Lies() const { return lies_; }
    uint16_t port = 0;

private:
    void Accept(const std::stop_token& stop);
    void Pass(const std::stop_token& stop, int game, unsigned seed);

    const uint16_t server_;
    const unsigned seed_;
    int door_;
    std::atomic<int> lies_ = 0;
    std::jthread accepting_;
};

}  // namespace server
