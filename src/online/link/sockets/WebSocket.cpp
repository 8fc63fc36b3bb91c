#include "online/link/sockets/WebSocket.h"

#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>
#include <list>

namespace online {
namespace {

namespace beast = boost::beast;

constexpr size_t KEPT_BUFFER_BYTES = 4096, FRAMING_BYTES = 256, BYTES_OF_WAITING = 64;

class BeastSocket : public WebSocket, public std::enable_shared_from_this<BeastSocket> {
public:
    BeastSocket(Stream stream, size_t mostBytes, std::shared_ptr<Listener> listener)
        : socket_(std::move(stream)), listener_(std::move(listener)), mostUnframed_(2 * mostBytes) {
        socket_.binary(true);
        socket_.auto_fragment(false);
        socket_.read_message_max(mostBytes);
        socket_.next_layer().mayRead = mostUnframed_;
        socket_.next_layer().reader = listener_.get();
    }

    void Connect(const std::string& host) {
        closeFrame_ = {"\x88\x80\0\0\0\0", 6};  // with a mask
        socket_.async_handshake(host, "/", Opening());
    }
    void Accept(const Request& request) {
        closeFrame_ = {"\x88\0", 2};
        socket_.async_accept(request, Opening());
    }

    void Send(std::string message) override {
        if (isClosing_) return;
        unsentBytes_ += message.size() + BYTES_OF_WAITING;
        unsent_.push_back(std::move(message));
        if (isOpen_ && unsent_.size() == 1) WriteNext();
    }

    size_t UnsentBytes() const override { return unsentBytes_; }
    size_t UnfinishedBytes() const override { return received_.size(); }
    bool IsHeard() const override { return isHeard_; }

    void EndIfDeserted() override {
        if (socket_.next_layer().IsDeserted()) socket_.next_layer().Abort();
    }

    void Close() override {
        if (std::exchange(isClosing_, true)) return;
        lastChance_ =
            std::make_unique<asio::steady_timer>(socket_.get_executor(), std::chrono::seconds(isOpen_ ? 2 : 0));
        lastChance_->async_wait([self = shared_from_this()](ErrorCode) { self->socket_.next_layer().Abort(); });
        if (isOpen_ && unsent_.empty()) WriteNext();
    }

private:
    std::function<void(ErrorCode)> Opening() {
        return [self = shared_from_this()](ErrorCode error) {
            if (error || self->isClosing_) return self->End(error);
            self->isOpen_ = true;
            self->WriteNext();
            self->listener_->Opened();
            self->ReadNext();
        };
    }

    void ReadNext() {
        socket_.async_read(received_, [self = shared_from_this()](ErrorCode error, size_t) {
            error ? self->End(error) : self->HandOn();
        });
    }

    void HandOn() {
        // Only messages earn the right to send more: endless pings and empty frames run out of it.
        size_t& mayRead = socket_.next_layer().mayRead;
        mayRead = std::min(mostUnframed_, mayRead + received_.size() + FRAMING_BYTES);
        if (!isClosing_) listener_->Received({static_cast<const char*>(received_.data().data()), received_.size()});
        received_.clear();
        if (received_.capacity() > KEPT_BUFFER_BYTES) received_.shrink_to_fit();
        ReadNext();
    }

    void WriteNext() {
        if (unsent_.empty()) {
            if (isClosing_ && listener_) SayGoodbye();
            return;
        }
        socket_.async_write(asio::buffer(unsent_.front()), [self = shared_from_this()](ErrorCode error, size_t) {
            if (error) return void(self->isHeard_ = false);  // reading ends as well, after what has already come
            self->unsentBytes_ -= self->unsent_.front().size() + BYTES_OF_WAITING;
            self->unsent_.pop_front();
            self->WriteNext();
        });
    }

    // Not async_close: that reads, too, and two who read take each other's frames, or wait for each other for ever. Our
    // own reading goes on until the other end has said goodbye as well.
    void SayGoodbye() {
        socket_.next_layer().async_write_some(asio::buffer(closeFrame_),
                                              [self = shared_from_this()](ErrorCode, size_t) {});
    }

    void End(ErrorCode error) {
        const std::string why = socket_.next_layer().Describe(error);
        isClosing_ = true;
        socket_.next_layer().Abort();
        if (lastChance_) lastChance_->cancel();
        socket_.next_layer().reader = nullptr;
        std::exchange(listener_, nullptr)->Closed(why);
    }

    beast::websocket::stream<Stream, false> socket_;
    std::shared_ptr<Listener> listener_;
    const size_t mostUnframed_;
    std::string_view closeFrame_;
    beast::flat_buffer received_;
    std::list<std::string> unsent_;
    size_t unsentBytes_ = 0;
    bool isOpen_ = false, isClosing_ = false, isHeard_ = true;
    std::unique_ptr<asio::steady_timer> lastChance_;
};

}  // namespace

std::shared_ptr<WebSocket> WebSocket::Connect(Stream stream, const std::string& host, size_t mostBytes,
                                              std::shared_ptr<Listener> listener) {
    const auto socket = std::make_shared<BeastSocket>(std::move(stream), mostBytes, std::move(listener));
    socket->Connect(host);
    return socket;
}

std::shared_ptr<WebSocket> WebSocket::Accept(Stream stream, const Request& request, size_t mostBytes,
                                             std::shared_ptr<Listener> listener) {
    const auto socket = std::make_shared<BeastSocket>(std::move(stream), mostBytes, std::move(listener));
    socket->Accept(request);
    return socket;
}

}  // namespace online
