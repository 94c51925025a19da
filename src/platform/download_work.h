#pragma once

#include <array>
#include <chrono>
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

/// The game's own files and the bundles in use.
struct DownloadWork {
    const rt::Resources& resources;
    std::string file_server;  ///< with the game's folder and a slash at its end; "" for none
    /// Seconds for which a server may hold the player without bringing anything worth waiting for.
    double patience = 10;
    std::chrono::steady_clock::time_point brought{};  ///< when it last did, or was first asked
    bool silent = false;                              ///< it has kept somebody waiting in vain
    std::array<int, kBundles> parts{};                ///< how many files the server has a bundle in
    /// Of the bundles that were there when the program began: nobody has to wait for them.
    std::map<std::filesystem::path, std::future<std::optional<rt::Digest>>> digests{};
    std::array<std::filesystem::path, kBundles> files{};  ///< checked and found whole
    /// Opened when something is first read from them.
    std::array<std::unique_ptr<rt::Bundle>, kBundles> open{};
};

}  // namespace seirinki
