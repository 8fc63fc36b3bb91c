/*
 * Tunes glibc's malloc: which freed memory goes back to the system, and when. After KeepEverything
 * the other calls do nothing, and without glibc all four are empty.
 */
#include "engine/core/Heap.h"

#include <algorithm>
#include <cstdlib>

#ifdef __GLIBC__
#include <malloc.h>

static bool heapKeepsEverything = false;
static size_t freeSinceLast = 0;  // bytes; also those that were given back count as free

void Heap::PrepareForDrawing() {
    if (heapKeepsEverything) return;
    mallopt(M_MMAP_THRESHOLD, 512 * 1024);
    mallopt(M_TRIM_THRESHOLD, 32 * 1024 * 1024);
}

void Heap::GiveBack() {
    if (heapKeepsEverything) return;
    malloc_trim(0);
    freeSinceLast = mallinfo2().fordblks;
}

void Heap::GiveBackExcess() {
    constexpr size_t EXCESS = 16 * 1024 * 1024;
    const size_t free = mallinfo2().fordblks;
    if (free > freeSinceLast + EXCESS) GiveBack();
    // The mark follows the free amount down. If it falls from 40 MB to 10 MB, anything above 26 MB
    // triggers the next return.
    freeSinceLast = std::min(freeSinceLast, free);
}

void Heap::KeepEverything() {
    heapKeepsEverything = true;
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
}
#else  // other heaps see to it themselves
void Heap::PrepareForDrawing() {}
void Heap::GiveBack() {}
void Heap::GiveBackExcess() {}
void Heap::KeepEverything() {}
#endif
