// Where channels are heard. Without one (no device, no window) they keep their time all the same.
#pragma once

#include <cstdint>

class Clip;

class SoundOutput {
public:
    virtual ~SoundOutput() = default;
    virtual void Start(uint32_t channel, const Clip& clip, uint32_t take, bool loop, float volume) = 0;
    virtual void Stop(uint32_t channel) = 0;
    virtual void SetVolume(uint32_t channel, float volume) = 0;
    virtual void SetLoop(uint32_t channel, bool loop) = 0;

    static inline SoundOutput* current = nullptr;
};
