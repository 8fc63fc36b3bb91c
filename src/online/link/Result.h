// How a request to the server has ended.
#pragma once

#include <functional>
#include <string>
#include <string_view>

namespace online {

// The numbers travel on the wire: add at the end.
enum class Error {
    None,
    Unreachable,  // no line to the server, or it broke before the answer came
    TimedOut,
    Cancelled,  // by whoever asked
    Denied,
    NotFound,
    Malformed,
    TooLarge,
    TooMany,        // wait, then try again
    WrongPassword,  // or no such name
    NameTaken,
    BadName,
    WeakPassword,
    ServerFault,
    Changed,  // the record is no longer the one that was to be replaced
};
std::string_view NameOf(Error error);

struct Status {
    Error error = Error::None;
    std::string message;  // in English, for the log
    bool Ok() const { return error == Error::None; }
};

template <class Value>
struct Result : Status {
    Value value{};
};

using Done = std::function<void(const Status&)>;
template <class Value>
using Answer = std::function<void(const Result<Value>&)>;

struct HttpAnswer : Status {  // Ok: the status is one of the 200s
    int status = 0;           // 0: nobody answered
    std::string body = {};

    static HttpAnswer Of(int status, std::string body);
};
using HttpDone = std::function<void(const HttpAnswer&)>;

}  // namespace online
