/*
 * Keeps the secret by which a server knows this device again, draws it when the folder holds none,
 * and builds the greeting from it. The two functions at the end make a server's words and error
 * numbers fit to show and to compare.
 */
#include "online/link/Access.h"

#include <algorithm>

#include "engine/core/Files.h"
#include "engine/core/Text.h"
#include "server/Secrets.h"

namespace fs = std::filesystem;

namespace online {

static std::string NewSecretIn(const fs::path& file) {
    const std::string drawn = server::RandomToken();
    std::error_code unwritten;
    // A secret that can't be written still serves as long as this object lives, but the next start
    // draws another.
    if (Files::Write(file, drawn)) fs::permissions(file, fs::perms::owner_read | fs::perms::owner_write, unwritten);
    return drawn;
}

static std::string SecretIn(const fs::path& file) {
    std::optional<std::string> kept = Files::Read(file);
    return kept && !kept->empty() ? *std::move(kept) : NewSecretIn(file);
}

Access::Access(std::shared_ptr<Route> route, std::string deviceId, const fs::path& folder)
    : route(std::move(route)), deviceId(std::move(deviceId)), secret(SecretIn(folder / SECRET_FILE)) {}

void Access::BecomeDevice(std::string newId, const fs::path& folder) {
    deviceId = std::move(newId);
    secret = NewSecretIn(folder / SECRET_FILE);
}

wire::ToServer Access::Greeting(const std::string& realm) const {
    wire::ToServer message;
    wire::Hello& hello = *message.mutable_hello();
    hello.set_protocol(wire::PROTOCOL);
    hello.set_device(deviceId);
    hello.set_secret(server::HashOfToken(secret + " " + realm));
    return message;
}

std::string ShortLine(std::string_view text, size_t mostBytes) {
    std::string line(text.substr(0, mostBytes));
    std::ranges::replace_if(
        line, [](unsigned char byte) { return byte < 0x20 || byte == 0x7f; }, ' ');
    // Comes last, because the cut at mostBytes may have split a letter of several bytes.
    Text::MakeValid(line);
    return line;
}

Status StatusOf(const wire::Failure& failure) {
    // Number 0 and numbers beyond Error::Changed become ServerFault, so the cast gives no value
    // outside the enum's range.
    const bool isKnown = failure.error() > 0 && failure.error() <= uint32_t(Error::Changed);
    return {isKnown ? Error(failure.error()) : Error::ServerFault, ShortLine(failure.message())};
}

}  // namespace online
