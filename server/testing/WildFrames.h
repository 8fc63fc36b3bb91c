// What a line can carry that no game and no server sends: pieces, control frames between them, broken lengths and bits.
// Most frames are in order, so that the next one still finds somebody who reads it. A seed always says the same.
#pragma once

#include <random>
#include <string>
#include <vector>

namespace server {

class WildFrames {
public:
    // `sound` are messages that the other end understands. Whoever speaks to a server masks his frames.
    WildFrames(unsigned seed, bool isMasked, std::vector<std::string> sound)
        : chance_(seed), isMasked_(isMasked), sound_(std::move(sound)) {}

    std::string NextPacket();  // several frames or part of one
    bool OneIn(size_t count) { return Below(count) == 0; }
    size_t Below(size_t count) { return chance_() % count; }

private:
    std::string Frame();
    std::string Payload(bool isControl);

    std::mt19937 chance_;
    const bool isMasked_;
    const std::vector<std::string> sound_;
    bool isAmidMessage_ = false;
    std::string rest_;  // of a frame that has been cut
};

}  // namespace server
