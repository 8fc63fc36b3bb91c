/*
 * Builds messages to the server and exchanges them over a plain or TLS socket, doing the WebSocket
 * framing by hand. Once AskToUpgrade and IsUpgraded have switched the connection over from HTTP,
 * Send passes a message through Frame and SendBytes, and Receive takes one reply apart. Incoming
 * bytes go through Have into received_, which may hold more than was asked for, so the readers
 * remove only what they have used.
 */
#include "server/testing/RawClient.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <openssl/ssl.h>
#include <unistd.h>

#include <stdexcept>

#include "online/link/sockets/Stream.h"

namespace server {

wire::ToServer Greeting(const std::string& device, const std::string& roomsVersion) {
    wire::ToServer message;
    message.mutable_hello()->set_protocol(wire::PROTOCOL);
    message.mutable_hello()->set_device(device);
    message.mutable_hello()->set_secret(std::string(32, 's'));
    message.mutable_hello()->set_rooms_version(roomsVersion);
    return message;
}

wire::ToServer AnonymousSignIn() {
    wire::ToServer message;
    // Touching the empty submessage is what marks the message as a sign-in; without this line it
    // would carry no request.
    message.mutable_sign_in();
    return message;
}

wire::ToServer Writing(const std::string& path, const std::string& json) {
    wire::ToServer message;
    message.mutable_write()->set_path(path);
    message.mutable_write()->set_json(json);
    return message;
}

wire::ToServer LoggingIn(const std::string& name, bool isNew) {
    wire::ToServer message;
    message.mutable_log_in_social()->set_name(name);
    message.mutable_log_in_social()->set_password("long enough");
    message.mutable_log_in_social()->set_is_new(isNew);
    return message;
}

wire::ToServer Creating(const std::string& lobby, const std::string& filter) {
    wire::ToServer message;
    wire::RoomRequest::Search& search = *message.mutable_room()->mutable_search();
    search.set_lobby(lobby);
    search.set_filter(filter);
    search.set_or_create(true);
    return message;
}

RawClient::RawClient(uint16_t port, const std::string& from, const std::string& to, bool isTls)
    : socket(::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
    const int on = 1;
    // Makes a silent peer show up as EAGAIN after 30 seconds, which Have turns into an exception
    // instead of blocking for good.
    const timeval patience{30, 0};
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
    setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &patience, sizeof patience);
    // Fixes the source address only; port 0 leaves the port to the system.
    const sockaddr_in own{AF_INET, 0, {inet_addr(from.c_str())}, {}};
    const sockaddr_in place{AF_INET, htons(port), {inet_addr(to.c_str())}, {}};
    if (bind(socket, reinterpret_cast<const sockaddr*>(&own), sizeof own) != 0 ||
        connect(socket, reinterpret_cast<const sockaddr*>(&place), sizeof place) != 0) {
        // The destructor doesn't run for a constructor that throws, so the socket has to be closed
        // here.
        close(socket);
        throw std::runtime_error("nobody listens on port " + std::to_string(port));
    }
    if (!isTls) return;
    static const online::TlsContext context = online::NewTlsContext();
    // SSL_write takes no flag like the MSG_NOSIGNAL of the plain path, so a peer that closes early
    // would raise SIGPIPE.
    online::IgnoreBrokenPipes();
    tls_.reset(SSL_new(context.get()), SSL_free);
    SSL_set_fd(tls_.get(), socket);
    // Only sets the role: the handshake runs inside the first SSL_write or SSL_read.
    SSL_set_connect_state(tls_.get());
}

RawClient::~RawClient() {
    close(socket);
}

bool RawClient::SendBytes(std::string_view bytes) {
    const ssize_t sent = tls_ ? SSL_write(tls_.get(), bytes.data(), int(bytes.size()))
                              : send(socket, bytes.data(), bytes.size(), MSG_NOSIGNAL);
    return sent == ssize_t(bytes.size());
}

// Reads until received_ holds at least this many bytes in total, counting those already there.
// False means closed or failed; what came before that stays in received_.
bool RawClient::Have(size_t bytes) {
    char piece[65'536];
    while (received_.size() < bytes) {
        errno = 0;
        const ssize_t size = tls_ ? SSL_read(tls_.get(), piece, sizeof piece) : recv(socket, piece, sizeof piece, 0);
        if (size < 0 && errno == EAGAIN) throw std::runtime_error("the server neither answers nor closes");
        if (size <= 0) return false;
        received_.append(piece, size_t(size));
    }
    return true;
}

std::string RawClient::ReceiveUntilClosed() {
    // No buffer reaches this size, so reading ends only at the close, or throws on silence.
    Have(SIZE_MAX);
    return std::move(received_);
}

// Masked with zeros, so that the payload stands in it as it is.
std::string RawClient::Frame(std::string_view payload, uint8_t firstByte, bool isMasked) {
    const size_t size = payload.size();
    // Up to 125 the length fits into the second byte; above that a marker stands there and the
    // length follows, high byte first. For 300 bytes sizeBytes is 2, the marker is 126, and the
    // bytes 1 and 44 follow, as 1 * 256 + 44 = 300.
    const int sizeBytes = size < 126 ? 0 : size < 65'536 ? 2 : 8;
    std::string frame{char(firstByte), char(isMasked << 7 | (sizeBytes == 0 ? size : sizeBytes == 2 ? 126 : 127))};
    for (int byte = sizeBytes - 1; byte >= 0; --byte) frame += char(size >> 8 * byte);
    return frame.append(isMasked ? 4 : 0, '\0').append(payload);
}

void RawClient::AskToUpgrade() {
    SendBytes(
        "GET / HTTP/1.1\r\nHost: localhost\r\nUpgrade: websocket\r\nConnection: Upgrade\r\n"
        "Sec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\nSec-WebSocket-Version: 13\r\n\r\n");
}

bool RawClient::IsUpgraded() {
    // Frames may arrive in the same piece as the HTTP headers. Only the headers are erased below,
    // so Receive still finds those frames.
    while (received_.find("\r\n\r\n") == std::string::npos)
        if (!Have(received_.size() + 1)) return false;
    const bool isUpgraded = received_.starts_with("HTTP/1.1 101");
    received_.erase(0, received_.find("\r\n\r\n") + 4);
    return isUpgraded;
}

std::optional<wire::ToGame> RawClient::Receive() {
    // Accepts only a whole binary message, 0x82. Anything else gives nothing and stays in
    // received_.
    if (!Have(2) || uint8_t(received_[0]) != 0x82) return std::nullopt;
    size_t size = uint8_t(received_[1]);
    const size_t header = size < 126 ? 2 : size == 126 ? 4 : 10;
    if (!Have(header)) return std::nullopt;
    // The first length byte replaces the marker, and the next ones are shifted in behind it: 126,
    // 1, 44 gives 1, then 256 + 44 = 300.
    for (size_t byte = 2; byte < header; ++byte) size = (byte == 2 ? 0 : size << 8) | uint8_t(received_[byte]);
    wire::ToGame message;
    if (!Have(header + size) || !message.ParseFromArray(received_.data() + header, int(size))) return std::nullopt;
    received_.erase(0, header + size);
    return message;
}

}  // namespace server
