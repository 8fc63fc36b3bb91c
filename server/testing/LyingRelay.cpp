#include "server/testing/LyingRelay.h"

#include <netinet/in.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <list>

#include "server/testing/RawClient.h"

namespace server {

constexpr int PATIENCE_MS = 100;  // so that it can be ended

LyingRelay::LyingRelay(uint16_t server, size_t piecesBefore)
    : server_(server), piecesBefore_(piecesBefore), door_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in place{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
    socklen_t size = sizeof place;
    if (bind(door_, reinterpret_cast<sockaddr*>(&place), size) != 0 || listen(door_, 16) != 0 ||
        getsockname(door_, reinterpret_cast<sockaddr*>(&place), &size) != 0)
        throw std::runtime_error("no port is free");
    port = ntohs(place.sin_port);
    accepting_ = std::jthread([this](std::stop_token stop) { Accept(stop); });
}

LyingRelay::~LyingRelay() {
    accepting_ = {};
    close(door_);
}

void LyingRelay::Accept(const std::stop_token& stop) {
    struct Line {
        std::atomic<bool> isOver = false;
        std::jthread thread = {};
    };
    std::list<Line> lines;
    for (unsigned seed = 0; !stop.stop_requested();) {
        lines.remove_if([](const Line& line) { return line.isOver.load(); });
        pollfd caller{door_, POLLIN, 0};
        if (poll(&caller, 1, PATIENCE_MS) <= 0) continue;
        const int game = accept4(door_, nullptr, nullptr, SOCK_CLOEXEC);
        Line& line = lines.emplace_back();
        line.thread = std::jthread([this, &line, game, seed = ++seed](std::stop_token stop) {
            Pass(stop, game, seed);
            line.isOver = true;
        });
    }
}

void LyingRelay::Pass(const std::stop_token& stop, int game, unsigned seed) {
    wire::ToGame reply;
    reply.mutable_reply();
    WildFrames frames(seed, false, {reply.SerializeAsString()});
    size_t piecesLeft = piecesBefore_ + frames.Below(piecesBefore_ + 1);
    const RawClient server(server_);
    const auto passOn = [](int from, int to) {
        char bytes[65'536];
        const ssize_t size = recv(from, bytes, sizeof bytes, 0);
        return size > 0 && send(to, bytes, size_t(size), MSG_NOSIGNAL) == size;
    };
    while (!stop.stop_requested()) {
        pollfd ends[]{{game, POLLIN, 0}, {server.socket, POLLIN, 0}};
        poll(ends, 2, PATIENCE_MS);
        if (ends[0].revents != 0 && !passOn(game, server.socket)) break;
        if (ends[1].revents == 0) continue;
        if (!passOn(server.socket, game)) break;
        if (piecesLeft > 0 && --piecesLeft > 0) continue;
        ++lies_;
        for (size_t packets = 1 + frames.Below(5); packets > 0; --packets) {
            const std::string packet = frames.NextPacket();
            if (send(game, packet.data(), packet.size(), MSG_NOSIGNAL) < 0) break;
        }
        if (frames.OneIn(2)) break;
        piecesLeft = 1 + frames.Below(25);  // the game may not have minded
    }
    close(game);
}

}  // namespace server
