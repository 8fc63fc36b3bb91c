#pragma once

#include <string>
#include <string_view>

// "17/30": one number, which is read from the left in Persian, too.
inline std::string OutOf(std::string_view done, std::string_view all) {
    return std::string(done).append("/").append(all);
}
inline std::string OutOf(int64_t done, int64_t all) {
    return OutOf(std::to_string(done), std::to_string(all));
}
