/*
 * Produces random WebSocket traffic that is mostly well formed. NextPacket strings frames together
 * and sometimes cuts the result, keeping the rest for its next call; Frame picks the kind and the
 * damage, and Payload the contents. Between calls, isAmidMessage_ remembers whether a data message
 * is still open.
 */
#include "server/testing/WildFrames.h"

#include <utility>

#include "server/testing/RawClient.h"

namespace server {

std::string WildFrames::NextPacket() {
    std::string packet = std::exchange(rest_, "");
    // Below(6) may give no frames; the loop then still adds one if there is no rest to send.
    for (size_t frames = Below(6); frames > 0 || packet.empty(); frames -= frames > 0) packet += Frame();
    if (OneIn(4)) {
        const size_t kept = 1 + Below(packet.size());
        rest_ = packet.substr(kept);
        packet.resize(kept);
    }
    return packet;
}

std::string WildFrames::Frame() {
    constexpr uint8_t LAST = 0x80, TEXT = 1, BINARY = 2, CLOSE = 8, PING = 9, PONG = 10;
    const bool isControl = OneIn(3);
    uint8_t first = LAST;
    if (isControl) {
        first |= OneIn(12) ? CLOSE : OneIn(2) ? PING : PONG;
    } else {
        // Only the first piece of a message names its type; later ones keep opcode 0. Control
        // frames leave isAmidMessage_ alone, so they can fall between pieces.
        if (!isAmidMessage_) first |= OneIn(12) ? TEXT : BINARY;
        isAmidMessage_ = OneIn(2);
        if (isAmidMessage_) first &= ~LAST;
    }
    if (OneIn(60)) first ^= 1 << Below(8);
    std::string frame = RawClient::Frame(Payload(isControl), first, isMasked_ != OneIn(100));
    // Hits one of the bytes 1 to 9, or fewer in a short frame; the first byte is left to the line
    // above.
    if (OneIn(60)) frame[1 + Below(std::min<size_t>(frame.size() - 1, 9))] = char(chance_());  // length and mask
    return frame;
}

std::string WildFrames::Payload(bool isControl) {
    if (OneIn(3)) return "";
    // sound_ needs at least one message, since Below(0) would divide by zero.
    if (!isControl && OneIn(3)) return sound_[Below(sound_.size())];
    // Control frames draw from the first four sizes, as WebSocket allows them 125 bytes at most.
    // 125 and 126, like 65'535 and 65'536, lie on both sides of a change in the length's form.
    constexpr size_t SIZES[] = {1, 2, 124, 125, 126, 1535, 1536, 1537, 65'535, 65'536, 300'000};
    return std::string(SIZES[Below(isControl ? 4 : std::size(SIZES))], char(chance_()));
}

}  // namespace server
