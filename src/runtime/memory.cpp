#include "runtime/memory.h"

#include <malloc.h>

namespace rt {

void give_memory_back() {
#if defined(__GLIBC__)
    malloc_trim(0);
#endif
}

}  // namespace rt
