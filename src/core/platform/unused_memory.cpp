#include "core/platform/unused_memory.h"

#include <mutex>

#ifdef __GLIBC__
#include <malloc.h>
#endif

void returnUnusedMemory() {
#ifdef __GLIBC__
    static std::mutex trimming; // where another allocator is in use, as in tests, two would prepare glibc's at once
    if (const std::unique_lock lock(trimming, std::try_to_lock); lock) malloc_trim(0);
#endif
}
