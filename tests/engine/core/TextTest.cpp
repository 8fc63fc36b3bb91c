/*
 * Compares number texts with those of printf, and changes the case of letters beyond ASCII. The
 * random numbers have a fixed seed, so a failure can be repeated.
 */
#include "engine/core/Text.h"

#include <gtest/gtest.h>

#include <bit>
#include <cmath>
#include <cstdio>

#include "engine/core/Random.h"

// Any float: bits by chance, so every size and sign comes up.
TEST(NumberText, IsThatOfTheGeneralFormatForEveryFloat) {
    Random random(1);
    for (int i = 0; i < 300000; ++i) {
        const auto bits = uint32_t(random.Int(0, 65536)) << 16 | uint32_t(random.Int(0, 65536));
        const float any = std::bit_cast<float>(bits), usual = random.Real(-12, 12);
        // Random bits are mostly huge or tiny, so numbers of everyday size, thousandths of them
        // and values rounded to hundredths are tried as well.
        for (const float number : {any, usual, usual / 1000, std::round(usual * 100) / 100}) {
            if (!std::isfinite(number)) continue;
            char expected[32];
            std::snprintf(expected, sizeof expected, "%.7G", double(number));
            ASSERT_EQ(Text::Of(number), expected);
        }
    }
}

TEST(Text, CapitalsOfNames) {
    constexpr std::pair<const char*, const char*> CASES[] = {
        {"łukasz żółć", "ŁUKASZ ŻÓŁĆ"}, {"škoda, őr, œuf", "ŠKODA, ŐR, ŒUF"}, {"ђорђе жук", "ЂОРЂЕ ЖУК"}};
    for (const auto& [small, capital] : CASES) {
        EXPECT_EQ(Text::Upper(small), capital);
        // Capitals must pass through Upper unchanged.
        EXPECT_EQ(Text::Upper(capital), capital);
        EXPECT_EQ(Text::Lower(capital), small);
    }
}

TEST(Text, CapitalsLeaveMarksOfColourAlone) {
    // Only the colour marks are spared; other words in angle brackets are raised like text.
    EXPECT_EQ(Text::Upper("win <color=#00ff00>ten</color> <gems>"), "WIN <color=#00ff00>TEN</color> <GEMS>");
}
