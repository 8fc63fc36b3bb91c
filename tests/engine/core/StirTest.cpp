/*
 * Steps the world and checks that only a tween with an end counts as stirring, while the endless
 * wheel turns throughout.
 */
#include "engine/core/Stir.h"

#include <gtest/gtest.h>

#include "engine/core/Object.h"
#include "engine/core/Tween.h"

TEST(StirTest, WhatHasAnEndIsNotedAndWhatGoesRoundForEverIsNot) {
    const Ref<Object> coin = Object::Create("coin"), wheel = Object::Create("wheel");
    const auto isStirringAfter = [](int frames) {
        while (frames-- > 0) World::Step();
        return Stir::IsRecent();
    };
    Tween::Rotate(wheel, 360, 1).Loops(-1);
    EXPECT_FALSE(isStirringAfter(60));
    // It waits until frame 120, moves until 180 and has long ended at 240.
    Tween::Scale(coin, 2, 1).Delay(1);
    EXPECT_FALSE(isStirringAfter(30)) << "it waits";
    EXPECT_TRUE(isStirringAfter(60));
    EXPECT_FALSE(isStirringAfter(90)) << "it has arrived";
    World::Clear();
}
