/*
 * Makes text from other players fit to show. Shown repairs the text, then walks through it letter
 * by letter, drops what nobody sees and stops at the limit. WithoutBlanks and NameInBattle swap
 * blanks and underscores, so an underscore that the player typed comes back as a blank.
 */
#include "foundation/OthersWords.h"

#include <algorithm>
#include <utility>

#include "engine/core/Text.h"

namespace {

struct Range {
    char32_t first, last;
};
constexpr Range UNSEEN[] = {{0, 0x1F},        {0x7F, 0x9F},      {0xAD, 0xAD},     {0x34F, 0x34F},   {0x61C, 0x61C},
                            {0x115F, 0x1160}, {0x17B4, 0x17B5},  {0x180B, 0x180F}, {0x200B, 0x200F}, {0x2028, 0x202E},
                            {0x2060, 0x206F}, {0x3164, 0x3164},  {0xFE00, 0xFE0F}, {0xFEFF, 0xFEFF}, {0xFFA0, 0xFFA0},
                            {0xFFF0, 0xFFFB}, {0xE0000, 0xE0FFF}};
constexpr Range BLANK[] = {{0x20, 0x20},     {0xA0, 0xA0},     {0x1680, 0x1680}, {0x2000, 0x200A},
                           {0x202F, 0x202F}, {0x205F, 0x205F}, {0x2800, 0x2800}, {0x3000, 0x3000}};

constexpr Range ARABIC[] = {{0x620, 0x6FF}};
constexpr char32_t NON_JOINER = 0x200C;  // parts a Persian word, and is seen nowhere else

bool IsIn(const auto& ranges, char32_t letter) {
    return std::ranges::any_of(ranges, [=](Range range) { return letter >= range.first && letter <= range.last; });
}

// Of a valid text.
char32_t CodeOf(std::string_view letter) {
    if (letter.size() == 1) return char32_t(letter[0]);
    // The first byte keeps fewer bits the longer the letter is. With two bytes the mask is 0x1F:
    // 0xD8 0xA7 gives 0x18, and then 0x18 << 6 | 0x27 = 0x627. The mask also removes the sign bits
    // of a negative char.
    char32_t code = char32_t(letter[0]) & (0x7Fu >> letter.size());
    for (const char byte : letter.substr(1)) code = code << 6 | (char32_t(byte) & 0x3F);
    return code;
}

}  // namespace

std::string OthersWords::Shown(std::string_view text, size_t letters) {
    std::string valid(text), shown;
    Text::MakeValid(valid);
    bool isReadable = false, isParted = false;
    char32_t before = 0;
    for (std::string_view rest = valid; !rest.empty() && letters > 0;) {
        const std::string_view letter = Text::FirstLetters(rest, 1);
        rest.remove_prefix(letter.size());
        const char32_t code = CodeOf(letter);
        // Noted before the next test, because the joiner itself lies in UNSEEN and is skipped
        // there.
        isParted = isParted || code == NON_JOINER;
        if (IsIn(UNSEEN, code)) continue;
        // Any visible letter clears the mark, so a joiner survives only directly between two
        // Arabic letters, and several in a row become one. It counts as a letter, so there must be
        // room for two.
        if (std::exchange(isParted, false) && letters > 1 && IsIn(ARABIC, before) && IsIn(ARABIC, code)) {
            shown += "\u200C";
            --letters;
        }
        before = code;
        isReadable = isReadable || !IsIn(BLANK, code);
        shown += letter;
        --letters;
    }
    return isReadable ? shown : "?";
}

static std::string Replaced(std::string_view text, char from, char to) {
    std::string result(text);
    std::ranges::replace(result, from, to);
    return result;
}

std::string OthersWords::WithoutBlanks(std::string_view name) {
    return Replaced(name, ' ', '_');
}

std::string OthersWords::NameInBattle(std::string_view written) {
    return Shown(Replaced(written, '_', ' '));
}
