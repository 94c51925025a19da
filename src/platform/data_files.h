#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "common/numbers.h"
#include "runtime/files/files.h"

// Packed data files: maps, event scripts, statistics, the character table. They lie in `data/`
// below the game's files as NAME.bin, or in a data bundle, which is preferred.

namespace seirinki {
struct GameLib;

/// Reads a whole data file. For names with "set1" in them, the English game first looks for "e" +
/// name. Files of more than 409,600 bytes can't be read.
rt::FileContent read_data_file(const GameLib& app, std::string_view name);

/// Copies at most `maximum` bytes of a data file to `destination`, from `start` on. Returns their
/// number, or -1, with nothing copied, when there is no such file or no room for it.
int file_read(const GameLib& app, std::string_view name, std::span<std::int8_t> destination,
              int start, int maximum);

/// The number of a map's script file; and the entry of `scrChgData` that now applies to the current
/// map, or -1.
int GetScrFileNum(MapNo map);
int GetScrChgIdx(const GameLib& app);
/// The script file of the current map: "mstr_" with three digits and, later in the story, a suffix.
std::string script_file(const GameLib& app);

}  // namespace seirinki
