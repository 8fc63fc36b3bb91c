#include <gtest/gtest.h>

#include <cmath>

#include "engine/audio/SoundChannel.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/platform/SoundDevice.h"
#include "engine/platform/SoundMixer.h"

namespace {
struct SoundTest : testing::Test {
    void TearDown() override {
        SoundOutput::current = nullptr;
        World::Clear();
    }
    Ref<SoundChannel> channel = Object::Create("speaker")->Add<SoundChannel>();
};

double Power(const std::vector<float>& x) {
    double sum = 0;
    for (const float v : x) sum += double(v) * v;
    return sum / double(x.size());
}

std::vector<float> Render(SoundMixer& mixer, float seconds) {
    std::vector<float> out;
    for (int left = int(seconds * SoundMixer::RATE); left > 0; left -= 512) {
        out.resize(out.size() + 1024);
        mixer.Render(&out[out.size() - 1024], 512);
    }
    return out;
}
}  // namespace

TEST_F(SoundTest, ChannelKeepsTheTimeOfItsClipWithoutADevice) {
    const Clip* clip = Clip::Find("EFFECT_DESTROY_TOWER");
    ASSERT_NE(clip, nullptr);
    channel->Play(clip);
    const int frames = int(clip->Seconds() / FRAME_SECONDS);
    for (int i = 0; i < frames; ++i) World::Step();
    EXPECT_TRUE(channel->IsPlaying());
    World::Step();
    EXPECT_FALSE(channel->IsPlaying());

    channel->SetLoop(true);
    channel->Play();
    for (int i = 0; i < 2 * frames; ++i) World::Step();
    EXPECT_TRUE(channel->IsPlaying());
    channel->SetLoop(false);
    for (int i = 0; i <= frames; ++i) World::Step();
    EXPECT_FALSE(channel->IsPlaying()) << "ends with its round";

    channel->Play(nullptr);
    EXPECT_FALSE(channel->IsPlaying());
}

TEST_F(SoundTest, UnknownClipIsSaidOnceAndSilent) {
    int lines = 0;
    const Log::SinkGuard sink([&](LogLevel, std::string_view) { ++lines; });
    for (int i = 0; i < 3; ++i) channel->Play(Clip::Find("YODEL"));
    EXPECT_FALSE(channel->IsPlaying());
    EXPECT_EQ(lines, 1);
}

TEST_F(SoundTest, MusicRepeatsWithoutAGap) {
    SoundMixer mixer;
    SoundOutput::current = &mixer;
    const Clip* music = Clip::Find("BG_INGAME_LOADING");
    ASSERT_NE(music, nullptr);
    const ClipHeader& header = music->Header();
    channel->SetLoop(true);
    channel->Play(music);
    const std::vector<float> x = Render(mixer, float(header.loopStart + header.loopLength) / float(header.rate) + 1);

    // What leads up to the jump and what follows it are what was heard round the same place one round earlier.
    const auto around = [&](size_t frame) {
        return std::vector<float>(x.begin() + long(2 * frame) - 400, x.begin() + long(2 * frame) + 20000);
    };
    const std::vector<float> before = around(header.loopStart), jump = around(header.loopStart + header.loopLength);
    std::vector<float> difference(jump.size());
    for (size_t i = 0; i < jump.size(); ++i) difference[i] = jump[i] - before[i];
    EXPECT_LT(Power({difference.begin(), difference.begin() + 800}), 0.01 * Power(before));
    EXPECT_LT(Power(difference), 0.001 * Power(before));
}

TEST_F(SoundTest, SameBlowSoundsDifferentNextTime) {
    SoundMixer mixer;
    SoundOutput::current = &mixer;
    std::vector<std::vector<float>> blows;
    for (int i = 0; i < 4; ++i) {
        channel->Play(Clip::Find("ATK_SWORDMAN"));
        blows.push_back(Render(mixer, 1));
    }
    EXPECT_NE(blows[0], blows[1]);
    EXPECT_NE(blows[1], blows[2]);
    EXPECT_EQ(blows[0], blows[3]);
}

TEST_F(SoundTest, CrowdStaysBelowFullScaleAndStopsWithoutAClick) {
    SoundMixer mixer;
    SoundOutput::current = &mixer;
    std::vector<Ref<SoundChannel>> crowd;
    for (int i = 0; i < 20; ++i) {
        crowd.push_back(channel->object().Add<SoundChannel>());
        crowd.back()->Play(Clip::Find("TITAN_ROAR"));
    }
    std::vector<float> x = Render(mixer, 0.3f);
    EXPECT_GT(Power(x), 0.05);
    for (const float v : x) ASSERT_LE(std::abs(v), 0.89f);

    for (const auto& one : crowd) one->Stop();
    x = Render(mixer, 0.1f);
    EXPECT_EQ(Power({x.begin() + 1024, x.end()}), 0);
    EXPECT_LT(std::abs(x[1022]), 0.05f);
}

TEST_F(SoundTest, MachineWithoutASoundDeviceStaysSilent) {
    const Log::SinkGuard quiet([](LogLevel, std::string_view) {});
    for (const auto& [driver, isHeard] : {std::pair{"none of this name", false}, {"dummy", true}}) {
        ::setenv("SDL_AUDIODRIVER", driver, 1);
        SoundDevice::Open();
        EXPECT_EQ(SoundOutput::current != nullptr, isHeard) << driver;
        channel->Play(Clip::Find("BG_INGAME_LEVEL_3"));
        EXPECT_TRUE(channel->IsPlaying());
        SoundDevice::Close();
    }
    ::unsetenv("SDL_AUDIODRIVER");
}
