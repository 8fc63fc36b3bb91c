/*
 * Counts living particles under high and light graphics, once for an effect built by hand and once
 * for the rain template. Each count starts from a new profile with the quality set before the
 * effect exists.
 */
#include "app/device/ParticleTrimming.h"

#include <gtest/gtest.h>

#include "engine/core/World.h"
#include "engine/scene/Template.h"
#include "profile/FreshProfile.h"

// How many particles live after a second of an effect that is asked to be light twice.
static size_t LivingAfterASecond(bool isHigh) {
    const FreshProfile player;
    PlayerData::Instance->SetHighQuality(isHigh);
    const Ref<Particles> effect = Object::Create("effect")->Add<Particles>();
    effect->maxParticles = 90;
    // 600 a second fill the 90 places in 0.15 seconds, and a life of 9 outlasts the count, so the
    // result is the cap itself. Trimmed once it is 30; trimmed twice it would be 10.
    effect->rate = 600;
    effect->life = {9, 9};
    ExtensionHelper::InitializeOptimize(effect);
    ExtensionHelper::PlayOptimize(effect);
    for (int i = 0; i < 60; ++i) World::Step();
    return effect->Living().size();
}

TEST(ParticleTrimming, LightGraphicsKeepAThirdOnce) {
    EXPECT_EQ(LivingAfterASecond(true), 90u);
    EXPECT_EQ(LivingAfterASecond(false), 30u);
}

TEST(ParticleTrimming, LightGraphicsHalveTheRain) {
    const auto drops = [](bool isHigh) {
        const FreshProfile player;
        PlayerData::Instance->SetHighQuality(isHigh);
        const auto layers = Instantiate(Template::Find("RainWeather"), nullptr)->GetAllInChildren<Particles>();
        for (const Ref<Particles>& layer : layers) layer->Restart();
        for (int i = 0; i < 180; ++i) World::Step();
        double living = 0;
        for (const Ref<Particles>& layer : layers) living += double(layer->Living().size());
        return living;
    };
    // Compares the sum over all layers, with some room because the counts need not halve exactly.
    EXPECT_NEAR(drops(false) / drops(true), 0.5, 0.1);
}
