#include "online/link/sockets/Stream.h"

#include <netinet/tcp.h>
#include <openssl/err.h>
#include <openssl/ssl.h>

#include <boost/asio/post.hpp>
#include <csignal>
#include <span>

namespace online {

// A TLS record; and so much of a long message is read before others have their turn.
constexpr size_t PIECE_BYTES = 16 * 1024;

void IgnoreBrokenPipes() {
    sigset_t signals;
    sigemptyset(&signals);
    sigaddset(&signals, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &signals, nullptr);
}

Stream::Stream(Socket socket, SSL* tls) : socket_(std::move(socket)) {
    ErrorCode gone;  // the first read will tell
    socket_.set_option(asio::ip::tcp::no_delay(true), gone);
    socket_.non_blocking(true, gone);
    if (tls == nullptr) return;
    tls_.reset(tls, SSL_free);
    SSL_set_fd(tls, socket_.native_handle());
}

bool Stream::IsDeserted() const {
    tcp_info state{};
    socklen_t size = sizeof state;
    return waiting_ &&
           getsockopt(const_cast<Socket&>(socket_).native_handle(), IPPROTO_TCP, TCP_INFO, &state, &size) == 0 &&
           state.tcpi_state != TCP_ESTABLISHED;
}

void Stream::Abort() {
    ErrorCode gone;
    socket_.close(gone);
    if (waiting_) Complete(std::move(std::exchange(waiting_, nullptr)->then), asio::error::operation_aborted, 0);
}

std::string Stream::Describe(const ErrorCode& error) const {
    if (tls_ == nullptr || SSL_is_init_finished(tls_.get())) return error.message();
    if (SSL_get_verify_result(tls_.get()) != X509_V_OK) return "its certificate is not one that we trust";
    return error == asio::error::operation_aborted ? error.message() : "it does not speak TLS";
}

void Stream::Read(asio::mutable_buffer buffer, Then then) {
    if (reader == nullptr || !socket_.is_open() || reader->MayRead()) return ReadNow(buffer, std::move(then));
    waiting_ = std::make_shared<Waiting>(Waiting{buffer, std::move(then)});
    reader->AwaitTurn([this, weak = std::weak_ptr(waiting_)] {
        if (const auto waiting = weak.lock()) {
            waiting_.reset();
            Read(waiting->buffer, std::move(waiting->then));
        }
    });
}

void Stream::HasRead(size_t bytes) {
    mayRead -= bytes;
    if (reader != nullptr) reader->HasRead(bytes);
}

void Stream::ReadNow(asio::mutable_buffer buffer, Then then) {
    if (mayRead == 0) return Complete(std::move(then), asio::error::message_size, 0);
    buffer = asio::buffer(buffer, std::min(mayRead, PIECE_BYTES));
    if (tls_ == nullptr || buffer.size() == 0) {
        return socket_.async_read_some(buffer, [this, then = std::move(then)](ErrorCode error, size_t bytes) {
            HasRead(bytes);
            (*then)(error, bytes);
        });
    }
    const auto read = [this, buffer] {
        const int bytes = SSL_read(tls_.get(), buffer.data(), int(buffer.size()));
        HasRead(size_t(std::max(bytes, 0)));
        return bytes;
    };
    TryTls(read, std::move(then));
}

void Stream::Write(const Pieces& pieces, Then then) {
    if (tls_ == nullptr || pieces[0].size() == 0) {
        const auto used = std::span(pieces.begin(), std::ranges::find(pieces, 0u, &asio::const_buffer::size));
        ErrorCode error;
        const size_t bytes = socket_.write_some(used, error);
        if (error != asio::error::would_block) return Complete(std::move(then), error, bytes);
        return socket_.async_write_some(
            pieces[0], [then = std::move(then)](ErrorCode error, size_t bytes) { (*then)(error, bytes); });
    }
    // One record for all pieces. A write that must be tried again is given the very same bytes.
    const auto record = std::make_shared<std::string>(std::min(asio::buffer_size(pieces), PIECE_BYTES), '\0');
    asio::buffer_copy(asio::buffer(*record), pieces);
    TryTls([this, record] { return SSL_write(tls_.get(), record->data(), int(record->size())); }, std::move(then));
}

void Stream::TryTls(std::function<int()> attempt, Then then) {
    if (!socket_.is_open()) return Complete(std::move(then), asio::error::operation_aborted, 0);
    ERR_clear_error();
    const int bytes = attempt();
    if (bytes > 0) return Complete(std::move(then), {}, size_t(bytes));

    const int lack = SSL_get_error(tls_.get(), bytes);
    if (lack == SSL_ERROR_ZERO_RETURN) return Complete(std::move(then), asio::error::eof, 0);
    if (lack != SSL_ERROR_WANT_READ && lack != SSL_ERROR_WANT_WRITE)
        return Complete(std::move(then), asio::error::connection_aborted, 0);
    socket_.async_wait(lack == SSL_ERROR_WANT_READ ? Socket::wait_read : Socket::wait_write,
                       [this, attempt = std::move(attempt), then = std::move(then)](ErrorCode error) mutable {
                           error ? (*then)(error, 0) : TryTls(std::move(attempt), std::move(then));
                       });
}

void Stream::Complete(Then then, ErrorCode error, size_t bytes) {
    asio::post(get_executor(), [then = std::move(then), error, bytes] { (*then)(error, bytes); });
}

}  // namespace online
