/*
 * Tests text byte by byte and takes it apart. The stricter tests build on the looser ones: IsKey
 * on IsFileName, IsName on IsText. Nothing here throws; the caller decides what a failed test
 * means.
 */
#include "server/Checks.h"

#include <google/protobuf/stubs/common.h>

#include <algorithm>
#include <charconv>

namespace server {

static bool IsKeyLetter(char c) {
    return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '-' || c == '_';
}

bool IsKey(std::string_view text) {
    return IsFileName(text) && text.find('.') == std::string_view::npos;
}

bool IsFileName(std::string_view text) {
    // "1.2" passes; ".." and anything with a slash do not.
    return !text.empty() && text.size() <= 64 && text.front() != '.' &&
           std::ranges::all_of(text, [](char c) { return IsKeyLetter(c) || c == '.'; });
}

bool IsText(std::string_view text, size_t mostBytes) {
    if (text.size() > mostBytes) return false;
    unsigned char before = 0;
    for (const unsigned char byte : text) {
        // The control characters U+0080 to U+009F take two bytes in UTF-8, 0xC2 and then 0x80 to
        // 0x9F, so the byte before is needed to know them.
        const bool isControl = byte < 0x20 || byte == 0x7f || (before == 0xc2 && byte < 0xa0);
        if (isControl) return false;
        before = byte;
    }
    return google::protobuf::internal::IsStructurallyValidUTF8(text.data(), int(text.size()));
}

bool IsName(std::string_view text, size_t mostBytes) {
    constexpr std::string_view TURNS[] = {"\u202a", "\u202b", "\u202c", "\u202d", "\u202e",
                                          "\u2066", "\u2067", "\u2068", "\u2069"};
    const auto isIn = [text](std::string_view turn) { return text.find(turn) != std::string_view::npos; };
    return IsText(text, mostBytes) && std::ranges::none_of(TURNS, isIn);
}

std::optional<int64_t> WholeNumber(std::string_view text) {
    int64_t number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // The whole text must be a number: "-5" gives -5, while "12a", "+5", an empty text and a
    // number beyond 64 bits give nothing.
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::pair<std::string_view, std::string_view> Split(std::string_view text, char separator) {
    // "a:b:c" gives "a" and "b:c". Both parts point into the given text.
    const size_t at = text.find(separator);
    if (at == std::string_view::npos) return {text, {}};
    return {text.substr(0, at), text.substr(at + 1)};
}

}  // namespace server
