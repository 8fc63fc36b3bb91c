/*
 * Turns the game's calls into queued messages and mixes the living voices into one stereo block.
 * Start, Stop, SetVolume and SetLoop only append to sent_ under lock_; Render takes the queue
 * over, obeys it in order and then adds up the voices. So voices_, stretch_ and musicLevel_ belong
 * to whoever runs Render and are used without the lock, while chance_ and the opening of readers
 * stay on the side of the game.
 */
#include "engine/platform/SoundMixer.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/audio/Clip.h"
#include "engine/audio/SoftCeiling.h"

void SoundMixer::Start(uint32_t channel, const Clip& clip, uint32_t take, bool loop, float volume) {
    constexpr float DECIBELS = 1.5f, SPEED = 0.03f;
    const bool varies = clip.Header().takes > 1;
    // Decibels become a factor: +1.5 gives 10^0.075, about 1.19, and -1.5 about 0.84.
    const float strength = varies ? std::pow(10.0f, chance_.Real(-DECIBELS, DECIBELS) / 20) : 1;
    const float speed = varies ? 1 + chance_.Real(-SPEED, SPEED) : 1;
    // The reader is opened before the lock is taken, so Render doesn't wait for it. Without a
    // reader no message is sent.
    if (auto reader = SoundReader::Open(clip, take, double(speed)))
        Send({Message::Start,
              channel,
              volume,
              loop,
              {channel, &clip, std::move(reader), loop, strength, volume, volume}});
}
void SoundMixer::Stop(uint32_t channel) {
    Send({Message::Stop, channel, 0, false, {}});
}
void SoundMixer::SetVolume(uint32_t channel, float volume) {
    Send({Message::Volume, channel, volume, false, {}});
}
void SoundMixer::SetLoop(uint32_t channel, bool loop) {
    Send({Message::Loop, channel, 0, loop, {}});
}

void SoundMixer::Send(Message message) {
    const std::lock_guard guard(lock_);
    sent_.push_back(std::move(message));
}

// The same sound that has only just begun: both together would be one sound, too loud.
bool SoundMixer::HasTwin(const Voice& voice) const {
    // 1984 frames. Age grows by whole blocks, so with blocks of 512 a voice still counts after
    // three of them (1536) but not after four (2048).
    constexpr size_t JUST_NOW = RATE * 45 / 1000;
    return !voice.loop && std::ranges::any_of(voices_, [&](const Voice& other) {
        return other.clip == voice.clip && !other.isEnding && other.age < JUST_NOW;
    });
}

void SoundMixer::Obey(Message& message) {
    if (message.kind == Message::Start) {
        if (!HasTwin(message.voice)) voices_.push_back(std::move(message.voice));
        return;
    }
    for (Voice& voice : voices_) {
        // A voice that is ending no longer listens, or a later volume would undo its fade.
        if (voice.channel != message.channel || voice.isEnding) continue;
        if (message.kind == Message::Loop) {
            voice.loop = message.loop;
        } else {
            // Stop carries volume 0, so the voice fades out over the coming block and is removed
            // after it.
            voice.wanted = message.volume;
            voice.isEnding = message.kind == Message::Stop;
        }
    }
}

// Half as loud within 50 ms, and back over 600 ms.
float SoundMixer::MakeWay(size_t frames) {
    // Steps per frame. A block of 512 frames lowers the music by about 0.116 and raises it by
    // about 0.0097.
    constexpr float LOW = 0.5f, DOWN = (1 - LOW) / (0.05f * RATE), UP = (1 - LOW) / (0.6f * RATE);
    const bool hasCue =
        std::ranges::any_of(voices_, [](const Voice& voice) { return voice.clip->Header().isCue && !voice.isEnding; });
    return hasCue ? std::max(LOW, musicLevel_ - DOWN * float(frames))
                  : std::min(1.0f, musicLevel_ + UP * float(frames));
}

void SoundMixer::Render(float* out, size_t frames) {
    {
        const std::lock_guard guard(lock_);
        // Swapping keeps the lock short, and the two vectors hand their memory back and forth.
        taken_.swap(sent_);
    }
    for (Message& message : taken_) Obey(message);
    taken_.clear();

    std::fill_n(out, 2 * frames, 0.0f);
    stretch_.resize(2 * frames);
    // MakeWay still sees the old level. The old and the new one are the two ends of this block's
    // ramp for music.
    const float levelBefore = std::exchange(musicLevel_, MakeWay(frames));
    std::erase_if(voices_, [&](Voice& voice) {
        const size_t read = voice.reader->Read(stretch_.data(), frames, voice.loop);
        const bool isMusic = voice.clip->IsMusic();
        // The ramp stops one step before its end, and the next block starts exactly there. From 1
        // to 0 in 512 frames the last factor is 1/512.
        const float from = voice.volume * voice.strength * (isMusic ? levelBefore : 1),
                    to = voice.wanted * voice.strength * (isMusic ? musicLevel_ : 1),
                    step = (to - from) / float(frames);
        for (size_t i = 0; i < read; ++i) {
            const float volume = from + step * float(i);
            out[2 * i] += volume * stretch_[2 * i];
            out[2 * i + 1] += volume * stretch_[2 * i + 1];
        }
        voice.volume = voice.wanted;
        voice.age += frames;
        // A short read removes a looping voice too: its reader could not go on.
        return voice.isEnding || read < frames;
    });
    for (size_t i = 0; i < 2 * frames; ++i) out[i] = SoftCeiling(out[i]);
}
