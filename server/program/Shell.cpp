#include "server/program/Shell.h"

#include <openssl/ssl.h>

#include <boost/asio/post.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/read.hpp>
#include <boost/beast/http/string_body.hpp>
#include <boost/beast/http/write.hpp>
#include <boost/beast/websocket/rfc6455.hpp>
#include <optional>
#include <unordered_set>

#include "engine/core/Log.h"
#include "online/link/sockets/WebSocket.h"
#include "server/Limits.h"
#include "server/Origins.h"

namespace server {
namespace {

namespace asio = boost::asio;
namespace http = boost::beast::http;
using asio::ip::tcp;
using online::ErrorCode;
using online::Stream;
using online::WebSocket;
using namespace std::chrono_literals;

constexpr size_t HEADER_BYTES = 4096;
constexpr int DOORS = 32;  // connections that come in at once: a newcomer does not wait behind hundreds of strangers
constexpr double SECONDS_TO_FINISH = 5;  // for each piece of work that the store still has
constexpr unsigned READING_MS = 10'000;  // whoever takes nothing of what waits for him is gone after this time

// Empty for this machine, by whichever of its addresses it calls itself; tests are strangers from its other loopback
// addresses.
std::string OriginOf(const online::Socket& socket, ErrorCode& gone) {
    const asio::ip::address own = socket.local_endpoint(gone).address();
    asio::ip::address address = socket.remote_endpoint(gone).address();
    if (address == own) return "";
    if (address.is_v6() && address.to_v6().is_v4_mapped())
        address = make_address_v4(asio::ip::v4_mapped, address.to_v6());
    if (address == asio::ip::address_v4::loopback() || address == asio::ip::address_v6::loopback()) return "";
    if (address.is_v4()) return address.to_string();
    auto bytes = address.to_v6().to_bytes();
    std::fill(bytes.begin() + 7, bytes.end(), 0);  // a household has 256 networks
    return asio::ip::address_v6(bytes).to_string();
}

struct Connection {
    explicit Connection(std::shared_ptr<Origin> given) : origin(std::move(given)) { ++origin->connections; }
    ~Connection() { --origin->connections; }
    Connection(const Connection&) = delete;
    const std::string& Address() const { return origin->name; }

    const std::shared_ptr<Origin> origin;
};

class Player;

struct Node {
    void Note(const std::string& address, const std::string& what) {
        if (logLines.Spend(limits::LOG_LINES, seconds))
            Log::Warning((address.empty() ? "loopback" : address) + ": " + what);
    }

    std::optional<Core> core;
    std::unordered_set<Player*> players;
    double seconds = 0;
    limits::Budget logLines;
};

// A WebSocket's line to the core.
class Player final : public Peer, public WebSocket::Listener, public std::enable_shared_from_this<Player> {
public:
    Player(Node& node, online::Executor executor, std::shared_ptr<Connection> connection)
        : node_(node), executor_(executor), connection_(std::move(connection)) {}

    void Begin(Stream stream, const WebSocket::Request& request) {
        line_ = &node_.core->Open(*this, connection_->Address());
        socket_ = WebSocket::Accept(std::move(stream), request, limits::MESSAGE_BYTES, shared_from_this()).get();
        node_.players.insert(this);
    }

    void End() {
        socket_->Close();
        LeaveCore();
    }
    void EndIfDeserted() { socket_->EndIfDeserted(); }

private:
    void Send(std::string message) override { socket_->Send(std::move(message)); }
    size_t UnreadBytes() const override { return socket_->UnsentBytes(); }
    size_t UnfinishedBytes() const override { return socket_->UnfinishedBytes(); }
    bool IsHeard() const override { return socket_->IsHeard(); }
    void Close(const std::string& why) override {
        node_.Note(connection_->Address(), "dropped: " + why);
        socket_->Close();
        asio::post(executor_, [self = shared_from_this()] { self->LeaveCore(); });
    }

    bool MayRead() override { return line_ == nullptr || node_.core->MayRead(*line_); }
    void AwaitTurn(std::function<void()> turn) override { node_.core->AwaitTurn(*line_, std::move(turn)); }
    void HasRead(size_t bytes) override {
        if (line_ != nullptr) node_.core->HasRead(*line_, bytes);
    }
    void Received(std::string_view message) override { node_.core->Receive(*line_, message); }
    void Closed(const std::string&) override { LeaveCore(); }

