#pragma once

#include <array>
#include <filesystem>
#include <memory>

#include "platform/bundles.h"
#include "runtime/files/bundle.h"

namespace seirinki {

/// The game's own files and the bundles in use.
struct DownloadWork {
    const rt::Resources& resources;
    std::array<std::filesystem::path, kBundles> files{};  ///< checked and found whole
    /// Opened when something is first read from them.
    std::array<std::unique_ptr<rt::Bundle>, kBundles> open{};
};

}  // namespace seirinki
