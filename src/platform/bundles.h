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
// installed with the game; a file server can send newer ones, which lie in the storage folder. A
// file in a bundle is preferred to the single file of the same name.

inline constexpr int kBundles = 6;

/// Sets where the game's files are and which server has newer bundles, if any. Without this call,
/// as in tests of rules, there are no bundles.
void bundles_init(GameLib& app, const rt::Resources& resources,
                  const std::string& file_server = "");

/// The path of the copy of a bundle that is in use, or "" when there is none.
std::string bundle_file(const GameLib& app, int bundle);

/// The bundle that lists this data file, or -1.
int data_bundle_of(std::string_view fname);
/// The bundle for music `no`; music that no list names is in the first one.
int bgm_bundle_of(int no);

bool is_bundled(const GameLib& app, std::string_view fname);
/// Reads a data file from its bundle, or only its first `most` bytes; `missing` when no bundle has
/// it.
rt::FileContent read_bundled(const GameLib& app, std::string_view fname,
                             std::size_t most = rt::Bundle::kWhole);
/// Where a piece of music lies in its bundle; none when it isn't in one.
std::optional<rt::FilePlace> bundled_music(const GameLib& app, int no);

}  // namespace seirinki
