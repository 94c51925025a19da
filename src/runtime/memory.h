#pragma once

#include <cstddef>
#include <span>

namespace rt {

/// Returns freed memory to the system instead of keeping it for later allocations. This takes about
/// a millisecond, so it is only worthwhile after loading a lot of data.
void release_free_memory();

/// Returns the memory pages of a large object, such as the game's state, to the system if they
/// contain only zeros. The system allocates them again on the next write. No other thread may write
/// to the object during the call.
void release_zero_pages(std::span<std::byte> object);

}  // namespace rt
