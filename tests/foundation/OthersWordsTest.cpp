/*
 * Checks how names written by others are cut, cleaned and replaced before they are shown.
 */
#include "foundation/OthersWords.h"

#include <gtest/gtest.h>

TEST(OthersWords, AreShortVisibleAndOnOneLine) {
    const std::pair<std::string, std::string> cases[] = {
        {"ANNA", "ANNA"},
        {"Łukasz Ö 한글", "Łukasz Ö 한글"},
        {std::string(1024, 'W'), std::string(16, 'W')},
        {"a\nb\r\tc", "abc"},
        {"\u202Eevil\u2066", "evil"},
        {"", "?"},
        {" \u00A0\u3000", "?"},
        {"\u200B\u3164\U000E0041", "?"},
        {"\xFFx", "?x"},
        {"می\u200Cروم", "می\u200Cروم"},
        {"a\u200Cb\u200Cمی\u200C", "abمی"},
    };
    for (const auto& [written, shown] : cases) EXPECT_EQ(OthersWords::Shown(written), shown) << written;
}
