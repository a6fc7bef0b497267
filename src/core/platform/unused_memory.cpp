#include "core/platform/unused_memory.h"

#include <cstdlib>

#ifdef __GLIBC__
#include <malloc.h>
#endif

void returnUnusedMemory() {
#ifdef __GLIBC__
    malloc_trim(0);
#endif
}
