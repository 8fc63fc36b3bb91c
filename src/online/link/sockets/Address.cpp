/*
 * Takes addresses and URLs apart and settles whether their connection uses TLS. Address::Parse and
 * Url::Parse cut off what is their own, share ParseHostAndPort for the rest, and then set isTls by
 * their own rules. Text that breaks a rule yields nullopt, not a half-filled address.
 */
#include "online/link/sockets/Address.h"

#include <arpa/inet.h>

#include <algorithm>

#include "server/Checks.h"

namespace online {

static bool HasOnly(std::string_view text, std::string_view letters) {
    return text.find_first_not_of(letters) == std::string_view::npos;
}

static std::optional<Address> ParseHostAndPort(std::string_view text, uint16_t defaultPort) {
    const bool isV6 = text.starts_with('[');
    const size_t hostEnd = isV6 ? text.find(']') : std::min(text.find(':'), text.size());
    if (hostEnd == std::string_view::npos) return std::nullopt;
    // isV6 counts as 0 or 1 to step over the brackets: in "[::1]:80" hostEnd is 4, the host is the
    // 3 characters from 1, and the rest from 5 is ":80".
    const std::string_view host = text.substr(isV6, hostEnd - isV6), rest = text.substr(hostEnd + isV6);
    const std::string_view letters =
        isV6 ? "0123456789abcdefABCDEF:." : "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ.-_";
    if (host.empty() || host.size() > 253 || !HasOnly(host, letters)) return std::nullopt;
    if (rest.empty()) return Address{std::string(host), defaultPort};
    // What is no number becomes 0, which the range below refuses together with 65536 and more.
    const int64_t port = server::WholeNumber(rest.substr(1)).value_or(0);
    if (!rest.starts_with(':') || port < 1 || port > UINT16_MAX) return std::nullopt;
    return Address{std::string(host), uint16_t(port)};
}

std::optional<Address> Address::Parse(std::string_view text) {
    const auto [place, fingerprint] = server::Split(text, '/');
    std::optional<Address> address = ParseHostAndPort(place, DEFAULT_PORT);
    const bool isSound = fingerprint.empty() || (fingerprint.size() == 64 && HasOnly(fingerprint, "0123456789abcdef"));
    if (!address || !isSound) return std::nullopt;
    address->fingerprint = fingerprint;
    // So "localhost" is spoken to in the clear, but "localhost/" with a fingerprint is TLS, as is
    // every other host.
    address->isTls = !fingerprint.empty() || !IsLoopback(address->host);
    return address;
}

std::string Address::HostAndPort() const {
    // A host with colons gets its brackets back, or Parse would take its first colon for the
    // port's: "::1" becomes "[::1]:7717".
    return (host.find(':') == std::string::npos ? host : "[" + host + "]") + ":" + std::to_string(port);
}

std::string Address::ToText() const {
    return HostAndPort() + (fingerprint.empty() ? "" : "/" + fingerprint);
}

std::optional<Url> Url::Parse(std::string_view text) {
    const bool isTls = text.starts_with("https://");
    if (!isTls && !text.starts_with("http://")) return std::nullopt;
    text = server::Split(text.substr(text.find("//") + 2), '#').first;
    const size_t placeEnd = std::min(text.find_first_of("/?"), text.size());
    std::optional<Address> address = ParseHostAndPort(text.substr(0, placeEnd), isTls ? 443 : 80);
    std::string target(text.substr(placeEnd));
    if (!target.starts_with('/')) target.insert(0, 1, '/');
    if (!address || !IsTarget(target) || (!isTls && !IsLoopback(address->host))) return std::nullopt;
    address->isTls = isTls;
    return Url{*address, target};
}

bool IsLoopback(const std::string& host) {
    // Judges the text alone and looks nothing up. All of 127.x.x.x counts, since only the highest
    // byte is compared; another name for this machine does not.
    in_addr number{};
    return host == "localhost" || host == "::1" ||
           (inet_pton(AF_INET, host.c_str(), &number) == 1 && ntohl(number.s_addr) >> 24 == 127);
}

bool IsTarget(std::string_view target) {
    return target.starts_with('/') && std::ranges::all_of(target, [](char c) { return c > ' ' && c < 0x7f; });
}

}  // namespace online
