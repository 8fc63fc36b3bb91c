// A TCP connection, in the clear or in TLS, as one type: Beast is compiled once for both.
//
// OpenSSL works on the socket itself and lets go of its buffers between messages. Asio's own TLS stream would hold
// about 70 kB for each connection.
#pragma once

#include <array>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/beast/core/role.hpp>
#include <functional>
#include <limits>
#include <memory>
#include <utility>

#include "online/link/sockets/Tls.h"

namespace online {

namespace asio = boost::asio;
using ErrorCode = boost::system::error_code;
using Executor = asio::io_context::executor_type;
using Socket = asio::basic_stream_socket<asio::ip::tcp, Executor>;

// A thread that writes to a stream must call this first: OpenSSL would raise the signal for a broken pipe.
void IgnoreBrokenPipes();

// Whom the bytes that are read belong to, if anybody counts them.
class Reader {
public:
    virtual bool MayRead() { return true; }
    virtual void AwaitTurn(std::function<void()>) {}  // called when it is worth asking again
    virtual void HasRead(size_t) {}

protected:
    ~Reader() = default;
};

class Stream {
public:
    // With `tls` the handshake is part of the first read or write.
    explicit Stream(Socket socket, SSL* tls = nullptr);

    bool IsDeserted() const;  // nobody is at the other end any more, though it still has to wait for being read
    void Abort();             // what is under way ends with an error
    std::string Describe(const ErrorCode& error) const;
    size_t mayRead = std::numeric_limits<size_t>::max();  // bytes; beyond them reading fails
    Reader* reader = nullptr;

    // The rest is what Beast asks of a stream. It moves only while nothing is under way.
    using executor_type = Executor;
    Executor get_executor() { return socket_.get_executor(); }

    template <class Buffers, class Handler>
    void async_read_some(const Buffers& buffers, Handler&& handler) {
        const asio::mutable_buffer first = FirstOf<asio::mutable_buffer, 1>(buffers)[0];
        Read(first, Erase(std::forward<Handler>(handler)));
    }
    template <class Buffers, class Handler>
    void async_write_some(const Buffers& buffers, Handler&& handler) {
        const Pieces pieces = FirstOf<asio::const_buffer, std::tuple_size_v<Pieces>>(buffers);
        Write(pieces, Erase(std::forward<Handler>(handler)));
    }
    template <class Handler>
    friend void async_teardown(boost::beast::role_type, Stream& stream, Handler&& handler) {
        stream.Abort();
        stream.Complete(Erase([handler = std::move(handler)](ErrorCode error, size_t) mutable { handler(error); }), {},
                        0);
    }
    friend void beast_close_socket(Stream& stream) { stream.Abort(); }

private:
    using Pieces = std::array<asio::const_buffer, 16>;
    struct Completion {
        virtual ~Completion() = default;
        virtual void operator()(ErrorCode error, size_t bytes) = 0;
    };
    using Then = std::unique_ptr<Completion>;

    template <class Handler>
    static Then Erase(Handler&& handler) {
        struct Of : Completion {
            explicit Of(Handler&& given) : handler(std::forward<Handler>(given)) {}
            void operator()(ErrorCode error, size_t bytes) override { handler(error, bytes); }
            std::decay_t<Handler> handler;
        };
        return std::make_unique<Of>(std::forward<Handler>(handler));
    }

    template <class Buffer, size_t count, class Buffers>
    static std::array<Buffer, count> FirstOf(const Buffers& buffers) {
        std::array<Buffer, count> first;
        size_t taken = 0;
        const auto end = asio::buffer_sequence_end(buffers);
        for (auto next = asio::buffer_sequence_begin(buffers); next != end && taken < count; ++next)
            if (const Buffer buffer = *next; buffer.size() > 0) first[taken++] = buffer;
        return first;
    }

    struct Waiting {
        asio::mutable_buffer buffer;
        Then then;
    };
    void Read(asio::mutable_buffer buffer, Then then);
    void ReadNow(asio::mutable_buffer buffer, Then then);
    void HasRead(size_t bytes);
    void Write(const Pieces& pieces, Then then);
    void TryTls(std::function<int()> attempt, Then then);
    void Complete(Then then, ErrorCode error, size_t bytes);

    Socket socket_;
    std::shared_ptr<SSL> tls_;
    std::shared_ptr<Waiting> waiting_;  // for its turn to read
};

}  // namespace online
