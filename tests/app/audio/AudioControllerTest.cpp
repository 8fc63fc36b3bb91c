/*
 * Plays sounds and music through the controller and checks channels, clip names and volumes
 * instead of listening. The fixture gives each test a new profile, which holds the mute switches,
 * then the clips and an initialized controller. Effects share a handful of channels, while music
 * has a source of its own. Time passes only when a test waits, so a fade can be examined halfway
 * and again after its end.
 */
#include "app/audio/AudioController.h"

#include <gtest/gtest.h>

#include "../../profile/FreshProfile.h"
#include "engine/core/World.h"

namespace {
struct AudioControllerTest : testing::Test {
    // Members are built in this order and destroyed in reverse, so the profile is there before the
    // controller and outlives it.
    FreshProfile player;
    Ref<AudioClipDefines> clips = Object::Create("clips")->Add<AudioClipDefines>();
    Ref<AudioController> audio = Object::Create("audio")->Add<AudioController>();

    void SetUp() override { audio->Initialize(); }
    void Wait(float seconds) {
        // Sixty steps make a second. Adding a half rounds to the nearest step, so 1.1 seconds give
        // 66 even if the float product falls just short.
        for (int i = 0; i < int(seconds * 60 + 0.5f); ++i) World::Step();
    }
    int Busy() const {
        int busy = 0;
        for (const auto& channel : audio->AudioSources()) busy += channel->IsPlaying();
        return busy;
    }
    std::string Music() const { return audio->MusicSource().GetClip()->Name(); }
    float Volume() const { return audio->MusicSource().Volume(); }
};
}  // namespace

TEST_F(AudioControllerTest, EveryClipIsThere) {
// The list applies this to each of its names, so a clip added there is checked here without
// further work.
#define CLIP(name) EXPECT_NE(clips->name, nullptr) << #name;
    AUDIO_CLIPS(CLIP)
#undef CLIP
}

TEST_F(AudioControllerTest, WhatFindsNoFreeChannelIsDropped) {
    std::vector<const Clip*> dropped;
    audio->SoundDropped.Add([&](const Clip* clip) { dropped.push_back(clip); });
    // One more than the five channels can take: the sixth is reported through SoundDropped and
    // does not cut off a sound that is playing.
    for (int i = 0; i < 6; ++i) audio->PlaySound(clips->EFFECT_DESTROY_TOWER, 1);
    EXPECT_EQ(Busy(), 5);
    EXPECT_EQ(dropped, std::vector{clips->EFFECT_DESTROY_TOWER});
    Wait(4);
    EXPECT_EQ(Busy(), 0);

    audio->PlayCastleBreakFireLoopSound(1);
    // The same four seconds ended the effects above, so only a looping sound is still busy.
    Wait(4);
    EXPECT_EQ(Busy(), 1) << "the fire keeps its channel";
    player->set_issoundmute(true);
    // Muted, a new effect must not take a second channel. The one still busy belongs to the fire.
    audio->PlaySound(clips->EFFECT_DESTROY_TOWER, 1);
    EXPECT_EQ(Busy(), 1);
}

TEST_F(AudioControllerTest, PairOfRaceAndClassDecides) {
    struct Case {
        SOLDIER_RACE race;
        SOLDIER_CLASS unit;
        const char* deploy;  // null: silent
    };
    // Human and Spell each appear with and without a sound, so a lookup by race alone would fail.
    const Case CASES[] = {{SOLDIER_RACE::Human, SOLDIER_CLASS::Gladiator, "DEPLOY_INFANTRY"},
                          {SOLDIER_RACE::Titan, SOLDIER_CLASS::Emberhorn, "TITAN_DEPLOY"},
                          {SOLDIER_RACE::Spell, SOLDIER_CLASS::TheDeath, "DEPLOY_THEDEATH"},
                          {SOLDIER_RACE::Human, SOLDIER_CLASS::Huntress, nullptr},
                          {SOLDIER_RACE::Spell, SOLDIER_CLASS::CannonBall, nullptr}};
    for (const Case& c : CASES) {
        const Clip* deploy = nullptr;
        audio->PlayBasicSoundSoldier(c.race, c.unit,
                                     [&](const Clip* clip, const Clip*, const Clip*) { deploy = clip; });
        // This comparison accepts null: two nulls are equal, and null differs from any name.
        EXPECT_STREQ(deploy ? deploy->Name().c_str() : nullptr, c.deploy);
    }
}

TEST_F(AudioControllerTest, FireOnlyGrowsAndGivesItsChannelBack) {
    // Nothing else plays, so the fire is expected on the first channel.
    const SoundChannel& fire = *audio->AudioSources()[0];
    audio->PlayCastleBreakFireLoopSound(1);
    EXPECT_EQ(fire.Volume(), 0);
    Wait(0.5f);
    const float reached = fire.Volume();
    EXPECT_NEAR(reached, 0.25f, 0.02f);
    // Neither call may make the volume jump, and the later, lower one must not take back the
    // higher: the fire still reaches full volume below.
    audio->PlayCastleBreakFireLoopSound(2);
    audio->PlayCastleBreakFireLoopSound(1);
    EXPECT_EQ(fire.Volume(), reached);
    Wait(1.1f);
    EXPECT_EQ(fire.Volume(), 1);
    audio->StopCastleBreakFireSound();
    Wait(1.1f);
    EXPECT_FALSE(fire.IsPlaying());
    // A channel left looping would repeat the next effect played on it.
    EXPECT_FALSE(fire.Loops());
}

