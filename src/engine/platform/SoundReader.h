// Reads a clip from its beginning, as left and right in turn.
#pragma once

#include <cstddef>
#include <cstdint>
#include <memory>

class Clip;

class SoundReader {
public:
    // Null when the file is broken. Music has one speed.
    static std::unique_ptr<SoundReader> Open(const Clip& clip, uint32_t take, double speed = 1);
    virtual ~SoundReader() = default;
    // Fewer frames than asked for mean that the clip has ended.
    virtual size_t Read(float* out, size_t frames, bool loop) = 0;
};
