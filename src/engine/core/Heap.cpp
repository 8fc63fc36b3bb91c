#include "engine/core/Heap.h"

#include <cstdlib>

#ifdef __GLIBC__
#include <malloc.h>

static bool heapKeepsEverything = false;

void Heap::PrepareForDrawing() {
    if (heapKeepsEverything) return;
    mallopt(M_MMAP_THRESHOLD, 512 * 1024);
    mallopt(M_TRIM_THRESHOLD, 32 * 1024 * 1024);
}

void Heap::GiveBack() {
    if (!heapKeepsEverything) malloc_trim(0);
}

void Heap::KeepEverything() {
    heapKeepsEverything = true;
    mallopt(M_MMAP_MAX, 0);
    mallopt(M_TRIM_THRESHOLD, 1 << 30);
}
#else  // other heaps see to it themselves
void Heap::PrepareForDrawing() {}
void Heap::GiveBack() {}
void Heap::KeepEverything() {}
#endif
