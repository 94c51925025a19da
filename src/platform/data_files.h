#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "common/number_types.h"
#include "runtime/files/files.h"

// Packed data files: maps, event scripts, statistics, the character table. They are stored in
// `data/` below the game's files as NAME.bin, or in a data bundle, which takes precedence.

namespace seirinki {
struct GameLib;

/// Reads a whole data file. In the English game, a name that contains "set1" is first looked up as
/// "e" + name. Files of more than 409,600 bytes can only be read from a bundle.
rt::FileContent read_data_file(const GameLib& app, std::string_view name);

/// Copies the first `maximum` bytes of a data file, or all if it is shorter, to position
/// `destination_start` of `destination`. Returns the number of copied bytes. Returns -1 and copies
/// nothing if the file doesn't exist or doesn't fit.
int file_read(const GameLib& app, std::string_view name, std::span<std::int8_t> destination,
              int destination_start, int maximum);

/// Return the number of a map's script file, and the entry of `scrChgData` that now applies to the
/// current map, or -1.
int GetScrFileNum(MapId map);
int GetScrChgIdx(const GameLib& app);
/// Returns the name of the current map's script file: "mstr_" with three digits and, later in the
/// story, a suffix.
std::string script_file(const GameLib& app);

}  // namespace seirinki
