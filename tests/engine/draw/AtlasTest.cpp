/*
 * Follows interface art in and out of graphics memory. A sprite is known with its size before its
 * texture is loaded; showing it, or adding it to a draw list, brings the texture in, and
 * Atlas::PutAway gives the memory back. Atlas and Textures are shared by the whole process, so
 * bytes are compared with a count taken at the start of the test and not with zero.
 */
#include "engine/draw/Atlas.h"

#include <gtest/gtest.h>

#include <stdexcept>

#include "engine/draw/Textures.h"

// Whoever keeps a drawing of the interface, or a copy of it, can draw it again after the screen that it belonged to.
TEST(AtlasTest, InterfaceLeavesTheGraphicsMemoryAndComesBackWhenItIsDrawn) {
    Atlas::PutAway();
    const size_t before = Atlas::Bytes();
    const Sprite& sky = FindSprite("menu_sky");
    EXPECT_GT(sky.size.x, 1000) << "its size is known at once";
    EXPECT_EQ(Atlas::Bytes(), before);
    Sprite copy = sky;
    // The cast gives both entries of the list one type, since &copy alone is a Sprite* and the
    // element type could not be deduced.
    for (const Sprite* drawn : {&sky, static_cast<const Sprite*>(&copy)}) {
        EXPECT_EQ(Textures::Size(Shown(*drawn).texture).x, Textures::Size(Shown(sky).texture).x);
        EXPECT_GT(Atlas::Bytes(), before + 2'000'000);
    }
    Atlas::PutAway();
    EXPECT_EQ(Atlas::Bytes(), before);
    DrawList list;
    list.Begin({100, 100});
    list.Add(sky, {});
    // sky is a reference, so its texture is read here after Add and not as it stood before
    // PutAway.
    EXPECT_EQ(list.Commands(0).at(0).texture, sky.texture);
    EXPECT_GT(Atlas::Bytes(), before);
    Atlas::PutAway();
}

TEST(AtlasTest, LooksShareThePartsThatAreEqual) {
    const auto blue = Atlas::Load("art/swordman/blue"), red = Atlas::Load("art/swordman/red");
    ASSERT_TRUE(blue && red);
    // Equal texture and equal uv corner mean the same place in the graphics memory. A part that
    // either look lacks counts as not shared.
    const auto lieTogether = [&](const char* part) {
        const Sprite *one = blue->Find(part), *other = red->Find(part);
        return one && other && one->texture == other->texture && one->uv.x == other->uv.x && one->uv.y == other->uv.y;
    };
    EXPECT_TRUE(lieTogether("head"));
    EXPECT_FALSE(lieTogether("team_ring"));
}

TEST(AtlasTest, WhatFoundNoRoomInTheGraphicsMemoryIsDrawnOnceThereIsSome) {
    struct Device : Textures::Device {
        bool isFull = false;
        void CreateTexture(TextureId, int, int) override {
            if (isFull) throw std::runtime_error("full");
        }
        void UpdateTexture(TextureId, int, int, int, int, const uint8_t*) override {}
        void ReleaseTexture(TextureId) override {}
    } device;
    Textures::SetDevice(&device);
    Atlas::PutAway();
    const Sprite& sky = FindSprite("menu_sky");
    // Creating and releasing a texture tells which number the next one will get. Each failed
    // attempt below must give its number back, or the last Shown would end up with another.
    const TextureId next = Textures::Create(1, 1, nullptr);
    Textures::Release(next);
    device.isFull = true;
    for (int frame = 0; frame < 3; ++frame) EXPECT_THROW(Shown(sky), std::runtime_error);
    device.isFull = false;
    EXPECT_EQ(Shown(sky).texture, next) << "what could not be made holds no number";
    // The device is a local object, so textures are put away while it is still set, and it is
    // unset before it goes out of scope.
    Atlas::PutAway();
    Textures::SetDevice(nullptr);
}