    void LeaveCore() {
        if (line_ == nullptr) return;
        node_.core->Close(*std::exchange(line_, nullptr));
        node_.players.erase(this);
    }

    Node& node_;
    const online::Executor executor_;
    const std::shared_ptr<Connection> connection_;
    WebSocket* socket_ = nullptr;  // lives for as long as the core knows the line
    Line* line_ = nullptr;
};

// A connection until its one HTTP request is answered, or has made it a WebSocket.
class Visit : public std::enable_shared_from_this<Visit> {
public:
    Visit(Node& node, Stream stream, std::shared_ptr<Origin> origin)
        : node_(node),
          stream_(std::move(stream)),
          connection_(std::make_shared<Connection>(std::move(origin))),
          deadline_(stream_.get_executor()) {}

    void Begin() {
        deadline_.expires_after(std::chrono::seconds(int(limits::SECONDS_TO_GREET)));
        deadline_.async_wait([weak = weak_from_this()](ErrorCode cancelled) {
            if (const auto self = weak.lock(); self && !cancelled) self->stream_.Abort();
        });
        request_.header_limit(HEADER_BYTES);
        http::async_read_header(stream_, received_, request_,
                                [self = shared_from_this()](ErrorCode error, size_t) { self->Asked(error); });
    }

private:
    void Asked(ErrorCode error) {
        if (error == http::error::header_limit || error == http::error::buffer_overflow)
            return Answer({431, "this request is too large"});
        if (error || !node_.core) return Answer({400, "this is no request"});
        const WebSocket::Request& request = request_.get();
        if (request.method() != http::verb::get) return Answer({405, "only GET is answered"});
        if (boost::beast::websocket::is_upgrade(request))
            return std::make_shared<Player>(node_, stream_.get_executor(), connection_)
                ->Begin(std::move(stream_), request);
        node_.core->Get(connection_->Address(), request.target(), request["auth"],
                        [self = shared_from_this()](const HttpReply& reply) { self->Answer(reply); });
    }

    void Answer(const HttpReply& reply) {
        response_ = {http::status(reply.status), 11, reply.body};
        response_.set(http::field::content_type, reply.body.starts_with('{') ? "application/json" : "text/plain");
        response_.set(http::field::cache_control, "no-store");
        response_.keep_alive(false);
        response_.prepare_payload();
        http::async_write(stream_, response_, [self = shared_from_this()](ErrorCode, size_t) {});
    }

    Node& node_;
    Stream stream_;
    const std::shared_ptr<Connection> connection_;
    asio::steady_timer deadline_;
    boost::beast::flat_buffer received_{2 * HEADER_BYTES};
    http::request_parser<http::empty_body> request_;
    http::response<http::string_body> response_;
};

void ChangeHangUps(int how) {
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGHUP);
    pthread_sigmask(how, &signals, nullptr);
}

}  // namespace

class Shell::Inside {
public:
    Inside(const tcp::endpoint& place, Certificate certificate)
        : acceptor(io, place), certificate_(std::move(certificate)) {
        ChangeHangUps(SIG_UNBLOCK);
    }

    void Serve(Core::Options options, int64_t patience, std::function<Certificate()> renew) {
        patience_ = patience;
        renew_ = std::move(renew);
        online::IgnoreBrokenPipes();
        options.wake = [this] {
            asio::post(io, [this] {
                if (node_.core) node_.core->Pump();
            });
        };
        node_.core.emplace(std::move(options));
        AwaitSignal();
        Tick();
        io.run();
    }

    asio::io_context io{BOOST_ASIO_CONCURRENCY_HINT_UNSAFE_IO};  // other threads only post
    asio::basic_socket_acceptor<tcp, online::Executor> acceptor;

private:
    // SIGTERM lets the battles end first, if the operator wants that. Any other signal does not.
    void AwaitSignal() {
        signals_.async_wait([this](ErrorCode cancelled, int signal) {
            if (cancelled) return;
            if (signal == SIGHUP) return Renew(), AwaitSignal();
            if (signal != SIGTERM || patience_ == 0 || stopAt_) return Stop();
            Log::Info("stopping once the battles are over, or in " + std::to_string(patience_) + " seconds");
            node_.core->Retire();
            stopAt_ = node_.seconds + double(patience_);
            AwaitSignal();
        });
    }

