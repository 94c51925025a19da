#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "runtime/files/bundle.h"
#include "runtime/files/files.h"

namespace rt {
class Resources;
}

namespace seirinki {
struct GameLib;

// Six data bundles, "data00.bin" to "data05.bin": music first, then pictures and tables. They are
// installed with the game. A file server can send newer ones, which are stored in the storage
// folder. A file in a bundle takes precedence over the single file of the same name.

inline constexpr int kBundles = 6;

/// Sets the location of the game's files, and the server for newer bundles, if any. Without this
/// call, for example in tests of the game's rules, there are no bundles.
void bundles_init(GameLib& app, const rt::Resources& resources,
                  const std::string& file_server = "");

/// Returns the path of the copy of a bundle that is in use, or "" if there is none.
std::string bundle_file(const GameLib& app, int bundle);

/// Returns the bundle that lists this data file, or -1.
int data_bundle_index(std::string_view fname);
/// Returns the bundle that contains music `no`. Music that isn't listed belongs to the first
/// bundle.
int music_bundle_index(int no);

bool is_bundled(const GameLib& app, std::string_view fname);
/// Reads a data file from its bundle, or only its first `max_bytes` bytes. The outcome is `missing`
/// if no bundle has the file.
rt::FileContent read_bundled(const GameLib& app, std::string_view fname,
                             std::size_t max_bytes = rt::Bundle::kWhole);
/// Returns the location of a piece of music in its bundle, or nothing if it isn't in a bundle.
std::optional<rt::FileRange> bundled_music(const GameLib& app, int no);

}  // namespace seirinki
