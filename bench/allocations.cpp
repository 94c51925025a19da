/*
 * Replaces the global `operator new` and `delete` with `malloc` and `free`, counting each request
 * in the thread that makes it.
 */
#include "allocations.h"

#include <cstdlib>
#include <new>

thread_local long allocations = 0;

[[gnu::noinline]] void* operator new(std::size_t size) {
    ++allocations;
    if (void* memory = std::malloc(size)) return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept { std::free(memory); }
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept { std::free(memory); }
