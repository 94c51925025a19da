#pragma once

namespace rt {

/// Gives what the program has freed back to the system, which it else keeps for later. Worth its
/// millisecond after much has been read at once.
void give_memory_back();

}  // namespace rt
