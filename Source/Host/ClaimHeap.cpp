#include "Host/ClaimHeap.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

std::future<void> ClaimHeap()
{
    constexpr int enoughForARoom = 12 << 20;
    constexpr int usualStep = 128 << 10;
    // Pictures and font tables are to come from it too, and what is still free is not to go back.
    mallopt(M_MMAP_THRESHOLD, enoughForARoom / 3);
    mallopt(M_TRIM_THRESHOLD, enoughForARoom * 2);
    // Other threads take from it as well: heaps of their own would come page by page again.
    mallopt(M_ARENA_MAX, 1);

    char* const start = static_cast<char*>(sbrk(0));
    mallopt(M_TOP_PAD, enoughForARoom);
    void* volatile moreThanThereIs = malloc(4 * usualStep);
    free(moreThanThereIs);
    mallopt(M_TOP_PAD, usualStep);
    const size_t size = size_t(static_cast<char*>(sbrk(0)) - start);

    madvise(start, size, MADV_HUGEPAGE);
    // In steps, since no library can be loaded during one.
    const auto populate = [=]
    {
        for (size_t done = 0; done + usualStep <= size; done += usualStep)
            madvise(start + done, usualStep, MADV_POPULATE_WRITE);
    };
    return std::async(std::launch::async, populate);
}
