/*
 * Runs the sockets on one Asio thread: finds a host, connects, and then holds a WebSocket
 * conversation or makes one HTTP request. Network builds the objects on the caller's thread and
 * posts the work to its own. Dialler goes as far as the connected socket and ends in Connected or
 * Failed, where Conversation and Exchange part ways. The handlers that are pending hold shared
 * pointers, which keep these objects alive until the last has run or is dropped.
 */
#include "online/link/sockets/Network.h"

#include <openssl/ssl.h>

#include <boost/asio/connect.hpp>
#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/http/write.hpp>
#include <future>
#include <map>
#include <thread>

#include "online/link/sockets/WebSocket.h"
#include "server/Limits.h"

namespace online {
namespace {

namespace http = boost::beast::http;
using asio::ip::tcp;

constexpr size_t MESSAGE_BYTES = server::limits::BUNDLE_BYTES + 1024, BODY_BYTES = server::limits::MB;

// Whom we trust: one context for each fingerprint, and one with the system's roots.
class Trust {
public:
    SSL* NewConnection(const Address& address) {
        // Finds the entry or adds one with a null context, which is filled once and then shared by
        // later connections. `fingerprint` is the map's own key, not the caller's string.
        auto& [fingerprint, context] = *contexts_.try_emplace(address.fingerprint).first;
        if (context == nullptr) context = NewContext(fingerprint);
        SSL* tls = SSL_new(context.get());
        if (tls == nullptr) throw std::bad_alloc();
        SSL_set_connect_state(tls);
        // With a fingerprint the certificate itself is the proof, and its name does not matter.
        // Without one the name must be checked too, or a valid certificate for any other host
        // would pass.
        if (!fingerprint.empty()) return tls;
        SSL_set1_host(tls, address.host.c_str());
        SSL_set_tlsext_host_name(tls, address.host.c_str());
        return tls;
    }

private:
    // Must be given the key in contexts_: the callback keeps a pointer to it for as long as the
    // context lives. A std::map does not move its keys, and no entry is ever erased.
    static TlsContext NewContext(const std::string& fingerprint) {
        const TlsContext context = NewTlsContext();
        SSL_CTX_set_verify(context.get(), SSL_VERIFY_PEER, nullptr);
        if (fingerprint.empty())
            SSL_CTX_set_default_verify_paths(context.get());
        else
            SSL_CTX_set_cert_verify_callback(context.get(), IsPinned, const_cast<std::string*>(&fingerprint));
        return context;
    }

    // Takes the place of OpenSSL's whole check of the chain, so issuer and expiry do not count,
    // only the fingerprint; a self-signed certificate will do. Returning 0 makes the handshake
    // fail.
    static int IsPinned(X509_STORE_CTX* shown, void* fingerprint) {
        if (FingerprintOf(X509_STORE_CTX_get0_cert(shown)) == *static_cast<const std::string*>(fingerprint)) return 1;
        X509_STORE_CTX_set_error(shown, X509_V_ERR_CERT_REJECTED);
        return 0;
    }

    std::map<std::string, TlsContext> contexts_;
};

// Of all connections, for their thread alone.
struct Common {
    Trust trust;
    int lookups = 0;  // hosts that the system is looking for
};

// Finds the host and connects to it.
class Dialler : public std::enable_shared_from_this<Dialler> {
public:
    Dialler(Executor executor, Common& common, Address address)
        : address_(std::move(address)), common_(common), resolver_(executor), socket_(executor) {}
    virtual ~Dialler() = default;

    // Needs an owner already, because of shared_from_this, and so cannot be called from a
    // constructor.
    void Dial() {
        const auto found = [self = shared_from_this()](ErrorCode error, const tcp::resolver::results_type& places) {
            // Comes before any return, so that the count stays true on failure as well. What is
            // left above 0 at the end are lookups whose handler has not run.
            --self->common_.lookups;
            // The flag is needed beside the error: a handler that was already queued with a
            // success when HangUp came is no longer cancelled.
            if (error || self->hasHungUp_) return self->Failed(error.message());
            asio::async_connect(self->socket_, places,
                                [self](ErrorCode error, const tcp::endpoint& place) { self->Reached(error, place); });
        };
        ++common_.lookups;
        resolver_.async_resolve(address_.host, std::to_string(address_.port), found);
    }

protected:
    virtual void Connected(Stream stream, const std::string& realm) = 0;
    virtual void Failed(const std::string& why) = 0;

