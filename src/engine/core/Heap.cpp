#include "engine/core/Heap.h"

#include <cstdlib>

#ifdef __GLIBC__
#include <malloc.h>

void Heap::PrepareForDrawing() {
    mallopt(M_MMAP_THRESHOLD, 512 * 1024);
    mallopt(M_TRIM_THRESHOLD, 32 * 1024 * 1024);
}

void Heap::GiveBack() {
    malloc_trim(0);
}
#else  // other heaps see to it themselves
void Heap::PrepareForDrawing() {}
void Heap::GiveBack() {}
#endif
