// JSON from the server, which may be anything. For source files only: the library compiles slowly.
#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <string_view>

#include <nlohmann/json.hpp>

#include "engine/core/Text.h"

namespace online {

class JsonRecord {
public:
    // A longer text is no record: reading it would hold up the frame.
    explicit JsonRecord(std::string_view text, size_t mostBytes = 8 << 10)
        : json_(nlohmann::json::parse(text.size() <= mostBytes ? text : "", nullptr, false)) {}

    bool HasFields() const { return json_.is_object() && !json_.empty(); }
    const nlohmann::json* Find(const char* key) const {
        const auto found = json_.find(key);
        return found == json_.end() ? nullptr : &*found;
    }
    std::optional<std::string> Words(const char* key) const {
        const nlohmann::json* value = Find(key);
        if (value == nullptr || !value->is_string()) return std::nullopt;
        return value->get<std::string>();
    }
    // A whole number of 32 bits, or its digits as a text.
    std::optional<int> Int(const char* key) const {
        const nlohmann::json* value = Find(key);
        if (value == nullptr || !(value->is_string() || value->is_number_integer())) return std::nullopt;
        return Text::ToInt(value->is_string() ? value->get<std::string>() : value->dump());
    }

private:
    nlohmann::json json_;
};

// The fields stay in their order; half a letter becomes the replacement sign.
inline std::string Written(const nlohmann::ordered_json& record) {
    return record.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
}

}  // namespace online