    // Reaches only the lookup and a socket that is still connecting. Once Reached has moved the
    // socket into a Stream, the derived class has to end that itself.
    void HangUp() {
        hasHungUp_ = true;
        resolver_.cancel();
        ErrorCode gone;
        socket_.close(gone);
    }

    template <class Self>
    std::shared_ptr<Self> Shared(Self* self) {
        // Shares ownership with shared_from_this but points to the derived object, so handlers can
        // use its members without a cast.
        return {shared_from_this(), self};
    }

    const Address address_;

private:
    void Reached(ErrorCode error, const tcp::endpoint& place) {
        if (error || hasHungUp_) return Failed(error.message());
        // Also true when the machine is reached by its own outer address, since both ends then
        // have the same one.
        const bool isHere = place.address().is_loopback() || socket_.local_endpoint(error).address() == place.address();
        // isTls was settled from the host's text. Here the address really reached is checked, in
        // case a name like "localhost" leads elsewhere.
        if (!address_.isTls && !isHere) return Failed("what leaves this machine must be TLS");
        const std::string& proof = address_.fingerprint.empty() ? address_.host : address_.fingerprint;
        SSL* tls = address_.isTls ? common_.trust.NewConnection(address_) : nullptr;
        // A plain connection gets this far only if isHere, so a host name that nothing has proved
        // never becomes a realm.
        Connected(Stream(std::move(socket_), tls), isHere ? std::string(THIS_MACHINE) : proof);
    }

    Common& common_;
    tcp::resolver resolver_;
    Socket socket_;
    bool hasHungUp_ = false;
};

class Conversation : public Dialler, public WebSocket::Listener {
public:
    Conversation(Executor executor, Common& common, Address address, Wire::Events events)
        : Dialler(executor, common, std::move(address)), events_(std::move(events)) {}

    void Send(std::string message) {
        // Before the socket exists, or after it is gone, the message is dropped without a word.
        if (const auto socket = socket_.lock()) socket->Send(std::move(message));
    }

    // Both halves are needed, as the conversation may be at any stage: HangUp stops the dialling,
    // Close ends a socket that is already there.
    void End() {
        HangUp();
        if (const auto socket = socket_.lock()) socket->Close();
    }

private:
    void Connected(Stream stream, const std::string& realm) override {
        realm_ = realm;
        socket_ = WebSocket::Connect(std::move(stream), address_.HostAndPort(), MESSAGE_BYTES, Shared(this));
    }
    void Failed(const std::string& why) override { Closed(why); }

    void Opened() override { events_.opened(realm_); }
    void Received(std::string_view message) override { events_.received(std::string(message)); }
    void Closed(const std::string& why) override { events_.closed(address_.HostAndPort() + ": " + why); }

    const Wire::Events events_;
    std::string realm_;
    // Weak, because the socket is handed a shared pointer to this object; owning each other,
    // neither might ever be freed.
    std::weak_ptr<WebSocket> socket_;
};

class ConversationWire : public Wire {
public:
    ConversationWire(Executor executor, std::shared_ptr<Conversation> conversation)
        : executor_(executor), conversation_(std::move(conversation)) {
        // Posted, so that dialling happens on the network's thread. That one thread works off the
        // queue in order: Dial, then each Send, then End.
        asio::post(executor_, [conversation = conversation_] { conversation->Dial(); });
    }
    // Gives the wire's reference away to the network's thread. The Network must still exist, since
    // executor_ belongs to its io_context.
    ~ConversationWire() override {
        asio::post(executor_, [conversation = std::move(conversation_)] { conversation->End(); });
    }
    void Send(std::string message) override {
        asio::post(executor_, [conversation = conversation_, message = std::move(message)]() mutable {
            conversation->Send(std::move(message));
        });
    }

private:
    const Executor executor_;
    std::shared_ptr<Conversation> conversation_;
};

class Exchange : public Dialler {
public:
    Exchange(Executor executor, Common& common, const Url& url, const HttpRequest& asked, HttpDone done)
        : Dialler(executor, common, url.address),
          request_(asked.form.empty() ? http::verb::get : http::verb::post, url.target, 11, asked.form),
          deadline_(executor, std::chrono::milliseconds(int64_t(asked.seconds * 1000))),
          done_(std::move(done)) {
        // The port is named only if it is unusual: with TLS, 443 gives "example.org" and 7717
        // gives "example.org:7717".
        const bool isUsualPort = address_.port == (address_.isTls ? 443 : 80);
        request_.set(http::field::host, isUsualPort ? address_.host : address_.HostAndPort());
        request_.set(http::field::user_agent, "Crestfall");
        if (!asked.auth.empty()) request_.set("auth", asked.auth);
        if (!asked.form.empty()) request_.set(http::field::content_type, "application/x-www-form-urlencoded");
        // Each exchange has a connection to itself, so the server is asked to close it after the
        // answer.
        request_.keep_alive(false);
        request_.prepare_payload();
        response_.body_limit(BODY_BYTES);
    }

