/*
 * Gives unused memory back to the system, either from the allocator or from zeroed parts of a live
 * object.
 */
#include "runtime/memory.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cstdint>

namespace rt {

void release_free_memory() {
#if defined(__GLIBC__)
    malloc_trim(0);
#endif
}

void release_zero_pages(std::span<std::byte> object) {
#if defined(__linux__)  // only on Linux do pages read as zeros after MADV_DONTNEED
    const auto page = static_cast<std::size_t>(sysconf(_SC_PAGESIZE));
    const auto start = reinterpret_cast<std::uintptr_t>(object.data());
    // Distance to the first page boundary: with 4096-byte pages, an offset of 100 gives 3996. The
    // outer remainder turns a full page into 0.
    const std::size_t first = (page - start % page) % page;
    for (std::size_t at = first; at + page <= object.size(); at += page) {
        const auto bytes = object.subspan(at, page);
        if (std::ranges::all_of(bytes, [](std::byte byte) { return byte == std::byte{}; }))
            madvise(bytes.data(), page, MADV_DONTNEED);
    }
#endif
}

}  // namespace rt
