// Bytes as text, in the standard alphabet.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace online {
std::string ToBase64(std::string_view bytes);
std::optional<std::string> FromBase64(std::string_view text);
}  // namespace online
