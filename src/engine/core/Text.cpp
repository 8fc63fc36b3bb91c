/*
 * Writes and reads numbers independently of the locale, and fills, re-cases, counts, cuts and
 * mends UTF-8 text. A float first goes to WritePlain, which handles the common range by hand; what
 * that refuses goes to std::to_chars. The strict readers return nothing unless the whole text
 * fits, and the lenient ones in the header rest on them. What works on letters does so byte by
 * byte, telling beginnings from continuation bytes by their high bits. No state is kept between
 * calls.
 */
#include "engine/core/Text.h"

#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstdint>
#include <cstring>

namespace {

// Numbers between 0.0001 and 9999999.5 are nearly all that a battle writes, thousands a second. The
// product with the power of ten is exact in a double, so that the rounding (half to even) is that of the exact value.
constexpr double POWERS[] = {1e0, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10};

// Writes the number plainly and returns the end, or null if it needs an exponent.
char* WritePlain(char* out, double value) {
    // The test is negated so that NaN is turned away too. Zero also ends here, having no first
    // digit to scale by.
    if (!(value >= 1e-4 && value < 9999999.5)) return nullptr;
    int before = 7;  // digits before the point; 0 and below: zeros after it
    while (before > -3 && value < (before > 0 ? POWERS[before - 1] : 1 / POWERS[1 - before])) --before;
    constexpr double ROUND = 4503599627370496.0;  // adding 2^52 leaves no room for a fraction
    // Brings seven digits before the point. 12.5 has before = 2 and becomes 1250000 by 1e5;
    // 0.00123 has before = -2 and becomes 1230000 by 1e9.
    double scaled = value * POWERS[7 - before];
    // Needs strict floating point: a build that may reorder sums would cancel the two steps and
    // leave the fraction in.
    scaled = (scaled + ROUND) - ROUND;
    // Rounding can reach an eighth digit. The float nearest to 0.01 is 0.00999999977..., which
    // scales to 9999999.78 and rounds to 10000000; divided by ten, with before raised from -2 to
    // -1, it comes out as "0.01".
    if (scaled >= 1e7) {
        scaled /= 10;
        if (++before > 7) return nullptr;
    }
    auto digits = static_cast<uint32_t>(scaled);
    // Drops closing zeros, even those that belong before the point: 1200 shrinks to 12 here and
    // gets two zeros back in the next loop.
    int count = 7;
    while (count > 1 && digits % 10 == 0) digits /= 10, --count;
    for (; count < before; ++count) digits *= 10;  // zeros that stand before the point

    char text[10];
    for (int i = count; i-- > 0; digits /= 10) text[i] = static_cast<char>('0' + digits % 10);
    if (before <= 0) {
        *out++ = '0';
        *out++ = '.';
        for (int i = before; i < 0; ++i) *out++ = '0';
        std::memcpy(out, text, size_t(count));
        return out + count;
    }
    std::memcpy(out, text, size_t(before));
    out += before;
    if (count > before) {
        *out++ = '.';
        std::memcpy(out, text + before, size_t(count - before));
        out += count - before;
    }
    return out;
}

}  // namespace

void Text::Append(std::string& text, float number) {
    char digits[32];
    char* out = digits;
    if (number < 0) *out++ = '-';
    if (char* const end = WritePlain(out, std::fabs(double(number)))) {
        text.append(digits, end);
        return;
    }
    // Begins at the front of the buffer again and writes its own sign, over the minus that may
    // already stand there.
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
    // std::from_chars knows no leading plus, so one is taken off. "+-5" keeps its plus and is
    // refused, as is a plus alone.
    if (text.starts_with('+') && text.size() > 1 && text[1] != '-') text.remove_prefix(1);
    Number number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
    return number;
}

std::optional<int> Text::ToInt(std::string_view text) {
    return Read<int>(text);
}

