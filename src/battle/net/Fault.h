// What is wrong with something that has come from outside, for the log; empty when nothing is.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

#include "battle/net/Command.h"

using Fault = std::string;
inline const Fault NOTHING_WRONG;

// With what has come and what was expected: FaultOf("he cannot pay", {"it costs", 4, "of his", 1.5f})
Fault FaultOf(std::string_view what, std::initializer_list<Parameter> words);