    void Begin() {
        // One deadline for lookup, connecting, sending and reading together; it runs from the
        // construction of the timer. The handler also comes when End cancels the timer, and then
        // finds done_ already empty.
        deadline_.async_wait([self = Shared(this)](ErrorCode) { self->End({{Error::TimedOut, "no answer came"}}); });
        Dial();
    }

private:
    void Connected(Stream stream, const std::string&) override {
        stream_.emplace(std::move(stream));
        http::async_write(*stream_, request_, [self = Shared(this)](ErrorCode error, size_t) {
            if (error) return self->Failed(self->stream_->Describe(error));
            http::async_read(*self->stream_, self->received_, self->response_, [self](ErrorCode error, size_t) {
                if (error) return self->Failed(self->stream_->Describe(error));
                self->End(HttpAnswer::Of(int(self->response_.get().result_int()), self->response_.get().body()));
            });
        });
    }

    void Failed(const std::string& why) override { End({{Error::Unreachable, address_.HostAndPort() + ": " + why}}); }

    // May be reached several times, as hanging up makes pending handlers fail and come back here.
    // done_ is emptied before it is called, so the first answer is the only one.
    void End(const HttpAnswer& answer) {
        HangUp();
        if (stream_) stream_->Abort();
        deadline_.cancel();
        if (done_) std::exchange(done_, nullptr)(answer);
    }

    http::request<http::string_body> request_;
    asio::steady_timer deadline_;
    HttpDone done_;
    std::optional<Stream> stream_;
    boost::beast::flat_buffer received_{64 * 1024};
    http::response_parser<http::string_body> response_;
};

}  // namespace

struct Network::Thread {
    // Without `busy`, run returns as soon as no work is left. Whatever is unfinished after half a
    // second is cut off by stop, and the last wait makes sure that no handler is still running.
    void End() {
        busy.reset();
        running.wait_for(std::chrono::milliseconds(500));
        io.stop();
        running.wait();
    }

    // Stands before io and so is destroyed after it: handlers left in io own connections that
    // refer to this.
    Common common;
    asio::io_context io{1};
    asio::executor_work_guard<Executor> busy{io.get_executor()};
    // Must stay the last member: the thread starts at once and uses io, which has to be complete
    // by then.
    std::future<void> running = std::async(std::launch::async, [this] {
        IgnoreBrokenPipes();
        io.run();
    });
};

Network::Network() = default;
Network::~Network() {
    // Null if nothing was ever opened or fetched.
    if (thread_ == nullptr) return;
    thread_->End();
    // The system may look for a host for half a minute, and nothing stops it: this is left behind for it.
    if (thread_->common.lookups > 0) (void)thread_.release();
}

Network::Thread& Network::Started() {
    // Has no lock, so Open and Fetch must be called from one and the same thread.
    if (thread_ == nullptr) thread_ = std::make_unique<Thread>();
    return *thread_;
}

std::unique_ptr<Wire> Network::Open(const Address& address, Wire::Events events) {
    // Started has to come first, because it creates the thread_ whose `common` is used below.
    const Executor executor = Started().io.get_executor();
    return std::make_unique<ConversationWire>(
        executor, std::make_shared<Conversation>(executor, thread_->common, address, std::move(events)));
}

void Network::Fetch(const Url& url, HttpRequest request, HttpDone done) {
    const Executor executor = Started().io.get_executor();
    // The exchange is built here, which copies what it needs from the request; only Begin runs on
    // the network's thread.
    asio::post(executor, [exchange = std::make_shared<Exchange>(executor, thread_->common, url, request,
                                                                std::move(done))] { exchange->Begin(); });
}

}  // namespace online