TEST_F(AudioControllerTest, BattleMusicStandsBack) {
    audio->PlayMusic(clips->BG_INGAME_MAIN_MENU, false, 0, 0);
    EXPECT_EQ(Volume(), 0.5f);
    audio->PlayMusic(clips->BG_INGAME_LEVEL_1, false, 0, 0);
    // A third has no exact float, hence the tolerant comparison; a half is exact.
    EXPECT_FLOAT_EQ(Volume(), 1 / 3.0f);
    audio->PlayInGameLevelMusic(2);
    EXPECT_EQ(Volume(), 0.5f);
    // The number is not the clip's number: 1 gives BG_INGAME_LEVEL_2 here, while 3 gives
    // BG_INGAME_LEVEL_3 in the next test.
    audio->PlayInGameLevelMusic(1);
    EXPECT_EQ(Music(), "BG_INGAME_LEVEL_2");
}

TEST_F(AudioControllerTest, LastOfSeveralSwitchesWins) {
    const Clip *menu = clips->BG_INGAME_MAIN_MENU, *loading = clips->BG_INGAME_LOADING,
               *battle = clips->BG_INGAME_LEVEL_1;
    audio->PlayMusic(menu, false, 0, 0);

    audio->PlayMusic(loading, true, 1, 1);
    Wait(0.5f);
    audio->PlayMusic(menu, true, 1, 1);  // back, while it still fades out
    // Longer than a second of fading out and a second of fading in together, so what is read
    // afterwards is final.
    Wait(3);
    EXPECT_EQ(Music(), menu->Name());
    EXPECT_EQ(Volume(), 0.5f);

    audio->PlayMusic(loading, true, 1, 1);
    Wait(0.5f);
    audio->PlayMusic(battle, true, 1, 1);
    // Asking again for the music that is already due must not disturb the switch under way.
    audio->PlayMusic(battle, true, 1, 1);
    Wait(3);
    EXPECT_EQ(Music(), battle->Name());
    EXPECT_FLOAT_EQ(Volume(), 1 / 3.0f);

    audio->PlayMusic(loading, true, 1, 1);
    Wait(0.5f);
    // Level music comes in by another method, yet it too must replace the switch to the loading
    // music that is still pending.
    audio->PlayInGameLevelMusic(3);
    Wait(3);
    EXPECT_EQ(Music(), "BG_INGAME_LEVEL_3");
    EXPECT_EQ(Volume(), 0.5f);
}

TEST_F(AudioControllerTest, OldMusicFadesOutBeforeABattle) {
    audio->PlayMusic(clips->BG_INGAME_LOADING, false, 0, 0);
    audio->PlayMusicCheckDuplicate(clips->BG_INGAME_LEVEL_1, true, 1, 1);
    Wait(0.5f);
    EXPECT_EQ(Music(), "BG_INGAME_LOADING");
    EXPECT_TRUE(audio->MusicSource().IsPlaying());
    // Halfway through one second of fading out, the old music is at half of its 0.5. The new clip
    // and its own volume come only after that.
    EXPECT_NEAR(Volume(), 0.25f, 0.02f);
    Wait(2);
    EXPECT_EQ(Music(), "BG_INGAME_LEVEL_1");
    EXPECT_FLOAT_EQ(Volume(), 1 / 3.0f);
}

TEST_F(AudioControllerTest, MutedMusicGoesOnUnheard) {
    player->set_ismusicmute(true);
    audio->PlayMusic(clips->BG_INGAME_MAIN_MENU, true, 1, 1);
    Wait(3);
    EXPECT_TRUE(audio->MusicSource().IsPlaying());
    EXPECT_EQ(Volume(), 0);
    // Sets the volume as given, not scaled to the 0.5 that the menu music otherwise has.
    audio->ChangeMusicVolume(1);
    EXPECT_EQ(Volume(), 1);
}

TEST_F(AudioControllerTest, TheSameMusicComesBackToItsOwnVolume) {
    const Clip *menu = clips->BG_INGAME_MAIN_MENU, *loading = clips->BG_INGAME_LOADING;
    player->set_ismusicmute(true);
    audio->PlayMusic(menu, false, 0.2f, 0.25f);
    player->set_ismusicmute(false);  // another kingdom was taken over, with a switch of its own
    // The clip is already playing, at volume zero, so the request must restore the volume and not
    // be passed over as a repeat.
    audio->PlayMusic(menu, false, 0.2f, 0.25f);
    Wait(0.5f);
    EXPECT_EQ(Volume(), 0.5f);

    audio->PlayMusicFadeIn(loading, 3);
    Wait(0.2f);
    // Had the slow fade of 3 seconds gone on, the volume would still be below 0.5 when it is read.
    audio->PlayMusic(loading, false, 0.01f, 0.2f);  // ends that fade
    Wait(0.5f);
    EXPECT_EQ(Volume(), 0.5f);
}

TEST_F(AudioControllerTest, MutingHoldsThroughAFade) {
    audio->PlayMusic(clips->BG_INGAME_MAIN_MENU, true, 2, 0.25f);
    Wait(1);
    player->set_ismusicmute(true);
    // Arrives while the fade is still running. The wait outlasts it, so a fade that kept writing
    // its own volume would be noticed.
    audio->ChangeMusicVolume(0);
    Wait(3);
    EXPECT_EQ(Volume(), 0);
}
