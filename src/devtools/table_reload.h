#pragma once

#include <cstddef>
#include <filesystem>

namespace seirinki {

/// Live reload for content editors: replaces the running game's tables with those built by the
/// CMake target `seirinki_game_tables_reload`. Call between two frames. `build` is the game's build
/// folder.
void reload_tables(const std::filesystem::path& build);

/// Overwrites a constant table with `new_data`, after making its memory writable.
void overwrite_table(const void* table, const void* new_data, std::size_t size);

}  // namespace seirinki
