#include "server/testing/Besiegers.h"

#include <poll.h>
#include <sys/socket.h>

#include <stdexcept>

namespace server {
namespace {

using std::chrono::milliseconds;

const std::string& LargeRecord() {
    static const std::string json = R"({"a":")" + std::string(520'000, 'x') + "\"}";
    return json;
}

// Also when the server does not read.
bool Push(const RawClient& line, std::string_view bytes, const std::stop_token& stop) {
    while (!bytes.empty() && !stop.stop_requested()) {
        const ssize_t sent = send(line.socket, bytes.data(), bytes.size(), MSG_DONTWAIT | MSG_NOSIGNAL);
        if (sent < 0 && errno != EAGAIN) return false;
        pollfd room{line.socket, POLLOUT, 0};
        if (sent < 0) poll(&room, 1, 100);
        bytes.remove_prefix(size_t(std::max<ssize_t>(sent, 0)));
    }
    return true;
}

// Short, so that he can be ended.
void SetPatience(const RawClient& line) {
    const timeval patience{1, 0};
    setsockopt(line.socket, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
}

}  // namespace

Besiegers::Besiegers(uint16_t port, Way way, int addresses, int ofEach) {
    for (int address = 0; address < addresses; ++address)
        for (int i = 0; i < ofEach; ++i)
            threads_.emplace_back([=, this](std::stop_token stop) {
                const std::string name = "besieger-" + std::to_string(address) + "-" + std::to_string(i);
                try {
                    Besiege(stop, port, way, "127.0.5." + std::to_string(address + 1), name);
                } catch (const std::runtime_error& failure) {
                    std::fprintf(stderr, "%s: %s\n", name.c_str(), failure.what());
                    ++failed_;
                }
            });
    while (ready_ < addresses * ofEach) {
        if (failed_ > 0) throw std::runtime_error("the besiegers have not even come in");
        std::this_thread::sleep_for(milliseconds(5));
    }
}

Besiegers::~Besiegers() {
    for (std::jthread& thread : threads_) thread.request_stop();  // before the first is waited for
}

void Besiegers::Begin() {
    const std::lock_guard guard(lock_);
    mayBegin_ = true;
    hasBegun_.notify_all();
}

void Besiegers::Rest(const std::stop_token& stop, int milliseconds) {
    std::unique_lock guard(lock_);
    hasBegun_.wait_for(guard, stop, std::chrono::milliseconds(milliseconds), [] { return false; });
}

void Besiegers::Besiege(std::stop_token stop, uint16_t port, Way way, const std::string& address,
                        const std::string& name) {
    auto line = std::make_unique<RawClient>(port, address);
    line->Upgrade();
    line->Ask(Greeting(name));
    const std::string path = "USER_DATA/" + line->Ask(AnonymousSignIn()).reply().standing().user();
    const std::string write = RawClient::Frame(Writing(path, LargeRecord()).SerializeAsString());
    if (way == Way::AskAndLeave) line->SendBytes(write), line->Receive();
    ++ready_;
    {
        std::unique_lock guard(lock_);
        hasBegun_.wait(guard, stop, [this] { return mayBegin_; });
    }

    if (way == Way::SignIn) {
        SetPatience(*line);
        for (bool isNew = true; !stop.stop_requested(); isNew = false) {
            line->Send(LoggingIn(name, isNew));
            for (bool isAnswered = false; !isAnswered && !stop.stop_requested();) {
                try {
                    if (!line->Receive()) return;
                    isAnswered = true;
                } catch (const std::runtime_error&) {  // it is not his turn
                }
            }
        }
        return;
    }
    if (way == Way::WriteWithoutEnd) {
        const bool endsNothing = name.back() == '0';
        for (int i = 0; i < (endsNothing ? 0 : 11); ++i) Push(*line, write, stop);
        if (endsNothing) Push(*line, std::string_view(write).substr(0, write.size() - 1), stop);
        while (!stop.stop_requested()) {
            Rest(stop, 1000);
            if (!endsNothing && !Push(*line, write, stop)) return;
        }
        return;
    }
    wire::ToServer read;
    read.set_read(path);
    std::string reads;
    for (int i = 0; i < 250; ++i) reads += RawClient::Frame(read.SerializeAsString());
    while (!stop.stop_requested()) {
        line = nullptr;
        try {
            line = std::make_unique<RawClient>(port, address);
            SetPatience(*line);
            if (line->Upgrade() && line->Send(Greeting(name))) Push(*line, reads, stop);
        } catch (const std::runtime_error&) {  // he has to wait
        }
        Rest(stop, 1000);
    }
}

}  // namespace server
