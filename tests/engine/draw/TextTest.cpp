/*
 * Checks how text becomes letters in a box: colour marks, line breaks, shrinking, scaling, the
 * gaps of the text cursor and right-to-left writing. A test sets words on a TextBlock and asks for
 * counts, sizes and gaps, or draws into a DrawList and reads the uv of its vertices, which tell
 * which picture of a letter was used. Words set as plain are turned into display order by the
 * block, while words with marks are taken to be in that order already.
 */
#include "engine/draw/Text.h"

#include <gtest/gtest.h>

#include "engine/draw/Font.h"

namespace {

// Valid marks count for nothing, even a closing one alone. Plain text counts them all: 14 + 2 + 8
// = 24. An unknown colour is no mark, so its 16 letters count with the two after it, and each
// broken byte counts as one letter: 7 + 2 + 6 = 15.
TEST(TextTest, ColourMarksAreNoLetters) {
    struct Case {
        const char* text;
        bool isPlain;
        size_t letters;
    };
    // clang-format off
    constexpr Case CASES[] = {
        {"<color=#FF0000>ab</color>c", false, 3}, {"<color=yellow>ab</color>", false, 2},
        {"<color=yellow>ab</color>", true, 24},   {"<color=nonsense>ab", false, 18},
        {"a < b > c", false, 9},                  {"</color>x", false, 1},
        {"broken \xff\xc3 bytes", false, 15},     {"", false, 0},
    };
    // clang-format on
    for (const Case& c : CASES) {
        TextBlock text;
        text.Set(c.text, {.isPlain = c.isPlain});
        EXPECT_EQ(text.LetterCount(), c.letters) << c.text;
    }
}

TEST(TextTest, OneThatPopsUpMakesNoNewLettersUnlessItStaysSmall) {
    TextBlock text;
    // The uv of the first corner stands for the picture of the letter: as long as it is equal, no
    // new one was made. Without vertices it is zero.
    const auto letterAt = [&](float scale) {
        DrawList list;
        list.Begin({200, 200});
        text.Draw(list, {scale, 0, 0, scale, 0, 0}, {});
        return list.Vertices().empty() ? Vec2{} : list.Vertices().front().uv;
    };
    letterAt(1);  // still empty
    text.Set("Q", {.size = 40});
    const Vec2 first = letterAt(0.1f);
    // The first drawing, though small, already uses a picture that serves up to full size. The
    // last 0.5 is small only once and keeps it; the second in a row, below, gets a picture of its
    // own.
    for (const float scale : {0.3f, 0.7f, 1.1f, 1.0f, 1.0f, 0.5f}) EXPECT_EQ(letterAt(scale), first) << scale;
    EXPECT_NE(letterAt(0.5f), first);
}

TEST(TextTest, WrapsAndShrinksIntoItsBox) {
    TextBlock text;
    const std::string words = "many words that do not fit on one line";
    text.Set(words, {.size = 30}, {200, 0});
    EXPECT_GT(text.LineCount(), 2u);
    EXPECT_LE(text.Size().x, 200);
    // Without wrapping the letters shrink instead, down to size 5 at the least.
    text.Set(words, {.size = 30, .wraps = false, .smallest = 5}, {200, 0});
    EXPECT_EQ(text.LineCount(), 1u);
    EXPECT_LE(text.Size().x, 200.5f);
    // With no space to break at, the word is broken between letters.
    text.Set("Unbreakablewordthatislong", {.size = 30}, {100, 0});
    EXPECT_GT(text.LineCount(), 2u);
    EXPECT_LE(text.Size().x, 100);
    // Three letters and five make eight lines; the line break adds none of its own.
    text.Set("two\nlines", {}, {1, 0});
    EXPECT_EQ(text.LineCount(), 8u) << "a box narrower than a letter holds one a line";
}

// Each is found again where it is shown, and lies farther in the direction in which one reads.
static void ExpectGapsInARow(const TextBlock& text, std::initializer_list<size_t> bytes, float direction) {
    // Lower than any gap times the direction in boxes 300 wide, so the first comparison passes
    // leftwards as well.
    float last = -1000;
    for (const size_t byte : bytes) {
        const Vec2 gap = text.GapBefore(byte);
        EXPECT_GT(gap.x * direction, last);
        EXPECT_EQ(text.GapNear(gap), byte);
        last = gap.x * direction;
    }
}

TEST(TextTest, TheTextCursorFindsItsGap) {
    TextBlock text;
    // The literal is split because "\xa9d" would be read as one longer hex number. The letter
    // before the d takes bytes 2 and 3, so there is no gap at 3, and 5 is the end of the text.
    text.Set(
        "ab\xc3\xa9"
        "d",
        {.alignX = AlignX::Left}, {300, 40});
    ExpectGapsInARow(text, {0, 1, 2, 4, 5}, 1);
}

TEST(TextTest, RightToLeftTextIsTurnedAndJoined) {
    EXPECT_EQ(DisplayOrder("Gold 12 <color=red>x</color>"), "Gold 12 <color=red>x</color>");
    // Four single letters become three joined forms, from the last to the first.
    EXPECT_EQ(DisplayOrder("سلام"), "ﻡﻼﺳ");
    // The mark is written after its letter and so stands before it once the order is turned; it
    // must not slip to the other letter.
    EXPECT_EQ(DisplayOrder("ز\u0647\u0654"), "\u0654\uFEE9\uFEAF") << "the mark over its own letter";
    // The colour marks still open before and close after their word, although the word has moved
    // behind the number.
    EXPECT_EQ(DisplayOrder("<color=red>سلام</color> 12"), "12 <color=red>ﻡﻼﺳ</color>");
    // In display order the first words stand at the end: they go on the first line.
    TextBlock text;
    text.Set("C B A א", {.size = 20, .alignX = AlignX::Left}, {32, 0});
    // Byte 6 is the Hebrew letter, after three letters and three spaces of one byte each. y grows
    // upwards, so a greater one is the higher line.
    EXPECT_GT(text.GapBefore(6).y, text.GapBefore(0).y);
    // Lines begin below each other on the right, in a block that stays on the left.
    const std::string two = "אבג\nא";
    text.Set(two, {.size = 20, .alignX = AlignX::Left}, {300, 0});
    // In display order the last byte of a line is at its right edge, so the gaps after both lines
    // lie at the same x, the width of the block.
    EXPECT_NEAR(text.GapBefore(two.find('\n')).x, text.GapBefore(two.size()).x, 0.01f);
    EXPECT_NEAR(text.GapBefore(two.size()).x, text.Size().x, 0.01f);
}

TEST(TextTest, WhatPeopleWriteIsTurnedOnce) {
    const auto drawn = [](const std::string& words, bool isPlain) {
        TextBlock text;
        text.Set(words, {.isPlain = isPlain}, {300, 40});
        DrawList list;
        list.Begin({300, 40});
        text.Draw(list, {}, {});
        std::vector<Vec2> letters;
        for (const Vertex& corner : list.Vertices()) letters.push_back(corner.uv);
        return letters;
    };
    const std::string name = "سلام 12", turned = DisplayOrder(name);
    // Plain words are turned by the block, and those already turned stay as they are, so a name
    // that went through DisplayOrder before is not turned back. Without isPlain nothing is turned,
    // and the unturned name looks different.
    EXPECT_EQ(drawn(name, true), drawn(turned, false));
    EXPECT_EQ(drawn(turned, true), drawn(turned, false));
    EXPECT_NE(drawn(name, false), drawn(turned, false));
}

TEST(TextTest, TheTextCursorGoesLeftwardsThroughPersian) {
    TextBlock text;
    text.Set("مریم", {.isPlain = true}, {300, 40});
    // Four letters of two bytes each; the gap before the first lies farthest right, hence the
    // direction -1.
    ExpectGapsInARow(text, {0, 2, 4, 6, 8}, -1);
}

TEST(TextTest, ALetterWithAnEmptyPictureIsNone) {
    // The blank at the end of the string counts as a letter that the font has, although nothing of
    // it is seen. A failure prints the number of the letter.
    for (const char32_t letter : std::u32string_view(U"aЖ가م ")) EXPECT_TRUE(Font::Has(letter)) << uint32_t(letter);
    for (const char32_t letter : std::u32string_view(U"日本ก")) EXPECT_FALSE(Font::Has(letter)) << uint32_t(letter);
}

}  // namespace
