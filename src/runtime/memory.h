#pragma once

#include <cstddef>
#include <span>

namespace rt {

/// Gives what the program has freed back to the system, which it else keeps for later. Worth its
/// millisecond after much has been read at once.
void give_memory_back();

/// The same for those parts of a large record that hold nothing but zeros; they come back as soon
/// as something is written there. Nobody else may write to it meanwhile.
void give_empty_memory_back(std::span<std::byte> record);

}  // namespace rt
