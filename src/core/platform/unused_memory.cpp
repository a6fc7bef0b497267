#include "core/platform/unused_memory.h"

#include <cstdlib>

#ifdef __GLIBC__
#include <malloc.h>
#endif

void keepLittleUnusedMemory() {
#ifdef __GLIBC__
    mallopt(M_ARENA_MAX, 2); // else each worker has one of its own, with what it once needed
    mallopt(M_TRIM_THRESHOLD, 16 * 1024 * 1024);
#endif
}

void returnUnusedMemory() {
#ifdef __GLIBC__
    malloc_trim(0);
#endif
}
