// What comes from outside is checked here before anything is done with it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "online/link/Result.h"

namespace server {

using online::Error;
using online::Status;

// Thrown at a caller who asks for what he may not have. What was written to the store before it stays written.
struct Refusal : Status {};
inline void Require(bool holds, Error error, std::string_view message) {
    if (!holds) throw Refusal{{error, std::string(message)}};
}

bool IsKey(std::string_view text);                     // 1 to 64 letters, digits, "-" and "_"
bool IsFileName(std::string_view text);                // a key that may hold dots, but not first
bool IsText(std::string_view text, size_t mostBytes);  // UTF-8 without control characters
bool IsName(std::string_view text, size_t mostBytes);  // a text that does not turn around what is written beside it
std::optional<int64_t> WholeNumber(std::string_view text);

// Before and after the first separator; all and nothing when there is none.
std::pair<std::string_view, std::string_view> Split(std::string_view text, char separator);

}  // namespace server
