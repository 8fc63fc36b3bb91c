// Binary messages over a stream, for either end. It lives until it has closed.
#pragma once

#include <boost/beast/http/empty_body.hpp>
#include <boost/beast/http/message.hpp>
#include <functional>
#include <string_view>

#include "online/link/sockets/Stream.h"

namespace online {

class WebSocket {
public:
    // None is called from inside an operation below. `closed` is the last, also of one that never opened.
    struct Listener : Reader {
        virtual ~Listener() = default;
        virtual void Opened() {}
        virtual void Received(std::string_view message) = 0;
        virtual void Closed(const std::string& why) = 0;
    };
    using Request = boost::beast::http::request<boost::beast::http::empty_body>;

    // The socket keeps its listener until it has closed.
    static std::shared_ptr<WebSocket> Connect(Stream stream, const std::string& host, size_t mostBytes,
                                              std::shared_ptr<Listener> listener);
    static std::shared_ptr<WebSocket> Accept(Stream stream, const Request& request, size_t mostBytes,
                                             std::shared_ptr<Listener> listener);
    virtual ~WebSocket() = default;

    virtual void Send(std::string message) = 0;
    virtual size_t UnsentBytes() const = 0;
    virtual size_t UnfinishedBytes() const = 0;  // of the message that is coming
    virtual bool IsHeard() const = 0;            // false: the other end has been found gone
    virtual void EndIfDeserted() = 0;            // by one who had to wait, and has not done so
    virtual void Close() = 0;                    // after what was sent, if the other end takes it within two seconds
};

}  // namespace online
