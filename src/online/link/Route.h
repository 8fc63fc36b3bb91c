// A way to a server: inside this process (DirectRoute.h) or over the network. It carries bytes and knows no protocol.
#pragma once

#include <memory>
#include <string>

#include "online/link/Result.h"

namespace online {

// Whole messages, in order. Ending it closes the line after what was sent; nothing is heard from then on.
class Wire {
public:
    struct Events {
        // `realm` names the server as far as the line has proved it: what is secret is kept apart by it.
        std::function<void(const std::string& realm)> opened;
        std::function<void(const std::string& message)> received;
        std::function<void(const std::string& why)> closed;  // the last event; also of one that never opened
    };
    virtual ~Wire() = default;
    virtual void Send(std::string message) = 0;  // once it has opened
};

struct HttpRequest {
    std::string url;   // "/path?query" is the route's own server
    std::string auth;  // the header of that name
    std::string form;  // not empty: a POST of these encoded fields
    float seconds = 10;
};

// Events and answers come through World::Post, never inside the call.
class Route {
public:
    virtual ~Route() = default;
    // `node`: another node's address, as the server has named it; empty: the route's own.
    virtual std::unique_ptr<Wire> Open(const std::string& node, Wire::Events events) = 0;
    virtual void Fetch(HttpRequest request, HttpDone done) = 0;
    virtual void Update() {}  // once a frame or more often
};

// To the address that a server has printed: "HOST", "HOST:PORT" or "HOST:PORT/FINGERPRINT". What is no address fails
// with a message of one line.
Result<std::shared_ptr<Route>> RouteTo(std::string_view address);

}  // namespace online
