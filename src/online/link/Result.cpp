/*
 * Names the errors and turns an HTTP status with its body into an answer.
 */
#include "online/link/Result.h"

#include <iterator>

namespace online {

std::string_view NameOf(Error error) {
    constexpr std::string_view NAMES[] = {"None",      "Unreachable", "TimedOut",     "Cancelled",   "Denied",
                                          "NotFound",  "Malformed",   "TooLarge",     "TooMany",     "WrongPassword",
                                          "NameTaken", "BadName",     "WeakPassword", "ServerFault", "Changed"};
    // The number of an error is its index here, so both lists must keep the same order.
    static_assert(std::size(NAMES) == size_t(Error::Changed) + 1);
    return NAMES[size_t(error)];
}

// The body is kept on failure too: 204 is Ok, 403 is Denied, 500 and 302 are ServerFault.
HttpAnswer HttpAnswer::Of(int status, std::string body) {
    if (status / 100 == 2) return {{}, status, std::move(body)};
    const Error error = status == 401 || status == 403 ? Error::Denied
                        : status == 404                ? Error::NotFound
                                                       : Error::ServerFault;
    return {{error, "HTTP status " + std::to_string(status)}, status, std::move(body)};
}

}  // namespace online
