/*
 * Plays effects, music and the fire loop through SoundChannel components that Initialize adds to
 * its own object, so music calls need it done first. Effects take the first idle channel, and the
 * fire borrows one from the same pool. Music has a single channel, so an animated change runs in
 * sequence: a fade to silence, the new clip, a fade up. Fade serves music and fire as a routine,
 * with one handle for each, and switchingTo_ marks a change still under way, so that a repeated or
 * reversed request does not start it over.
 */
#include "app/audio/AudioController.h"

#include <algorithm>

#include "engine/core/Settings.h"
#include "engine/core/World.h"
#include "foundation/StoredSettings.h"
#include "profile/PlayerData.h"

namespace {
// What its clips are called: "DEPLOY_INFANTRY", "ATK_INFANTRY", "DIE_INFANTRY".
struct UnitSounds {
    SOLDIER_RACE race;
    SOLDIER_CLASS unit;
    // The part after the prefix, which need not match the class: a Gladiator's clips end in
    // INFANTRY.
    const char* name;
};
// The first row that matches is used, so a pair belongs here once. Titan has no row because
// PlayBasicSoundSoldier handles that race before the search.
constexpr UnitSounds UNIT_SOUNDS[] = {
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Swordman, "SWORDMAN"},
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Gunner, "GUNNER"},
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Giant, "GIANT"},
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Cavalry, "CAVALRY"},
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Priest, "WIZARD_SORCERESS"},
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Lancer, "LANCER"},
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Balloon, "BALLOON"},
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Gladiator, "INFANTRY"},
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Helicopter, "HELICOPTER"},
    {SOLDIER_RACE::Human, SOLDIER_CLASS::Bandit, "BANDIT"},
    {SOLDIER_RACE::Elf, SOLDIER_CLASS::Huntress, "HUNTRESS"},
    {SOLDIER_RACE::Elf, SOLDIER_CLASS::Centaurus, "CENTAUR"},
    {SOLDIER_RACE::Elf, SOLDIER_CLASS::Treant, "TREANT"},
    {SOLDIER_RACE::Elf, SOLDIER_CLASS::Druid, "DRUID"},
    {SOLDIER_RACE::Elf, SOLDIER_CLASS::TreantMinion, "TREANT_MINION"},
    {SOLDIER_RACE::Elf, SOLDIER_CLASS::Grove, "BUSH"},
    {SOLDIER_RACE::Elf, SOLDIER_CLASS::Angel, "GUARDIAN"},
    {SOLDIER_RACE::Orc, SOLDIER_CLASS::Beast, "BEAST"},
    {SOLDIER_RACE::Orc, SOLDIER_CLASS::Spearman, "AXE_THROWER"},
    {SOLDIER_RACE::Orc, SOLDIER_CLASS::Shaman, "SHAMAN"},
    {SOLDIER_RACE::Orc, SOLDIER_CLASS::Rider, "RIDER"},
    {SOLDIER_RACE::Orc, SOLDIER_CLASS::Axe, "AXE"},
    {SOLDIER_RACE::Orc, SOLDIER_CLASS::Horde, "GOBLINS"},
    {SOLDIER_RACE::Orc, SOLDIER_CLASS::WingsRider, "WIND_RIDER"},
    {SOLDIER_RACE::Orc, SOLDIER_CLASS::Bazooka, "BAZOOKA"},
    {SOLDIER_RACE::Undead, SOLDIER_CLASS::Skeleton, "SKELETON_ARMY"},
    {SOLDIER_RACE::Undead, SOLDIER_CLASS::Fletcher, "BONE_ARCHER"},
    {SOLDIER_RACE::Undead, SOLDIER_CLASS::Necromancer, "SUMMONER"},
    {SOLDIER_RACE::Undead, SOLDIER_CLASS::NecromancerMinion, "SUMMONER_MINION"},
    {SOLDIER_RACE::Undead, SOLDIER_CLASS::Dragon, "DARK_WINGS"},
    {SOLDIER_RACE::Undead, SOLDIER_CLASS::BombBat, "BOOM_BAT"},
    {SOLDIER_RACE::Undead, SOLDIER_CLASS::BombShip, "BOOM_SHIP"},
    {SOLDIER_RACE::Undead, SOLDIER_CLASS::BombShipMinion, "BOOM_SHIP_MINION"},
    {SOLDIER_RACE::Undead, SOLDIER_CLASS::Core, "CORE"},
    {SOLDIER_RACE::Undead, SOLDIER_CLASS::Void, "VOID"},
    {SOLDIER_RACE::Undead, SOLDIER_CLASS::Prism, "PRISM"},
    {SOLDIER_RACE::Spell, SOLDIER_CLASS::TheDeath, "THEDEATH"},
};

