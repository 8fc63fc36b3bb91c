// Where a server is, and how it proves that it is the one.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace online {

constexpr uint16_t DEFAULT_PORT = 7717;

struct Address {
    std::string host;
    uint16_t port = DEFAULT_PORT;
    bool isTls = true;             // all that leaves the machine is
    std::string fingerprint = {};  // SHA-256 of the one certificate that is trusted; empty: the system's roots are

    // "HOST[:PORT][/FINGERPRINT]". Without a fingerprint the loopback address is spoken to in the clear.
    static std::optional<Address> Parse(std::string_view text);
    std::string HostAndPort() const;
    std::string ToText() const;
};

struct Url {
    Address address;
    std::string target;

    static std::optional<Url> Parse(std::string_view text);  // "https://...", or "http://..." on the loopback address
};

bool IsLoopback(const std::string& host);
bool IsTarget(std::string_view target);  // "/path?query", with nothing in it that would end a request's line

}  // namespace online
