// What the asset compiler writes for a clip: this header, then the sound of each take. Short sounds are plain 16-bit
// samples, so that they play in the moment they are asked for; music is Ogg Vorbis, read while it plays.
#pragma once

#include <cstdint>

struct ClipHeader {
    static constexpr uint32_t MAGIC = 0x50494C43;  // "CLIP"
    static constexpr uint32_t MAX_TAKES = 6;
    enum Coding : uint32_t { Samples, Vorbis };

    uint32_t magic = MAGIC;
    Coding coding = Samples;
    uint32_t rate = 44100, channels = 1;
    uint32_t loopStart = 0, loopLength = 0;  // in frames; no length: the whole clip repeats
    uint32_t takes = 1;  // the same sound a little different each time; they lie one after the other
    uint32_t frames[MAX_TAKES] = {};
    uint32_t isCue = 0;  // music makes way while it plays
};
