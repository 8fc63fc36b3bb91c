// The game's sockets, on one thread that starts when it is first needed. Events and answers come on that thread.
#pragma once

#include "online/link/Route.h"
#include "online/link/sockets/Address.h"

namespace online {

// The realm of every server on this machine, inside the game or not: they may share one store.
constexpr std::string_view THIS_MACHINE = "this machine";

class Network {
public:
    Network();
    ~Network();  // after its wires; what they have sent gets half a second to go out

    // Unlike a route's wire, this one may still report after it has ended.
    std::unique_ptr<Wire> Open(const Address& address, Wire::Events events);
    void Fetch(const Url& url, HttpRequest request, HttpDone done);

private:
    struct Thread;
    Thread& Started();
    std::unique_ptr<Thread> thread_;
};

}  // namespace online
