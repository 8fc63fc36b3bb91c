#include "server/testing/LyingRelay.h"

#include <netinet/in.h>
#include <openssl/ssl.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <list>

#include "engine/core/Files.h"
#include "online/link/sockets/Stream.h"
#include "server/testing/RawClient.h"

namespace server {

constexpr int PATIENCE_MS = 100;  // so that it can be ended

namespace {

// A game that has called.
class Game {
public:
    Game(int socket, SSL_CTX* context) : socket(socket) {
        if (context == nullptr) return;
        const timeval patience{5, 0};
        setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
        tls_.reset(SSL_new(context), SSL_free);
        SSL_set_fd(tls_.get(), socket);
        SSL_set_accept_state(tls_.get());
    }
    ~Game() { close(socket); }
    Game(const Game&) = delete;

    ssize_t Receive(char* bytes, size_t size) const {
        return tls_ ? SSL_read(tls_.get(), bytes, int(size)) : recv(socket, bytes, size, 0);
    }
    bool Send(std::string_view bytes) const {
        const ssize_t sent = tls_ ? SSL_write(tls_.get(), bytes.data(), int(bytes.size()))
                                  : send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
        return sent == ssize_t(bytes.size());
    }

    const int socket;

private:
    std::shared_ptr<SSL> tls_;
};

online::TlsContext NewCertificate() {
    const Files::ScratchFolder folder;
    const std::string file = folder.path / "certificate.pem";
    const std::string make =
        "openssl req -x509 -newkey ec -pkeyopt ec_paramgen_curve:P-256 -noenc -subj /CN=test 2>/dev/null -out " + file +
        " -keyout " + file;
    const online::TlsContext context = online::NewTlsContext();
    if (std::system(make.c_str()) != 0 || SSL_CTX_use_certificate_chain_file(context.get(), file.c_str()) != 1 ||
        SSL_CTX_use_PrivateKey_file(context.get(), file.c_str(), SSL_FILETYPE_PEM) != 1)
        throw std::runtime_error("no certificate can be made");
    return context;
}

}  // namespace

LyingRelay::LyingRelay(uint16_t server, size_t piecesBefore, bool isTls)
    : server_(server), piecesBefore_(piecesBefore), door_(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    sockaddr_in place{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
    socklen_t size = sizeof place;
    if (bind(door_, reinterpret_cast<sockaddr*>(&place), size) != 0 || listen(door_, 16) != 0 ||
        getsockname(door_, reinterpret_cast<sockaddr*>(&place), &size) != 0)
        throw std::runtime_error("no port is free");
    address = "127.0.0.1:" + std::to_string(ntohs(place.sin_port));
    if (isTls) {
        tls_ = NewCertificate();
        address += "/" + online::FingerprintOf(SSL_CTX_get0_certificate(tls_.get()));
    }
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

void LyingRelay::Pass(const std::stop_token& stop, int socket, unsigned seed) {
    online::IgnoreBrokenPipes();
    const Game game(socket, tls_.get());
    wire::ToGame reply;
    reply.mutable_reply();
    WildFrames frames(seed, false, {reply.SerializeAsString()});
    size_t piecesLeft = piecesBefore_ + frames.Below(piecesBefore_ + 1);
    const RawClient server(server_);
    char bytes[65'536];
    while (!stop.stop_requested()) {
        pollfd ends[]{{game.socket, POLLIN, 0}, {server.socket, POLLIN, 0}};
        poll(ends, 2, PATIENCE_MS);
        if (ends[0].revents != 0) {
            const ssize_t size = game.Receive(bytes, sizeof bytes);
            if (size <= 0 || send(server.socket, bytes, size_t(size), MSG_NOSIGNAL) != size) break;
        }
        if (ends[1].revents == 0) continue;
        const ssize_t size = recv(server.socket, bytes, sizeof bytes, 0);
        if (size <= 0 || !game.Send({bytes, size_t(size)})) break;
        if (piecesLeft > 0 && --piecesLeft > 0) continue;
        ++lies_;
        for (size_t packets = 1 + frames.Below(5); packets > 0 && game.Send(frames.NextPacket()); --packets) {
        }
        if (frames.OneIn(2)) break;
        piecesLeft = 1 + frames.Below(25);  // the game may not have minded
    }
}

}  // namespace server
