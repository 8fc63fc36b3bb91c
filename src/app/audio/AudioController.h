// Every sound of the game: effects on a few channels, one channel of music, the fire of a burning wall, and the sounds
// of each unit. The player's two switches are asked for at every request.
#pragma once

#include <functional>

#include "app/audio/AudioClipDefines.h"
#include "engine/audio/SoundChannel.h"
#include "engine/core/Event.h"
#include "engine/core/Routine.h"
#include "foundation/Enums.h"
#include "foundation/GameService.h"

class AudioController : public SingleService<AudioController> {
public:
    int MaxAudioTracks = 5;
    float ATK_DIE_SOUND_VOLUME = 0.5f;
    float MUSIC_VOLUME = 0.5f;
    static constexpr float FIRE_LEVEL_1 = 0.5f, FIRE_LEVEL_2 = 1;

    void Describe(Fields& f) override;
    void Initialize() override;

    void PlayIntroSound();  // needs neither Initialize nor a profile

    // On the first free channel; dropped when all are busy.
    void PlaySound(const Clip* clip, float volume);
    Event<const Clip*> SoundDropped;
    void PlayButtonSound();
    void PlayGainStarSound();
    void PlayRankUpSound();
    void PlayUnlockSound();  // never over itself: new cards may come one after another
    void PlayLogoStudioSound();

    // The pair decides, not the class alone; pairs that the game does not have are silent.
    void PlaySoldierDeploySound(SOLDIER_RACE race, SOLDIER_CLASS unit);
    void PlaySoldierAtkSound(SOLDIER_RACE race, SOLDIER_CLASS unit);
    void PlaySoldierDieSound(SOLDIER_RACE race, SOLDIER_CLASS unit);
    using SoldierSoundPicker = std::function<void(const Clip* deploy, const Clip* atk, const Clip* die)>;
    void PlayBasicSoundSoldier(SOLDIER_RACE race, SOLDIER_CLASS unit, const SoldierSoundPicker& picker);

    // The level only rises until ResetAudioInGame. The fire keeps one effect channel until it is stopped.
    void PlayCastleBreakFireLoopSound(int level);
    void StopCastleBreakFireSound();

    using Callback = std::function<void()>;
    // With isAnim the old music fades out before the new one fades in. Of several switches the last one wins.
    void PlayMusic(const Clip* clip, bool isAnim, float fadeOutDuration, float fadeInDuration);
    void PlayMusicCheckDuplicate(const Clip* clip, bool isAnim, float fadeOutDuration, float fadeInDuration);
    void PlayMusicFadeIn(const Clip* clip, float duration, const Callback& callback = nullptr);
    void FadeOutMusic(float duration, const Callback& callback = nullptr);
    void ChangeMusicVolume(float volume);
    float MusicVolume() const { return TargetVolume(musicSource_->GetClip()); }  // the piece's own

    void PlayInGameLevelMusic(int level);  // only upwards, until ResetAudioInGame
    const Clip* GetInGameLevelAudioClip(int castleLevel) const;
    void ResetAudioInGame();
    int AudioInGameLevel() const { return audioInGameLevel_; }

    const std::vector<Ref<SoundChannel>>& AudioSources() const { return audioSources_; }
    SoundChannel& MusicSource() const { return *musicSource_; }

private:
    enum class Source { Music, Effect };
    Routine Fade(Source source, float target, float duration, Callback callback);
    Ref<SoundChannel> FreeChannel() const;
    float TargetVolume(const Clip* music) const;
    void PlayMutedMusic(const Clip* clip);
    bool GoesOnTo(const Clip* clip, float fadeInDuration);
    void SwitchMusic(const Clip* clip, bool isAnim, float fadeOutDuration, float fadeInDuration);
    void StopMusicFade();
    void FadeMusic(float volume, float duration, const Callback& callback);

    Ref<SoundChannel> oneTimeAudioSrc_, musicSource_, fireLoopAudioSource_;
    std::vector<Ref<SoundChannel>> audioSources_;
    int audioInGameLevel_ = 0, fireLoopLevel_ = 0;
    RoutineHandle musicCoroutine_, fireCoroutine_;
    const Clip* switchingTo_ = nullptr;  // until the new music has reached its volume
};
