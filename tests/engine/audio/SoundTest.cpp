/*
 * Plays clips through channels and mixers and judges the result by play state, by the takes asked
 * for or by the energy of the rendered samples. A channel sends its sound to SoundOutput::current,
 * which a test points at a mixer or a recorder of its own; with none set, the channel keeps time
 * by World::Step alone. A mixer moves on only when it is rendered, so the order and length of the
 * Render calls are the clock of these tests. The last test drives the real device code with SDL's
 * dummy driver.
 */
#include <SDL.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/audio/SoundChannel.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/platform/SoundDevice.h"
#include "engine/platform/SoundMixer.h"

namespace {
struct SoundTest : testing::Test {
    void TearDown() override {
        // The output is often a local of the test body and is gone by now, so the pointer is
        // cleared before World::Clear ends the channels.
        SoundOutput::current = nullptr;
        World::Clear();
    }
    Ref<SoundChannel> channel = Object::Create("speaker")->Add<SoundChannel>();
};

// The mean square, so pieces of different length compare, and half the amplitude gives a quarter
// of the power. The list must not be empty.
double Power(const std::vector<float>& x) {
    double sum = 0;
    for (const float v : x) sum += double(v) * v;
    return sum / double(x.size());
}

// Samples are stereo pairs: a block of 512 frames takes 1024 floats. The length is rounded up to
// whole blocks, and zero seconds gives an empty list without touching the mixer.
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
    // Rounded down: a clip of 10.4 frames gives 10, so it still plays after 10 steps and has ended
    // after 11.
    const int frames = int(clip->Seconds() / FRAME_SECONDS);
    for (int i = 0; i < frames; ++i) World::Step();
    EXPECT_TRUE(channel->IsPlaying());
    World::Step();
    EXPECT_FALSE(channel->IsPlaying());

    channel->SetLoop(true);
    channel->Play();
    for (int i = 0; i < 2 * frames; ++i) World::Step();
    EXPECT_TRUE(channel->IsPlaying());
    // The round under way is played out, which takes at most frames + 1 steps wherever in the clip
    // it stands.
    channel->SetLoop(false);
    for (int i = 0; i <= frames; ++i) World::Step();
    EXPECT_FALSE(channel->IsPlaying()) << "ends with its round";

    channel->Play(nullptr);
    EXPECT_FALSE(channel->IsPlaying());
}

TEST_F(SoundTest, UnknownClipIsSaidOnceAndSilent) {
    int lines = 0;
    const Log::SinkGuard sink([&](LogLevel, std::string_view) { ++lines; });
    // Three lookups of the same missing name must give one log line between them.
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
    // The extra second leaves room for the stretch that is compared after the jump.
    const std::vector<float> x = Render(mixer, float(header.loopStart + header.loopLength) / float(header.rate) + 1);

    // What leads up to the jump and what follows it are what was heard round the same place one round earlier.
    const auto around = [&](size_t frame) {
        // Takes 200 frames before the place and 10000 after it. Clip frames serve as output frames
        // here, so the clip's rate must be the mixer's, and loopStart must be at least 200.
        return std::vector<float>(x.begin() + long(2 * frame) - 400, x.begin() + long(2 * frame) + 20000);
    };
    const std::vector<float> before = around(header.loopStart), jump = around(header.loopStart + header.loopLength);
    std::vector<float> difference(jump.size());
    for (size_t i = 0; i < jump.size(); ++i) difference[i] = jump[i] - before[i];
    // The first 800 floats are the 200 frames on either side of the jump, where a click would
    // show. They get a looser limit than the whole stretch, over which a short fault would be
    // averaged away.
    EXPECT_LT(Power({difference.begin(), difference.begin() + 800}), 0.01 * Power(before));
    EXPECT_LT(Power(difference), 0.001 * Power(before));
}

TEST_F(SoundTest, SameBlowNeverSoundsTheSameTwice) {
    struct Notes : SoundOutput {
        std::vector<uint32_t> takes;
        void Start(uint32_t, const Clip&, uint32_t take, bool, float) override { takes.push_back(take); }
        void Stop(uint32_t) override {}
        void SetVolume(uint32_t, float) override {}
        void SetLoop(uint32_t, bool) override {}
    } notes;
    SoundOutput::current = &notes;
    const Clip* blow = Clip::Find("ATK_SWORDMAN");
    for (int i = 0; i < 24; ++i) channel->Play(blow);
    const auto& takes = notes.takes;
    EXPECT_EQ(std::ranges::adjacent_find(takes), takes.end());
    // If the takes came round in a cycle of this length, the list shifted by it would match
    // itself. Up to 12, at least 12 of the 24 takes are compared; a cycle of 1 is ruled out by the
    // check before.
    for (long round = 2; round <= 12; ++round)
        EXPECT_FALSE(std::equal(takes.begin() + round, takes.end(), takes.begin())) << "a fixed order of " << round;

    SoundMixer mixer;
    std::vector<std::vector<float>> blows;
    for (int i = 0; i < 2; ++i) {
        // Both starts ask for take 0, so the choice of take cannot be what makes them differ.
        mixer.Start(1, *blow, 0, false, 1);
        blows.push_back(Render(mixer, 1));
    }
    EXPECT_NE(blows[0], blows[1]) << "the same take";
}

