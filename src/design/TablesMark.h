#pragma once

#include <string>
#include <string_view>

namespace design {
// Equal tables have equal marks, on every machine: "9c41e07a5b2d16f3".
std::string TablesMark();
std::string_view TablesText();  // the bundle in use; it stays readable
}  // namespace design
