// The compiled picture file, written by the asset compiler and read by Atlas:
//
//     AtlasHeader, AtlasSprite[sprites], names (each ended by a zero), pixels packed by zstd
//
// Pixels are premultiplied RGBA, rows from the top, one sprite after the other. Where they go is decided when they are
// loaded: sprites with equal pixels lie in the texture once, whichever file brings them.
#pragma once

#include <cstdint>

struct AtlasHeader {
    static constexpr uint32_t MAGIC = 0x31414643;  // "CFA1"
    uint32_t magic = MAGIC;
    uint32_t sprites = 0;
    uint32_t nameBytes = 0;
    uint32_t pixelBytes = 0;  // unpacked
    uint32_t packedBytes = 0;
};

struct AtlasSprite {
    uint64_t pixelHash = 0;
    uint32_t name = 0;    // where it begins
    uint32_t pixels = 0;  // where they begin, unpacked
    uint16_t width = 0, height = 0;
    float unitsPerPixel = 1;       // design pixels a pixel of the picture
    float pivotX = 0, pivotY = 0;  // in design pixels, from the lower left corner
    float sliceLeft = 0, sliceBottom = 0, sliceRight = 0, sliceTop = 0;
    uint32_t hasFullEdges = 0;  // frames and backgrounds: nothing may shine in at the sides
};
static_assert(sizeof(AtlasSprite) == 56);