TEST_F(SoundTest, EqualSoundsOfOneMomentAreOne) {
    const Clip& fall = *Clip::Find("EFFECT_DESTROY_TOWER");
    const auto energyOf = [&](int times, float secondsBetween) {
        SoundMixer mixer;
        // Energy is summed and not averaged, because the runs differ in length and silence at the
        // end must not count.
        double energy = 0;
        const auto hear = [&](float seconds) {
            for (const float v : Render(mixer, seconds)) energy += double(v) * v;
        };
        for (int i = 0; i < times; ++i) {
            mixer.Start(uint32_t(i), fall, 0, false, 0.2f);
            // With 0 seconds nothing is rendered, so all the starts fall on the same moment of the
            // mixer.
            hear(secondsBetween);
        }
        hear(2);
        return energy;
    };
    const double one = energyOf(1, 0);
    EXPECT_DOUBLE_EQ(energyOf(3, 0), one);
    EXPECT_GT(energyOf(3, 0.06f), 1.5 * one);
}

TEST_F(SoundTest, MusicMakesWayForACue) {
    const Clip &music = *Clip::Find("BG_INGAME_LEVEL_1"), &cue = *Clip::Find("EFFECT_UPGRADE");
    SoundMixer plain, pushed;
    for (SoundMixer* mixer : {&plain, &pushed}) mixer->Start(1, music, 0, true, 0.5f);
    // Both mixers are rendered for the same time, so the music's own ups and downs cancel out of
    // the ratio. Each call moves both on, even where its result is not used.
    const auto share = [&](float seconds) { return Power(Render(pushed, seconds)) / Power(Render(plain, seconds)); };
    EXPECT_DOUBLE_EQ(share(1), 1);
    // At volume 0 the cue adds nothing itself; only its effect on the music can change the ratio.
    pushed.Start(2, cue, 0, false, 0);
    share(0.06f);
    EXPECT_NEAR(share(1), 0.25, 0.01) << "half as loud";
    // With the 1.06 s already rendered, this goes just past the end of the cue. The cue must be
    // longer than a second.
    share(cue.Seconds() - 1);
    EXPECT_LT(share(0.1f), 0.6) << "comes back slowly";
    share(0.7f);
    EXPECT_NEAR(share(1), 1, 0.001);
}

TEST_F(SoundTest, CrowdStaysBelowFullScaleAndStopsWithoutAClick) {
    SoundMixer mixer;
    SoundOutput::current = &mixer;
    std::vector<Ref<SoundChannel>> crowd;
    for (const char* name : {"TITAN_ROAR", "TITAN_DEPLOY", "TITAN_ATK", "TITAN_ON_GROUND", "TITAN_FALL", "TITAN_APPEAR",
                             "DIE_TITAN", "EFFECT_DESTROY_TOWER", "EFFECT_BOMB_BALLOON", "EFFECT_UPGRADE"}) {
        crowd.push_back(channel->object().Add<SoundChannel>());
        crowd.back()->Play(Clip::Find(name));
    }
    std::vector<float> x = Render(mixer, 0.3f);
    // Shows that the crowd is loud enough for the limit on the peaks to mean something.
    EXPECT_GT(Power(x), 0.05);
    for (const float v : x) ASSERT_LE(std::abs(v), 0.89f);

    for (const auto& one : crowd) one->Stop();
    x = Render(mixer, 0.1f);
    // The fade must fit into the first block of 512 frames; after it the silence is exact. Sample
    // 1022 belongs to the last frame of that block and must be near zero already, or the cut would
    // click.
    EXPECT_EQ(Power({x.begin() + 1024, x.end()}), 0);
    EXPECT_LT(std::abs(x[1022]), 0.05f);
}

TEST_F(SoundTest, ALoudspeakerThatComesLaterIsHeardAndRestsWithTheGame) {
    const Log::SinkGuard quiet([](LogLevel, std::string_view) {});
    ::setenv("SDL_AUDIODRIVER", "none of this name", 1);
    // Events are started first, so that a failed attempt to open audio can be seen to leave them
    // running.
    SDL_InitSubSystem(SDL_INIT_EVENTS);
    SoundDevice::Open();
    EXPECT_NE(SDL_WasInit(SDL_INIT_EVENTS), 0u) << "touches still come in";
    SDL_QuitSubSystem(SDL_INIT_EVENTS);
    EXPECT_EQ(SDL_GetCurrentAudioDriver(), nullptr);
    channel->Play(Clip::Find("BG_INGAME_LEVEL_3"));
    EXPECT_TRUE(channel->IsPlaying());
    ::setenv("SDL_AUDIODRIVER", "dummy", 1);
    // Six seconds of passes give the device time to try again, now that a driver can be found.
    // After a pause, by contrast, it must be back without any pass.
    for (int tenth = 0; tenth < 60; ++tenth) SoundDevice::Pass(0.1);
    EXPECT_STREQ(SDL_GetCurrentAudioDriver(), "dummy");
    SoundDevice::Pause(true);
    EXPECT_EQ(SDL_GetCurrentAudioDriver(), nullptr);
    SoundDevice::Pause(false);
    EXPECT_STREQ(SDL_GetCurrentAudioDriver(), "dummy");
    SoundDevice::Close();
    ::unsetenv("SDL_AUDIODRIVER");
}
