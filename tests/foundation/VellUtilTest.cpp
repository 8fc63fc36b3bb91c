/*
 * Checks small helpers for texts, geometry, numbers, lists and the screen's shape. Most are plain
 * calls compared with expected values; the screen test alone needs the world to step, and it puts
 * the usual size back for whoever comes next.
 */
#include "foundation/VellUtil.h"

#include <gtest/gtest.h>

#include "engine/core/Input.h"
#include "engine/core/World.h"

using namespace VellUtil;

TEST(VellUtil, Money) {
    struct Case {
        int money;
        const char *plain, *shortened;
    };
    // Shortening begins at 10000 and cuts instead of rounding, so 99999 is 99.9K and not 100K. A
    // tenth of 0 is left out: 10050 is 10K. Negative sums follow the same rule by their size.
    const Case cases[] = {{0, "0", "0"},
                          {999, "999", "999"},
                          {9999, "9,999", "9,999"},
                          {10000, "10,000", "10K"},
                          {10050, "10,050", "10K"},
                          {12345, "12,345", "12.3K"},
                          {99999, "99,999", "99.9K"},
                          {1234567, "1,234,567", "1,234.5K"},
                          {-123, "-123", "-123"},
                          {-12345, "-12,345", "-12.3K"}};
    for (const Case& c : cases) {
        EXPECT_EQ(ConvertMoney(c.money), c.plain);
        EXPECT_EQ(ConvertMoney(c.money, ',', true), c.shortened);
    }
}

TEST(VellUtil, ColouredText) {
    // The tag holds red, green and blue alone, 16 / 255 as 10 in hex. The alpha of 0.2 does not
    // appear.
    const Color red{1, 0, 16 / 255.0f, 0.2f};
    EXPECT_EQ(CreateRichTextColorString("+[n] and [n]", "[n]", "5", red),
              "+<color=#FF0010>5</color> and <color=#FF0010>5</color>");
    // An empty pattern must leave the text as it is.
    EXPECT_EQ(CreateRichTextColorString("plain", "", "5", red), "plain");
    // What was put in is not searched again, or this would never end: three letters become six.
    EXPECT_EQ(Replace("aaa", "a", "aa"), "aaaaaa");
}

TEST(VellUtil, LinesAndRectangles) {
    struct Case {
        const char* name;
        float x0, y0, x1, y1;
        bool crosses;
    };
    // Touching counts as crossing. The line past the corner keeps to x + y = -1 and misses 0, 0,
    // although the box around it overlaps the rectangle; comparing the boxes alone would be wrong
    // here.
    const Case cases[] = {{"inside", 1, 1, 2, 2, true},
                          {"through", -5, 1, 9, 2, true},
                          {"touches the corner", -1, 1, 1, -1, true},
                          {"left of it", -3, -3, -1, 9, false},
                          {"past the corner", -2, 1, 1, -2, false},
                          {"ends on the border", -4, 2, 0, 2, true}};
    for (const Case& c : cases)
        EXPECT_EQ(CheckLineIntersectRectangle(c.x0, c.y0, c.x1, c.y1, 0, 0, 4, 4), c.crosses) << c.name;
}

TEST(VellUtil, Numbers) {
    // Digits are cut off towards zero, on both sides of it.
    EXPECT_EQ(RoundFloatTo2Digit(2.999f), 2.99f);
    EXPECT_EQ(RoundFloatTo2Digit(-2.999f), -2.99f);
    EXPECT_EQ(GetRotationAnim({}, {0, 1}), 90);
    EXPECT_EQ(GetRotationAnim({}, {-1, 0}), 180);
    EXPECT_TRUE(GetArrangePositionCircle(0, 1).empty());
    EXPECT_EQ(GetArrangePositionCircle(1, 0.5f)[0], Vec3(0.5f, 0));
    // The draw is random, so a hundred tries make a wrong one likely to show but do not prove its
    // absence.
    for (int i = 0; i < 100; ++i) EXPECT_NE(DorrUtility::RandomStickerSet(), STICKER_SET::UsedStickers);
}

TEST(VellUtil, FirstInAList) {
    std::vector<int> numbers = {3, 8, 5, 8};
    EXPECT_EQ(FindIndex(numbers, [](int n) { return n == 8; }), 1);
    // The pointer leads into the vector itself, so it holds only until the vector moves its
    // elements.
    EXPECT_EQ(Find(numbers, [](int n) { return n == 8; }), &numbers[1]);
    EXPECT_EQ(FindIndex(numbers, [](int n) { return n == 9; }), -1);
    EXPECT_EQ(Find(numbers, [](int n) { return n == 9; }), nullptr);
}

TEST(VellUtil, ScreenRatios) {
    Input::SetScreen({1920, 1080}, {});
    World::Step();
    EXPECT_TRUE(Is16x9Resolution());
    Input::SetScreen({1920, 1440}, {});
    World::Step();
    EXPECT_TRUE(Is4x3Resolution());
    EXPECT_FALSE(Is16x9Resolution());
    Input::SetScreen({1920, 1080}, {0, 0, 1920, 1080});
    World::Step();
}

NAMED_ENUM(SLOPE, Down = -1, Up = 1);
// Checked while building: names must be found although the values start below 0 and skip it.
static_assert(NameOf(SLOPE::Down) == "Down" && NameOf(SLOPE::Up) == "Up");
