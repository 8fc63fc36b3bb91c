// A blocking client that writes its own bytes, to the loopback address only. It can say what no game would, and it is
// cheap enough to load a server with.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "online/link/online.pb.h"
#include "online/link/sockets/Tls.h"

namespace server {

wire::ToServer Greeting(const std::string& device, const std::string& roomsVersion = "");
wire::ToServer AnonymousSignIn();
wire::ToServer Writing(const std::string& path, const std::string& json);
wire::ToServer LoggingIn(const std::string& name, bool isNew);  // with the one password that all have
wire::ToServer Creating(const std::string& lobby, const std::string& filter = "");  // or joining what is open there

class RawClient {
public:
    // The server counts each address of 127.0.0.0/8 but the first as one of its own: "127.0.0.5" is a stranger.
    explicit RawClient(uint16_t port, const std::string& from = "127.0.0.1", const std::string& to = "127.0.0.1",
                       bool isTls = false);
    ~RawClient();
    RawClient(const RawClient&) = delete;

    bool SendBytes(std::string_view bytes);
    std::string ReceiveUntilClosed();

    static std::string Frame(std::string_view payload, uint8_t firstByte = 0x82, bool isMasked = true);
    void AskToUpgrade();
    bool IsUpgraded();
    bool Upgrade() { return AskToUpgrade(), IsUpgraded(); }
    bool Send(const wire::ToServer& message) { return SendBytes(Frame(message.SerializeAsString())); }
    std::optional<wire::ToGame> Receive();  // nothing: closed
    wire::ToGame Ask(const wire::ToServer& message) { return Send(message), Receive().value_or(wire::ToGame()); }

    const int socket;

private:
    bool Have(size_t bytes);  // throws after half a minute of silence
    std::shared_ptr<SSL> tls_;
    std::string received_;
};

}  // namespace server
