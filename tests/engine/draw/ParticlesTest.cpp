/*
 * Runs particle effects in simulated time and looks at which particles live, where they are and
 * whether the effect still plays. The fixture puts one effect on an object; a test sets its
 * fields, lets Run step the World by whole frames and then reads the state. Tiles of a sheet and
 * curves depend on a share of the life alone, so they are asked directly without any steps.
 */
#include "engine/draw/Particles.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"

namespace {

class ParticlesTest : public testing::Test {
protected:
    void TearDown() override { World::Clear(); }
    void Run(float seconds) {
        // Adding a half rounds to the nearest frame, so that a quotient of 26.9999 gives 27 steps
        // and not 26.
        for (int i = 0; i < int(seconds / FRAME_SECONDS + 0.5f); ++i) World::Step();
    }
    Ref<Object> object = Object::Create("effect");
    // Uses object in its initializer, so it has to be declared after it.
    Ref<Particles> effect = object->Add<Particles>();
};

TEST_F(ParticlesTest, EmitsByRateAndBurstsWithinItsLimit) {
    effect->rate = 20;
    effect->life = {10, 10};
    effect->bursts = {{0.5f, 7}};
    effect->maxParticles = 40;
    // Nothing dies here, as a life lasts 10 s. After 0.45 s the rate has given 20 * 0.45 = 9;
    // after 0.9 s it is 18 and the burst of 7 makes 25; after 3.9 s it would be 85, but the limit
    // holds it at 40.
    Run(0.45f);
    EXPECT_NEAR(int(effect->Living().size()), 9, 1);
    Run(0.45f);
    EXPECT_NEAR(int(effect->Living().size()), 25, 1);
    Run(3);
    EXPECT_EQ(effect->Living().size(), 40u);
}

TEST_F(ParticlesTest, WhatFliesGoesOnAfterTheStop) {
    const Ref<Particles> below = Object::Create("below", object)->Add<Particles>();
    Run(0.5f);
    // Stop reaches the effect on the child object too. It ends only the emitting: particles in
    // flight keep IsAlive true until their life is over.
    effect->Stop();
    EXPECT_FALSE(effect->IsPlaying());
    EXPECT_FALSE(below->IsPlaying());
    EXPECT_TRUE(effect->IsAlive());
    Run(1.1f);
    EXPECT_FALSE(effect->IsAlive());
    effect->Play(Below::LeftOut);
    Run(0.5f);
    EXPECT_TRUE(below->Living().empty());
    effect->Clear();
    EXPECT_TRUE(effect->Living().empty());
    EXPECT_TRUE(effect->IsPlaying());
}

TEST_F(ParticlesTest, OneRunEndsByItself) {
    effect->loops = false;
    effect->duration = 0.5f;
    effect->life = {0.25f, 0.25f};
    // Emitting ends at 0.5 s and the last particles live until 0.75 s at most, so at 0.6 s some
    // are left and at 0.9 s none.
    Run(0.6f);
    EXPECT_FALSE(effect->IsPlaying());
    EXPECT_TRUE(effect->IsAlive());
    Run(0.3f);
    EXPECT_FALSE(effect->IsAlive());
    effect->Restart();
    EXPECT_TRUE(effect->IsPlaying());
}

TEST_F(ParticlesTest, OnlyLocalOnesMoveWithTheObject) {
    // Without speed a particle stays where it was born, and one burst with no rate gives a single
    // particle, so front() is the one that is meant.
    effect->speed = {0, 0};
    effect->bursts = {{0, 1}};
    effect->rate = 0;
    Run(0.1f);
    object->transform.SetLocalPosition({5, 0, 0});
    EXPECT_EQ(effect->Living().front().position, Vec2{});
    effect->Clear();
    effect->Restart();
    Run(0.1f);
    EXPECT_EQ(effect->Living().front().position, (Vec2{5, 0}));
    // Local positions are counted from the object, so the particle reads zero although the object
    // stands at x 5.
    effect->isLocal = true;
    effect->Restart();
    Run(0.1f);
    EXPECT_EQ(effect->Living().front().position, Vec2{});
}

TEST_F(ParticlesTest, ASheetShowsItsTilesOverTheLife) {
    effect->tilesX = 4;
    effect->tilesY = 2;
    // Eight tiles, each a quarter wide and half high, are counted along the rows: share 0.5 is
    // tile 4, the first of the second row. With two cycles 0.75 becomes 1.5, whose fraction 0.5 is
    // tile 4 again. With a fixed row only its four tiles count, so 0.25 * 2 = 0.5 is tile 2, at x
    // 0.5.
    EXPECT_EQ(effect->TileAt(0), (Rect{0, 0, 0.25f, 0.5f}));
    EXPECT_EQ(effect->TileAt(0.5f), (Rect{0, 0.5f, 0.25f, 0.5f}));
    effect->cycles = 2;
    EXPECT_EQ(effect->TileAt(0.75f), (Rect{0, 0.5f, 0.25f, 0.5f}));
    effect->row = 1;
    EXPECT_EQ(effect->TileAt(0.25f), (Rect{0.5f, 0.5f, 0.25f, 0.5f}));
}

TEST(CurveTest, GoesStraightBetweenItsPoints) {
    // 0.3 lies midway between 0.2 and 0.4 and gives 0.5; 0.7 lies midway between 0.4 and 1 and
    // gives 0.75. Before the first point its value holds, and a curve without points is 1
    // throughout.
    const Curve curve{{{0.2f, 0}, {0.4f, 1}, {1, 0.5f}}};
    struct Case {
        float share, value;
    };
    for (const Case& c : {Case{0, 0}, {0.3f, 0.5f}, {0.7f, 0.75f}, {1, 0.5f}})
        EXPECT_NEAR(curve.At(c.share), c.value, 1e-5f);
    EXPECT_EQ(Curve{}.At(0.5f), 1);
}

}  // namespace
