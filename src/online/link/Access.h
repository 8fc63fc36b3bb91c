// What the link's two clients share: the way to the server, who this device is, and care with what the server says.
#pragma once

#include <filesystem>

#include "online/link/Route.h"
#include "online/link/online.pb.h"

namespace online {

struct Access {
    static constexpr const char* SECRET_FILE = "device-secret";

    Access(std::shared_ptr<Route> route, std::string deviceId, const std::filesystem::path& folder);
    void BecomeDevice(std::string newId, const std::filesystem::path& folder);  // with a new secret

    // Each realm is shown a secret of its own: no server can pose as this device before another.
    wire::ToServer Greeting(const std::string& realm) const;

    std::shared_ptr<Route> route;
    std::string deviceId, secret;
};

std::string ShortLine(std::string_view text, size_t mostBytes = 200);  // valid UTF-8 without control characters
Status StatusOf(const wire::Failure& failure);

}  // namespace online