std::optional<float> Text::ToFloat(std::string_view text) {
    const std::optional<float> number = Read<float>(text);
    // std::from_chars reads "inf" and "nan" as numbers; callers of ToFloat never get them.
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

std::string Text::Fill(std::string_view format, std::initializer_list<std::string_view> values) {
    std::string out;
    for (size_t i = 0; i < format.size();) {
        // A mark has exactly one character between its braces. One below '0' wraps to a huge index
        // and fails the size test like a number too high, so its brace is copied as plain text.
        // Inserted values are not searched for marks.
        const size_t index = i + 2 < format.size() && format[i] == '{' && format[i + 2] == '}'
                                 ? size_t(format[i + 1] - '0')
                                 : size_t(-1);
        if (index < values.size()) {
            out += values.begin()[index];
            i += 3;
        } else {
            out += format[i++];
        }
    }
    return out;
}

// Small letters, and how far before them their capitals stand: Latin, with accents, and Cyrillic.
struct Alphabet {
    unsigned first, last, toCapital;
};
constexpr Alphabet ALPHABETS[] = {
    {'a', 'z', 32}, {0xE0, 0xF6, 32}, {0xF8, 0xFE, 32}, {0x430, 0x44F, 32}, {0x450, 0x45F, 80}};

// Where each small letter follows its capital: those of Poland, Turkey, France and others.
struct Pairs {
    unsigned first, last;
};
// Capitals lie at even distances from the start of each range, not at even codes: 0x142 is 9 after
// 0x139, rounds down to 8 and gives the capital 0x141. The gaps between ranges hold letters that
// break this pattern.
constexpr Pairs PAIRS[] = {{0x100, 0x12F}, {0x132, 0x137}, {0x139, 0x148}, {0x14A, 0x177}, {0x179, 0x17E}};

// A changed letter takes as many bytes as before, so positions in text and out stay the same and
// the result is written in place.
static std::string WithCase(std::string_view text, bool isUpper) {
    std::string out(text);
    for (size_t i = 0; i < out.size(); ++i) {
        // Marks of colour are no letters.
        if (const std::string_view rest = text.substr(i); rest.starts_with("<color=") || rest.starts_with("</color>"))
            if (const size_t end = rest.find('>'); end != rest.npos) i += end;
        const auto at = [&](size_t k) { return static_cast<unsigned char>(out[k]); };
        const bool isLong = at(i) >= 0xC2 && at(i) < 0xE0 && i + 1 < out.size();  // two bytes
        unsigned letter = isLong ? (at(i) & 31u) << 6 | (at(i + 1) & 63u) : at(i);
        // Parts of letters with three or four bytes pass through unchanged, one byte at a time.
        if (!isLong && letter >= 0x80) continue;
        for (const Alphabet& a : ALPHABETS) {
            const unsigned shift = isUpper ? 0 : a.toCapital;
            if (letter < a.first - shift || letter > a.last - shift) continue;
            letter = isUpper ? letter - a.toCapital : letter + a.toCapital;
            break;
        }
        for (const Pairs& pairs : PAIRS)
            if (letter >= pairs.first && letter <= pairs.last)
                letter = pairs.first + ((letter - pairs.first) & ~1u) + (isUpper ? 0 : 1);
        if (!isLong) {
            out[i] = char(letter);
            continue;
        }
        out[i] = char(0xC0 | letter >> 6);
        out[++i] = char(0x80 | (letter & 63));
    }
    return out;
}
std::string Text::Upper(std::string_view text) {
    return WithCase(text, true);
}
std::string Text::Lower(std::string_view text) {
    return WithCase(text, false);
}

size_t Text::CountLetters(std::string_view text) {
    return size_t(std::count_if(text.begin(), text.end(), [](char c) { return (c & 0xC0) != 0x80; }));
}

// Continuation bytes cost nothing, so a letter is never cut: two letters of "я1б" are three bytes.
// The result is a view into the given text and lives no longer than it.
std::string_view Text::FirstLetters(std::string_view text, size_t count) {
    size_t end = 0;
    while (end < text.size() && ((text[end] & 0xC0) == 0x80 || count-- > 0)) ++end;
    return text.substr(0, end);
}

bool Text::MakeValid(std::span<char> text) {
    // Reads 0 beyond the end, which is no continuation byte, so that a letter cut off at the end
    // counts as broken.
    const auto byte = [&](size_t i) { return i < text.size() ? static_cast<unsigned char>(text[i]) : 0u; };
    bool isMended = false;
    for (size_t i = 0; i < text.size();) {
        const unsigned first = byte(i), second = byte(i + 1);
        // Some beginnings leave no letter for every second byte: long forms of short letters, halves of pairs, numbers
        // beyond the last letter.
        size_t length = 0;
        if (first < 0x80)
            length = 1;
        else if (first >= 0xC2 && first <= 0xDF)
            length = 2;
        else if (first >= 0xE0 && first <= 0xEF)
            length = (first == 0xE0 && second < 0xA0) || (first == 0xED && second > 0x9F) ? 0 : 3;
        else if (first >= 0xF0 && first <= 0xF4)
            length = (first == 0xF0 && second < 0x90) || (first == 0xF4 && second > 0x8F) ? 0 : 4;
        for (size_t k = 1; k < length; ++k)
            if ((byte(i + k) & 0xC0) != 0x80) length = 0;
        if (length == 0) {
            text[i] = '?';
            isMended = true;
            length = 1;
        }
        i += length;
    }
    return isMended;
}

std::optional<Color> Text::ToColor(std::string_view text) {
    struct Named {
        std::string_view name;
        uint32_t rgb;
    };
    constexpr Named NAMED[] = {{"white", 0xffffff},  {"black", 0x000000},  {"red", 0xff0000},    {"green", 0x008000},
                               {"lime", 0x00ff00},   {"blue", 0x0000ff},   {"yellow", 0xffff00}, {"cyan", 0x00ffff},
                               {"orange", 0xffa500}, {"purple", 0x800080}, {"grey", 0x808080},   {"gray", 0x808080}};
    for (const Named& named : NAMED)
        if (named.name == text) return Color::Hex(named.rgb);
    if (!text.starts_with('#') || (text.size() != 7 && text.size() != 9)) return std::nullopt;
    uint32_t value = 0;
    const char* end = text.data() + text.size();
    // Stopping before the end means a character that is no hex digit. Eight digits just fill the
    // 32 bits, so the value cannot overflow.
    if (std::from_chars(text.data() + 1, end, value, 16).ptr != end) return std::nullopt;
    // With eight digits the lowest byte is the opacity: "#FF000080" gives 0xFF0000 and 128/255,
    // about 0.5.
    return text.size() == 7 ? Color::Hex(value) : Color::Hex(value >> 8, float(value & 255) / 255);
}
