#pragma once

#include <malloc.h>

// In bytes. What the allocator keeps in each thread's cache counts too, unless the environment has
// GLIBC_TUNABLES=glibc.malloc.tcache_count=0, as under ./test.
inline size_t HeapInUse()
{
    const auto heap = mallinfo2();
    return heap.uordblks + heap.hblkhd;
}
