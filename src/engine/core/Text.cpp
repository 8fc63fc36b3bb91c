#include "engine/core/Text.h"

#include <charconv>
#include <cmath>

void Text::Append(std::string& text, float number) {
    char digits[32];
    const auto end = std::to_chars(digits, digits + sizeof digits, number, std::chars_format::general, 7).ptr;
    for (char* c = digits; c != end; ++c)
        if (*c == 'e') *c = 'E';
    text.append(digits, end);
}

void Text::Append(std::string& text, int number) {
    char digits[16];
    text.append(digits, std::to_chars(digits, digits + sizeof digits, number).ptr);
}

std::string Text::Of(float number) {
    std::string text;
    Append(text, number);
    return text;
}

template <class Number>
static std::optional<Number> Read(std::string_view text) {
    if (text.starts_with('+') && text.size() > 1 && text[1] != '-') text.remove_prefix(1);
    Number number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::optional<int> Text::ToInt(std::string_view text) { return Read<int>(text); }

std::optional<float> Text::ToFloat(std::string_view text) {
    const std::optional<float> number = Read<float>(text);
    return number && std::isfinite(*number) ? number : std::nullopt;
}

std::optional<bool> Text::ToBool(std::string_view text) {
    const auto is = [text](std::string_view word) {
        if (text.size() != word.size()) return false;
        for (size_t i = 0; i < word.size(); ++i)
            if ((text[i] | 0x20) != word[i]) return false;
        return true;
    };
    if (is("true")) return true;
    if (is("false")) return false;
    return std::nullopt;
}
