#pragma once

#include <array>
#include <filesystem>
#include <future>
#include <map>
#include <memory>
#include <optional>
#include <string>

#include "platform/bundles.h"
#include "runtime/files/bundle.h"
#include "runtime/files/digest.h"

namespace seirinki {

/// How long a server may be silent, in seconds.
struct Patience {
    double start = 10;  ///< until the first byte, and for short files until the last
    double next = 1;    ///< from then on, until the next bytes
};

/// The game's own files and the bundles in use.
struct DownloadWork {
    const rt::Resources& resources;
    std::string file_server;  ///< with the game's folder and a slash at its end; "" for none
    Patience patience{};
    std::array<int, kBundles> parts{};  ///< how many files the server has a bundle in
    /// Of the bundles that were there when the program began: nobody has to wait for them.
    std::map<std::filesystem::path, std::future<std::optional<rt::Digest>>> digests{};
    std::array<std::filesystem::path, kBundles> files{};  ///< checked and found whole
    /// Opened when something is first read from them.
    std::array<std::unique_ptr<rt::Bundle>, kBundles> open{};
};

}  // namespace seirinki