// Compares by name, not by address. Null equals nothing, not even another null, so a channel
// without a clip never counts as having the one asked for.
bool IsSame(const Clip* a, const Clip* b) {
    return a && b && a->Name() == b->Name();
}

}  // namespace

// Changes the volume alone; the callback comes one frame after the target was reached.
Routine AudioController::Fade(Source source, float target, float duration, Callback callback) {
    const Ref<SoundChannel> channel = source == Source::Music ? musicSource_ : fireLoopAudioSource_;
    co_await NextFrame{};
    if (duration > 0) {
        const float begin = channel->Volume(), change = target - begin;
        for (float t = 0; t < duration;) {
            t += World::DeltaTime();
            // Asked anew each frame: muting silences a running fade, and unmuting takes it up
            // where it would have been by then.
            const bool isMuted = source == Source::Music ? PlayerData::IsMusicMute() : PlayerData::IsSoundMute();
            // The cap makes the last step land on the target although t overshoots. From 0.5 to 0
            // in 1 second, t = 0.25 gives 0.375 and t = 1.02 gives 0.
            channel->SetVolume(isMuted ? 0 : begin + change * std::min(t / duration, 1.0f));
            co_await NextFrame{};
        }
    }
    if (callback) callback();
}

void AudioController::Describe(Fields& f) {
    f("MaxAudioTracks", MaxAudioTracks);
    f("ATK_DIE_SOUND_VOLUME", ATK_DIE_SOUND_VOLUME);
    f("MUSIC_VOLUME", MUSIC_VOLUME);
    // Set nowhere else in this class, which is why PlayIntroSound can work before Initialize has
    // added the other channels.
    f("oneTimeAudioSrc", oneTimeAudioSrc_);
    f.Operation("PlayButtonSound", [this] { PlayButtonSound(); });
}

void AudioController::Initialize() {
    musicSource_ = object().Add<SoundChannel>();
    musicSource_->SetLoop(true);
    for (int i = 0; i < MaxAudioTracks; ++i) audioSources_.push_back(object().Add<SoundChannel>());
    GameService::Initialize();
}

void AudioController::PlayIntroSound() {
    if (oneTimeAudioSrc_ && !oneTimeAudioSrc_->IsPlaying() && Settings::Int(PLAYER_PREF::IsMuteLogoSound, 0) == 0)
        oneTimeAudioSrc_->Play();
}

Ref<SoundChannel> AudioController::FreeChannel() const {
    const auto free = std::find_if(audioSources_.begin(), audioSources_.end(),
                                   [](const auto& channel) { return !channel->IsPlaying(); });
    return free == audioSources_.end() ? nullptr : *free;
}

void AudioController::PlaySound(const Clip* clip, float volume) {
    // Checked before a channel is sought, so that a muted sound is not reported as dropped.
    if (PlayerData::IsSoundMute()) return;
    const Ref<SoundChannel> channel = FreeChannel();
    if (!channel) return SoundDropped(clip);
    // Set at every play, as the channel may still have the volume of its last use, such as 0 after
    // the fire has faded out.
    channel->SetVolume(volume);
    channel->Play(clip);
}

void AudioController::PlayButtonSound() {
    PlaySound(AudioClipDefines::Instance->EFFECT_TAP_ON_BUTTON, 1);
}
void AudioController::PlayGainStarSound() {
    PlaySound(AudioClipDefines::Instance->EFFECT_STAR_GAIN, 1);
}
void AudioController::PlayUnlockSound() {
    const Clip* fanfare = AudioClipDefines::Instance->EFFECT_UNLOCK_NEW_UNIT;
    const auto plays = [&](const Ref<SoundChannel>& channel) {
        return channel->IsPlaying() && channel->GetClip() == fanfare;
    };
    if (std::ranges::none_of(audioSources_, plays)) PlaySound(fanfare, 1);
}
void AudioController::PlayRankUpSound() {
    PlaySound(AudioClipDefines::Instance->EFFECT_RANK_UP, 1);
}
void AudioController::PlayLogoStudioSound() {
    PlaySound(AudioClipDefines::Instance->EFFECT_LOGO_STUDIO, 1);
}

