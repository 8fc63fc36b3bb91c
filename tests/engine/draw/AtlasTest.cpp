#include "engine/draw/Atlas.h"

#include <gtest/gtest.h>

#include "engine/draw/Textures.h"

// Whoever keeps a drawing of the interface, or a copy of it, can draw it again after the screen that it belonged to.
TEST(AtlasTest, InterfaceLeavesTheGraphicsMemoryAndComesBackWhenItIsDrawn) {
    Atlas::PutAway();
    const size_t before = Atlas::Bytes();
    const Sprite& sky = FindSprite("menu_sky");
    EXPECT_GT(sky.size.x, 1000) << "its size is known at once";
    EXPECT_EQ(Atlas::Bytes(), before);
    Sprite copy = sky;
    for (const Sprite* drawn : {&sky, static_cast<const Sprite*>(&copy)}) {
        EXPECT_EQ(Textures::Size(Shown(*drawn).texture).x, Textures::Size(Shown(sky).texture).x);
        EXPECT_GT(Atlas::Bytes(), before + 2'000'000);
    }
    Atlas::PutAway();
    EXPECT_EQ(Atlas::Bytes(), before);
    DrawList list;
    list.Begin({100, 100});
    list.Add(sky, {});
    EXPECT_EQ(list.Commands(0).at(0).texture, sky.texture);
    EXPECT_GT(Atlas::Bytes(), before);
    Atlas::PutAway();
}

TEST(AtlasTest, LooksShareThePartsThatAreEqual) {
    const auto blue = Atlas::Load("art/swordman/blue"), red = Atlas::Load("art/swordman/red");
    ASSERT_TRUE(blue && red);
    const auto lieTogether = [&](const char* part) {
        const Sprite *one = blue->Find(part), *other = red->Find(part);
        return one && other && one->texture == other->texture && one->uv.x == other->uv.x && one->uv.y == other->uv.y;
    };
    EXPECT_TRUE(lieTogether("head"));
    EXPECT_FALSE(lieTogether("team_ring"));
}
