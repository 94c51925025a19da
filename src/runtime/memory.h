#pragma once

#include <cstddef>
#include <span>

namespace rt {

/// Returns freed memory to the system, which the program would otherwise keep for later. This takes
/// a millisecond, so it only pays off after much has been read at once.
void give_memory_back();

/// Returns those memory pages of a large record to the system that hold nothing but zeros. They are
/// allocated again as soon as something is written there. No other thread may write to the record
/// meanwhile.
void give_empty_memory_back(std::span<std::byte> record);

}  // namespace rt
