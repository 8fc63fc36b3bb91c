#pragma once

#include <string>

namespace design {
// Equal tables have equal marks, on every machine: "9c41e07a5b2d16f3".
std::string TablesMark();
}  // namespace design
