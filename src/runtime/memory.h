#pragma once

#include <cstddef>
#include <span>

namespace rt {

/// Returns freed memory to the system instead of keeping it for later allocations. This takes about
/// a millisecond, so it is only worthwhile after loading a lot of data.
void give_memory_back();

/// Returns the memory pages of a large object, such as the game's state, to the system if they
/// contain only zeros. The system allocates them again on the next write. No other thread may write
/// to the object during the call.
void give_empty_memory_back(std::span<std::byte> record);

}  // namespace rt