void AudioController::PlayBasicSoundSoldier(SOLDIER_RACE race, SOLDIER_CLASS unit, const SoldierSoundPicker& picker) {
    const AudioClipDefines& clips = *AudioClipDefines::Instance;
    // A Titan's clip names put the race first, as in TITAN_DEPLOY, so the prefixes below do not
    // fit them. The unit is not looked at.
    if (race == SOLDIER_RACE::Titan) return picker(clips.TITAN_DEPLOY, clips.TITAN_ATK, clips.DIE_TITAN);
    for (const UnitSounds& sounds : UNIT_SOUNDS)
        if (sounds.race == race && sounds.unit == unit) {
            // Human and Gladiator give DEPLOY_INFANTRY, ATK_INFANTRY and DIE_INFANTRY. All three
            // are looked up, whichever one the picker plays. Without a matching row the picker is
            // not called.
            const auto clip = [&](const char* event) { return Clip::Find(std::string(event) + sounds.name); };
            return picker(clip("DEPLOY_"), clip("ATK_"), clip("DIE_"));
        }
}

void AudioController::PlaySoldierDeploySound(SOLDIER_RACE race, SOLDIER_CLASS unit) {
    PlayBasicSoundSoldier(
        race, unit, [this](const Clip* deploy, const Clip*, const Clip*) { PlaySound(deploy, ATK_DIE_SOUND_VOLUME); });
}
void AudioController::PlaySoldierAtkSound(SOLDIER_RACE race, SOLDIER_CLASS unit) {
    PlayBasicSoundSoldier(race, unit,
                          [this](const Clip*, const Clip* atk, const Clip*) { PlaySound(atk, ATK_DIE_SOUND_VOLUME); });
}
void AudioController::PlaySoldierDieSound(SOLDIER_RACE race, SOLDIER_CLASS unit) {
    PlayBasicSoundSoldier(race, unit,
                          [this](const Clip*, const Clip*, const Clip* die) { PlaySound(die, ATK_DIE_SOUND_VOLUME); });
}

// Finds or keeps the fire's channel, then fades it to the loudness of the level: from silence to
// 0.5 for level 1, on to 1 for level 2. A repeated or lower level changes nothing.
void AudioController::PlayCastleBreakFireLoopSound(int level) {
    if (fireLoopLevel_ >= level) return;
    fireLoopLevel_ = level;
    if (!fireLoopAudioSource_) {
        fireLoopAudioSource_ = FreeChannel();
        if (fireLoopAudioSource_) {
            fireLoopAudioSource_->SetLoop(true);
            fireLoopAudioSource_->Play(AudioClipDefines::Instance->EFFECT_FIRE);
        }
    }
    // Two fades on one channel would overwrite each other's volume every frame.
    fireCoroutine_.Stop();
    if (!fireLoopAudioSource_) return;
    if (level == 1 || PlayerData::IsSoundMute()) fireLoopAudioSource_->SetVolume(0);
    if (PlayerData::IsSoundMute()) return;
    fireCoroutine_ = StartRoutine(*this, Fade(Source::Effect, level == 2 ? FIRE_LEVEL_2 : FIRE_LEVEL_1, 1, nullptr));
}

void AudioController::StopCastleBreakFireSound() {
    fireCoroutine_.Stop();
    if (!fireLoopAudioSource_) return;
    fireCoroutine_ = StartRoutine(*this, Fade(Source::Effect, 0, 1, [this] {
        // The channel goes back to the effects, where a loop left on would repeat the next sound
        // without end. This waits for the end of the fade, so a higher fire level within that
        // second can still stop the fade and keep the channel.
        fireLoopAudioSource_->SetLoop(false);
        fireLoopAudioSource_->Stop();
        fireLoopAudioSource_ = nullptr;
    }));
}

void AudioController::StopMusicFade() {
    musicCoroutine_.Stop();
    // The callback that would clear this does not run once the routine is stopped. Left set, it
    // would make GoesOnTo believe in a switch that has ended.
    switchingTo_ = nullptr;
}

void AudioController::FadeMusic(float volume, float duration, const Callback& callback) {
    musicCoroutine_ = StartRoutine(*this, Fade(Source::Music, volume, duration, callback));
}

// Battle music stands back behind the sounds of the units.
float AudioController::TargetVolume(const Clip* music) const {
    const AudioClipDefines& clips = *AudioClipDefines::Instance;
    const bool isBattle = IsSame(music, clips.BG_INGAME_LEVEL_1) || IsSame(music, clips.BG_INGAME_LEVEL_2) ||
                          IsSame(music, clips.BG_INGAME_LEVEL_3);
    // With MUSIC_VOLUME at 0.5 a battle piece plays at about 0.33.
    return isBattle ? MUSIC_VOLUME * 2 / 3 : MUSIC_VOLUME;
}

// Goes on unheard, ready for ChangeMusicVolume.
void AudioController::PlayMutedMusic(const Clip* clip) {
    // A fade left running could end in a callback that plays another clip over this one.
    StopMusicFade();
    musicSource_->SetVolume(0);
    musicSource_->Play(clip);
}

