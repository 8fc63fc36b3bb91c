// The compiled picture file, written by the asset compiler and read by Atlas:
//
//     AtlasHeader, AtlasSprite[sprites], names (each ended by a zero), pixels
//
// The pixels of each sprite are premultiplied RGBA, rows from the top, packed by itself with zstd. The looks of a
// skeleton keep theirs together in one more file, PIXELS beside them, where equal ones lie once. Where a sprite goes is
// decided when it is loaded; equal pixels lie in the texture once, whichever file brings them.
#pragma once

#include <cstdint>

struct AtlasHeader {
    static constexpr uint32_t MAGIC = 0x32414643;  // "CFA2"
    static constexpr const char* PIXELS = "pixels";
    uint32_t magic = MAGIC;
    uint32_t sprites = 0;
    uint32_t nameBytes = 0;
    uint32_t hasOwnPixels = 1;
};

struct AtlasSprite {
    uint64_t pixelHash = 0;
    uint32_t name = 0;                     // where it begins
    uint32_t pixels = 0, packedBytes = 0;  // where they begin in their file
    uint16_t width = 0, height = 0;
    float unitsPerPixel = 1;       // design pixels a pixel of the picture
    float pivotX = 0, pivotY = 0;  // in design pixels, from the lower left corner
    float sliceLeft = 0, sliceBottom = 0, sliceRight = 0, sliceTop = 0;
    uint32_t hasFullEdges = 0;  // frames and backgrounds: nothing may shine in at the sides
    uint32_t unused = 0;
};
static_assert(sizeof(AtlasSprite) == 64);
