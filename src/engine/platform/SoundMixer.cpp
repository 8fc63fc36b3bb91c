#include "engine/platform/SoundMixer.h"

#include <algorithm>

#include "engine/audio/SoftCeiling.h"

void SoundMixer::Start(uint32_t channel, const Clip& clip, uint32_t take, bool loop, float volume) {
    if (auto reader = SoundReader::Open(clip, take)) Send({Message::Start, channel, volume, loop, std::move(reader)});
}
void SoundMixer::Stop(uint32_t channel) {
    Send({Message::Stop, channel, 0, false, nullptr});
}
void SoundMixer::SetVolume(uint32_t channel, float volume) {
    Send({Message::Volume, channel, volume, false, nullptr});
}
void SoundMixer::SetLoop(uint32_t channel, bool loop) {
    Send({Message::Loop, channel, 0, loop, nullptr});
}

void SoundMixer::Send(Message message) {
    const std::lock_guard guard(lock_);
    sent_.push_back(std::move(message));
}

void SoundMixer::Obey(Message& message) {
    if (message.kind == Message::Start) {
        voices_.push_back({message.channel, std::move(message.reader), message.loop, message.volume, message.volume});
        return;
    }
    for (Voice& voice : voices_) {
        if (voice.channel != message.channel || voice.isEnding) continue;
        if (message.kind == Message::Loop) {
            voice.loop = message.loop;
        } else {
            voice.wanted = message.volume;
            voice.isEnding = message.kind == Message::Stop;
        }
    }
}

void SoundMixer::Render(float* out, size_t frames) {
    {
        const std::lock_guard guard(lock_);
        taken_.swap(sent_);
    }
    for (Message& message : taken_) Obey(message);
    taken_.clear();

    std::fill_n(out, 2 * frames, 0.0f);
    stretch_.resize(2 * frames);
    std::erase_if(voices_, [&](Voice& voice) {
        const size_t read = voice.reader->Read(stretch_.data(), frames, voice.loop);
        const float step = (voice.wanted - voice.volume) / float(frames);
        for (size_t i = 0; i < read; ++i) {
            const float volume = voice.volume + step * float(i);
            out[2 * i] += volume * stretch_[2 * i];
            out[2 * i + 1] += volume * stretch_[2 * i + 1];
        }
        voice.volume = voice.wanted;
        return voice.isEnding || read < frames;
    });
    for (size_t i = 0; i < 2 * frames; ++i) out[i] = SoftCeiling(out[i]);
}
