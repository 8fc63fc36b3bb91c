// Numbers as text, the same on every machine and in every language; and what else is done to texts.
#pragma once

#include <initializer_list>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "engine/core/Math.h"

namespace Text {
void Append(std::string& text, float number);  // seven significant digits: "3.428571", "12.5", "1E+10"
void Append(std::string& text, int number);
std::string Of(float number);

// Strict: the whole text is the number, and nothing else.
std::optional<int> ToInt(std::string_view text);
std::optional<float> ToFloat(std::string_view text);
std::optional<bool> ToBool(std::string_view text);    // "True" and "False", in any case
std::optional<Color> ToColor(std::string_view text);  // "#RRGGBB", "#RRGGBBAA" or a name like "white"

// Lenient: what cannot be read is the fallback.
inline int ToInt(std::string_view text, int fallback) {
    return ToInt(text).value_or(fallback);
}
inline float ToFloat(std::string_view text, float fallback) {
    return ToFloat(text).value_or(fallback);
}
inline bool ToBool(std::string_view text, bool fallback) {
    return ToBool(text).value_or(fallback);
}

// "{0} of {1}" with the values. A mark without a value stays as it is: a faulty text is seen, and stops nothing.
std::string Fill(std::string_view format, std::initializer_list<std::string_view> values);
// Cyrillic and accented letters too.
std::string Upper(std::string_view text);
std::string Lower(std::string_view text);
size_t CountLetters(std::string_view text);  // not bytes
std::string_view FirstLetters(std::string_view text, size_t count);
// Bytes that are part of no letter become "?": a text from outside may be cut anywhere. Says whether there were any.
bool MakeValid(std::span<char> text);
}  // namespace Text
