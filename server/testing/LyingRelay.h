// Stands between games and their server. It passes on what both say for a while. Then it says to the game what no
// server would, and perhaps hangs up.
#pragma once

#include <atomic>
#include <thread>

#include "online/link/sockets/Tls.h"
#include "server/testing/WildFrames.h"

namespace server {

class LyingRelay {
public:
    // How often the server may speak first on each line. A search takes fewer pieces, a battle some twenty a second.
    static constexpr size_t UNTIL_BATTLE = 15;
    LyingRelay(uint16_t server, size_t piecesBefore, bool isTls = false);
    ~LyingRelay();
    LyingRelay(const LyingRelay&) = delete;

    int Lies() const { return lies_; }
    std::string address;  // for games

private:
    void Accept(const std::stop_token& stop);
    void Pass(const std::stop_token& stop, int socket, unsigned seed);

    const uint16_t server_;
    const size_t piecesBefore_;
    online::TlsContext tls_;  // none: it speaks to games in the clear
    int door_;
    std::atomic<int> lies_ = 0;
    std::jthread accepting_;
};

}  // namespace server