// Whether a switch is under way that this request can end: it leads to the clip, or away from it.
bool AudioController::GoesOnTo(const Clip* clip, float fadeInDuration) {
    if (switchingTo_ == nullptr) return false;
    if (IsSame(switchingTo_, clip)) return true;
    // Until the fade-out ends the channel still has the old clip. Asking for A while A gives way
    // to B turns the volume back up from where it stands; a third clip C gives false, and the
    // caller starts a new switch.
    if (!IsSame(musicSource_->GetClip(), clip) || !musicSource_->IsPlaying()) return false;
    StopMusicFade();
    switchingTo_ = clip;
    FadeMusic(TargetVolume(clip), fadeInDuration, [this] { switchingTo_ = nullptr; });
    return true;
}

void AudioController::SwitchMusic(const Clip* clip, bool isAnim, float fadeOutDuration, float fadeInDuration) {
    if (!isAnim) {
        musicSource_->SetVolume(TargetVolume(clip));
        musicSource_->Play(clip);
        return;
    }
    switchingTo_ = clip;
    FadeMusic(0, fadeOutDuration, [this, clip, fadeInDuration] {
        // Comes one frame after silence was reached, so the clip changes unheard. switchingTo_
        // stays set until the second fade has ended too.
        musicSource_->Play(clip);
        FadeMusic(TargetVolume(clip), fadeInDuration, [this] { switchingTo_ = nullptr; });
    });
}

void AudioController::PlayMusic(const Clip* clip, bool isAnim, float fadeOutDuration, float fadeInDuration) {
    if (PlayerData::IsMusicMute()) return PlayMutedMusic(clip);
    // Must come before StopMusicFade, which would wipe out the switch it asks about.
    if (GoesOnTo(clip, fadeInDuration)) return;
    StopMusicFade();
    // Goes on, but perhaps it was muted until now, or its fade has just been stopped.
    if (IsSame(musicSource_->GetClip(), clip)) return FadeMusic(TargetVolume(clip), fadeInDuration, nullptr);
    SwitchMusic(clip, isAnim, fadeOutDuration, fadeInDuration);
}

void AudioController::PlayMusicCheckDuplicate(const Clip* clip, bool isAnim, float fadeOutDuration,
                                              float fadeInDuration) {
    if (PlayerData::IsMusicMute()) return PlayMutedMusic(clip);
    // Unlike PlayMusic, this leaves a piece that is already on the channel alone, with its volume
    // and any fade of it.
    if (GoesOnTo(clip, fadeInDuration) || IsSame(musicSource_->GetClip(), clip)) return;
    StopMusicFade();
    SwitchMusic(clip, isAnim, fadeOutDuration, fadeInDuration);
}

void AudioController::PlayMusicFadeIn(const Clip* clip, float duration, const Callback& callback) {
    if (PlayerData::IsMusicMute()) return;
    StopMusicFade();
    musicSource_->SetVolume(0);
    musicSource_->Play(clip);
    FadeMusic(MUSIC_VOLUME, duration, callback);
}

void AudioController::FadeOutMusic(float duration, const Callback& callback) {
    StopMusicFade();
    // The clip is not stopped here but plays on at volume 0, unless the callback ends it.
    FadeMusic(0, duration, callback);
}

void AudioController::ChangeMusicVolume(float volume) {
    musicSource_->SetVolume(volume);
}

void AudioController::PlayInGameLevelMusic(int level) {
    if (audioInGameLevel_ >= level) return;
    audioInGameLevel_ = level;
    // Otherwise the pending switch would later put its own clip in place of this level's.
    if (switchingTo_) StopMusicFade();
    musicSource_->SetVolume(PlayerData::IsMusicMute() ? 0 : MUSIC_VOLUME);
    musicSource_->Play(GetInGameLevelAudioClip(level));
}

const Clip* AudioController::GetInGameLevelAudioClip(int castleLevel) const {
    const AudioClipDefines& clips = *AudioClipDefines::Instance;
    return castleLevel >= 3   ? clips.BG_INGAME_LEVEL_3
           : castleLevel == 2 ? clips.BG_INGAME_LEVEL_2
                              : clips.BG_INGAME_LEVEL_1;
}

void AudioController::ResetAudioInGame() {
    // Only the counters go back, so that level 1 can start again. The channels play on; the fire
    // needs StopCastleBreakFireSound.
    audioInGameLevel_ = 0;
    fireLoopLevel_ = 0;
}

REGISTER_COMPONENT(AudioController);
