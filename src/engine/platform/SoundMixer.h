// Adds up everything that sounds. Runs on the device's own thread; what the game asks for reaches it as messages.
#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "engine/audio/SoundOutput.h"
#include "engine/platform/SoundReader.h"

class SoundMixer : public SoundOutput {
public:
    static constexpr int RATE = 44100;

    void Start(uint32_t channel, const Clip& clip, uint32_t take, bool loop, float volume) override;
    void Stop(uint32_t channel) override;
    void SetVolume(uint32_t channel, float volume) override;
    void SetLoop(uint32_t channel, bool loop) override;

    // The next stretch: left and right in turn.
    void Render(float* out, size_t frames);

private:
    struct Message {
        enum Kind { Start, Stop, Volume, Loop } kind;
        uint32_t channel;
        float volume;
        bool loop;
        std::unique_ptr<SoundReader> reader;
    };
    struct Voice {
        uint32_t channel;
        std::unique_ptr<SoundReader> reader;
        bool loop;
        float volume, wanted;  // moves to what is wanted within one stretch: a jump would click
        bool isEnding = false;
    };
    void Send(Message message);
    void Obey(Message& message);

    std::mutex lock_;
    std::vector<Message> sent_, taken_;
    std::vector<Voice> voices_;
    std::vector<float> stretch_;
};
