/*
 * Carries wires and fetches over one Network, and moves what its thread reports to the main thread
 * through World::Post. A wire's events pass through a Postman, which wraps each in a posted task;
 * on the main thread the task looks for the wire's Events, and finds none once the wire is gone.
 * The answers of fetches go the same way through OnMainThread.
 */
#include "online/link/SocketRoute.h"

#include <atomic>

#include "engine/core/World.h"

namespace online {
namespace {

// Of messages that wait for a frame; each counts as a kilobyte more than it is.
constexpr size_t MOST_WAITING_BYTES = 12'000'000, BYTES_OF_MESSAGE = 1000;

HttpDone OnMainThread(HttpDone done) {
    // Held by a pointer, so that the callback also ends its life there.
    return [done = std::make_shared<HttpDone>(std::move(done))](const HttpAnswer& answer) mutable {
        // The pointer is moved on, not copied, so the network's thread keeps no reference that
        // might be the last. This makes the returned callback good for a single call.
        World::Post([done = std::move(done), answer] { (*done)(answer); });
    };
}

class PostingWire : public Wire {
public:
    PostingWire(Network& network, const std::optional<Address>& address, Events events)
        : events_(std::make_shared<Events>(std::move(events))) {
        const auto post = std::make_shared<Postman>(events_);
        if (!address) {
            // Goes out as a posted event like the others, so nothing is called from within Open.
            // wire_ stays null, and as `opened` never comes, there is no moment at which Send
            // would be allowed.
            post->Close("the server has named a node that cannot be");
            return;
        }
        wire_ =
            network.Open(*address, {.opened = [post](const std::string& realm) { post->Post(&Events::opened, realm); },
                                    .received = [post](const std::string& message) { post->Receive(message); },
                                    .closed = [post](const std::string& why) { post->Close(why); }});
    }

    void Send(std::string message) override { wire_->Send(std::move(message)); }

private:
    // Shared by the network's callbacks and by the tasks still waiting, so it may outlive the
    // wire. `waiting` is atomic because both threads change it; isClosed is only touched where
    // events come in.
    struct Postman : std::enable_shared_from_this<Postman> {
        explicit Postman(std::weak_ptr<Events> events) : events(std::move(events)) {}

        void Post(std::function<void(const std::string&)> Events::*event, const std::string& text) {
            if (isClosed) return;
            waiting += text.size() + BYTES_OF_MESSAGE;
            World::Post([self = shared_from_this(), event, text] {
                self->waiting -= text.size() + BYTES_OF_MESSAGE;
                // Locked for the whole call, so that a handler may destroy its own wire without
                // losing the function that is running.
                if (const auto heard = self->events.lock()) ((*heard).*event)(text);
            });
        }
        void Receive(const std::string& message) {
            // Tested before the new message is counted. Messages of 1000 bytes count 2000 each:
            // after 6000 of them the sum is exactly 12,000,000, one more passes, and the next
            // closes.
            waiting > MOST_WAITING_BYTES ? Close("the server sends too much") : Post(&Events::received, message);
        }
        void Close(const std::string& why) {
            // Posted before the flag is set, because Post drops whatever comes after it; the other
            // way round `closed` itself would be lost.
            Post(&Events::closed, why);
            isClosed = true;
        }

        const std::weak_ptr<Events> events;
        std::atomic<size_t> waiting = 0;
        bool isClosed = false;
    };

    const std::shared_ptr<Events> events_;
    std::unique_ptr<Wire> wire_;
};

class SocketRoute : public Route {
public:
    explicit SocketRoute(Address home) : home_(std::move(home)) {}

    std::unique_ptr<Wire> Open(const std::string& node, Wire::Events events) override {
        std::optional<Address> address = node.empty() ? home_ : Address::Parse(node);
        // A stranger's server does not get to knock at the ports of this machine.
        if (address && IsLoopback(address->host) && !IsLoopback(home_.host)) address.reset();
        return std::make_unique<PostingWire>(network_, address, std::move(events));
    }

    void Fetch(HttpRequest request, HttpDone done) override {
        // A target goes to home_ together with its auth; anything else has to be a whole URL.
        if (!IsTarget(request.url)) return FetchFromOutside(network_, request, std::move(done));
        network_.Fetch({home_, request.url}, request, OnMainThread(std::move(done)));
    }

private:
    const Address home_;
    Network network_;
};

}  // namespace

void FetchFromOutside(Network& network, const HttpRequest& request, HttpDone done) {
    const std::optional<Url> url = Url::Parse(request.url);
    if (!url)
        return OnMainThread(std::move(done))({{Error::Malformed, "this is no address that begins with https://"}});
    // The auth is left empty here, so that header goes out only with a target on the route's own
    // server.
    network.Fetch(*url, {request.url, "", request.form, request.seconds}, OnMainThread(std::move(done)));
}

Result<std::shared_ptr<Route>> RouteTo(std::string_view text) {
    const std::optional<Address> address = Address::Parse(text);
    // Only the text is judged here. No connection is tried, so a server that cannot be reached
    // shows later, in `closed` or in an answer.
    if (address) return {{}, std::make_shared<SocketRoute>(*address)};
    return {{Error::Malformed,
             "\"" + std::string(text) + "\" is no server's address; paste the one that the server has printed"}};
}

}  // namespace online
