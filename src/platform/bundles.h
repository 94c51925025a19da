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
// installed with the game; a file server can send newer ones, which lie in the storage folder. What
// a bundle holds comes before the single file of the same name.

inline constexpr int kBundles = 6;

/// Tells where the game's files are and which server has newer ones, if any. Without it, as in
/// tests of rules, there are none.
void bundles_init(GameLib& app, const rt::Resources& resources,
                  const std::string& file_server = "");

/// The file of a bundle that is to be used, or "" when there is none.
std::string bundle_file(const GameLib& app, int bundle);

/// The bundle that lists this data file, or -1.
int data_bundle_of(std::string_view fname);
/// The bundle for music `no`; what no list names is in the first.
int bgm_bundle_of(int no);

bool is_bundled(const GameLib& app, std::string_view fname);
/// A data file from its bundle, or its beginning; missing when no bundle has it.
rt::FileContent read_bundled(const GameLib& app, std::string_view fname,
                             std::size_t most = rt::Bundle::kWhole);
/// Where a piece of music lies in its bundle, if it does.
std::optional<rt::FilePlace> bundled_music(const GameLib& app, int no);

}  // namespace seirinki