    // The signal also comes when a terminal is closed: the battles go on.
    void Renew() {
        if (!renew_) return;
        try {
            certificate_ = renew_();
            Log::Info("the certificate is read anew");
        } catch (const std::exception& failure) {
            Log::Error(std::string("the earlier certificate stays: ") + failure.what());
        }
    }

    void Stop() {
        Log::Info("stopping: " + std::to_string(node_.players.size()) + " lines are closed");
        acceptor.close();
        while (!node_.players.empty()) (*node_.players.begin())->End();
        if (!node_.core->Finish(SECONDS_TO_FINISH)) {
            Log::Error("stopping: the store does not answer, what it was asked last is lost");
            std::_Exit(1);
        }
        node_.core.reset();
        timer_.cancel();
        // Those who do not even take their leave are not waited for.
        timer_.expires_after(100ms);
        timer_.async_wait([this](ErrorCode) { io.stop(); });
    }

    void Tick() {
        // Nobody has been silent while this machine was too busy to listen, or asleep.
        const auto now = std::chrono::steady_clock::now();
        node_.seconds += std::min(1.0, std::chrono::duration<double>(now - std::exchange(lastTick_, now)).count());
        node_.core->Tick(node_.seconds);
        if (node_.seconds > nextLook_) {
            nextLook_ = node_.seconds + 1;
            for (Player* player : node_.players) player->EndIfDeserted();
        }
        if (stopAt_ && (node_.seconds > *stopAt_ || !node_.core->HasBattles())) return Stop();
        if (node_.seconds > nextFigures_) {
            nextFigures_ += limits::MINUTE;
            Log::Info("serving " + node_.core->TakeFigures());
        }
        while (accepting_ < DOORS) Accept();
        timer_.expires_after(130ms);
        timer_.async_wait([this](ErrorCode) {
            if (node_.core) Tick();
        });
    }

    void Accept() {
        ++accepting_;
        acceptor.async_accept([this](ErrorCode error, online::Socket socket) {
            --accepting_;
            if (!node_.core) return;
            if (error) return node_.Note("server", "cannot accept a connection: " + error.message());  // next tick
            Admit(std::move(socket));
            Accept();
        });
    }

    void Admit(online::Socket socket) {
        ErrorCode gone;
        const std::string name = OriginOf(socket, gone);
        if (gone) return;
        const std::shared_ptr<Origin> origin = node_.core->OriginOf(name);
        if (!node_.core->Admits(*origin)) return;

        setsockopt(socket.native_handle(), IPPROTO_TCP, TCP_USER_TIMEOUT, &READING_MS, sizeof READING_MS);
        SSL* tls = nullptr;
        if (certificate_.context != nullptr) {
            if ((tls = SSL_new(certificate_.context.get())) == nullptr) return;
            SSL_set_accept_state(tls);
        }
        std::make_shared<Visit>(node_, Stream(std::move(socket), tls), origin)->Begin();
    }

    Certificate certificate_;
    std::function<Certificate()> renew_;
    std::chrono::steady_clock::time_point lastTick_ = std::chrono::steady_clock::now();
    asio::signal_set signals_{io, SIGINT, SIGTERM, SIGHUP};
    asio::steady_timer timer_{io};
    Node node_;
    int accepting_ = 0;
    int64_t patience_ = 0;
    std::optional<double> stopAt_;
    double nextLook_ = 0, nextFigures_ = limits::MINUTE;
};

Shell::Shell(const std::string& address, uint16_t port, Certificate certificate) {
    try {
        inside_ =
            std::make_unique<Inside>(tcp::endpoint(asio::ip::make_address(address), port), std::move(certificate));
    } catch (const boost::system::system_error& failure) {
        throw std::runtime_error("cannot listen on " + address + ", port " + std::to_string(port) + ": " +
                                 failure.code().message());
    }
}

Shell::~Shell() = default;

void Shell::HoldBackHangUps() {
    ChangeHangUps(SIG_BLOCK);
}

uint16_t Shell::Port() const {
    return inside_->acceptor.local_endpoint().port();
}

void Shell::Serve(Core::Options options, int64_t patience, std::function<Certificate()> renew) {
    inside_->Serve(std::move(options), patience, std::move(renew));
}

}  // namespace server
