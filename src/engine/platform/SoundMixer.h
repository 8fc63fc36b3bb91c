// Adds up everything that sounds. Runs on the device's own thread; what the game asks for reaches it as messages.
// What has several takes is also never quite as loud and as high as the last time. Music makes way for cues.
#pragma once

#include <memory>
#include <mutex>
#include <vector>

#include "engine/audio/SoundOutput.h"
#include "engine/core/Random.h"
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
    struct Voice {
        uint32_t channel;
        const Clip* clip;
        std::unique_ptr<SoundReader> reader;
        bool loop;
        float strength;        // beside the volume, by chance
        float volume, wanted;  // moves to what is wanted within one stretch: a jump would click
        size_t age = 0;        // in frames
        bool isEnding = false;
    };
    struct Message {
        enum Kind { Start, Stop, Volume, Loop } kind;
        uint32_t channel;
        float volume;
        bool loop;
        Voice voice;  // that starts
    };
    void Send(Message message);
    void Obey(Message& message);
    bool HasTwin(const Voice& voice) const;
    float MakeWay(size_t frames);

    std::mutex lock_;
    std::vector<Message> sent_, taken_;
    std::vector<Voice> voices_;
    std::vector<float> stretch_;
    float musicLevel_ = 1;
    Random chance_;  // its own: battles stay the same
};
