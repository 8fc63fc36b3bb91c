#pragma once

#include <string>

#include "foundation/LocalizeService.h"

// "17/30", in Persian with the 17 on the right, where one begins to read.
inline std::string OutOf(std::string_view done, std::string_view all) {
    return LocalizeService::Instance->Join({done, "/", all});
}
inline std::string OutOf(int64_t done, int64_t all) {
    return OutOf(std::to_string(done), std::to_string(all));
}
