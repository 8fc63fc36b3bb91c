/*
 * Checks that Batches::Arrange may change the order of draw commands but not the picture. Random
 * scenes are compared pixel by pixel through Coats, which lists the squares over each pixel from
 * bottom to top, and a list of rows then pins the order that is wanted. Arranged commands still
 * point into the vertices of the same DrawList, so a square is known by the index of its first
 * vertex in both orders.
 */
#include <gtest/gtest.h>

#include "engine/core/Random.h"
#include "engine/draw/Batches.h"

namespace {

constexpr int BATCHED_SIDE = 48;

void AddSquare(DrawList& list, TextureId texture, Rect area) {
    SetQuad(list.AddQuads(texture, 1), {}, area, {0, 0, 1, 1}, ~0u);
}

// For each pixel the squares that are drawn on it, in their order.
std::vector<std::vector<uint32_t>> Coats(const DrawList& list, const std::vector<DrawList::Command>& commands) {
    std::vector<std::vector<uint32_t>> coats(BATCHED_SIDE * BATCHED_SIDE);
    for (const DrawList::Command& command : commands)
        for (uint32_t quad = command.firstVertex; quad < command.firstVertex + command.vertexCount; quad += 4) {
            // Vertices 3 and 1 of a quad are opposite corners, the lowest and the highest, which
            // is enough for squares that are not turned.
            const Vec2 low = list.Vertices()[quad + 3].position, high = list.Vertices()[quad + 1].position;
            const Rect square{low.x, low.y, high.x - low.x, high.y - low.y};
            // The clip's right and bottom are exclusive, and a pixel counts as covered when its
            // centre is: a square from 3.2 to 4 covers pixel 3, as 3.5 lies in it. The clip must
            // stay within the 48 by 48 pixels, because it indexes coats directly.
            for (int y = command.clip.top; y < command.clip.bottom; ++y)
                for (int x = command.clip.left; x < command.clip.right; ++x)
                    if (square.Contains({float(x) + 0.5f, float(y) + 0.5f}))
                        coats[size_t(y * BATCHED_SIDE + x)].push_back(quad);
        }
    return coats;
}

TEST(Batches, EveryPixelGetsTheSameCoatsInTheSameOrder) {
    Random chance;
    const auto anywhere = [&](float largest) {
        // Places from -10 to 50 reach over both edges of the 48 pixels, so some squares are cut
        // off or lie wholly outside.
        return Rect{chance.Real(-10, 50), chance.Real(-10, 50), chance.Real(1, largest), chance.Real(1, largest)};
    };
    DrawList list;
    Batches batches;
    for (int round = 0; round < 100; ++round) {
        list.Begin({BATCHED_SIDE, BATCHED_SIDE});
        for (int panel = 0; panel < 4; ++panel) {
            // Panels 1 and 3 are clipped and 0 and 2 are not, so squares with different clips lie
            // over each other.
            if (panel % 2) list.PushClip(anywhere(40));
            for (int i = 0; i < 15; ++i) AddSquare(list, chance.Int(1, 4), anywhere(14));
            if (panel % 2) list.PopClip();
        }
        ASSERT_TRUE(Coats(list, batches.Arrange(list, 0)) == Coats(list, list.Commands(0))) << "round " << round;
    }
}

TEST(Batches, AListIsDrawnAsAllItsPlatesThenAllItsWords) {
    constexpr TextureId PLATE = 1, WORDS = 2;
    DrawList list;
    list.Begin({100, 30});
    // Words fill y 2 to 8 of their row and the next plate begins at 10, so no plate touches the
    // words of another row and all plates can go first.
    for (int row = 0; row < 10; ++row) {
        AddSquare(list, PLATE, {0, float(10 * row), 100, 10});
        AddSquare(list, WORDS, {5, float(10 * row + 2), 50, 6});
    }
    std::vector<TextureId> drawn;
    Batches batches;
    for (const DrawList::Command& command : batches.Arrange(list, 0)) drawn.push_back(command.texture);
    // Only rows 0 to 2 lie within the height of 30, as row 3 begins at 30; hence three of each and
    // not ten.
    EXPECT_EQ(drawn, (std::vector{PLATE, PLATE, PLATE, WORDS, WORDS, WORDS}));
}

}  // namespace
