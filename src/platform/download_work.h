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
    /// Seconds for which the player waits for a server that sends nothing, or next to nothing.
    double patience = 10;
    /// When the server last sent something worth waiting for, or when the player began to wait.
    std::chrono::steady_clock::time_point brought{};
    bool silent = false;                ///< the player has waited for the server in vain
    std::array<int, kBundles> parts{};  ///< into how many files the server splits each bundle
    /// Digests of the bundles that were there when the program began. They are computed in the
    /// background, so that the player doesn't have to wait for them.
    std::map<std::filesystem::path, std::future<std::optional<rt::Digest>>> digests{};
    std::array<std::filesystem::path, kBundles> files{};  ///< copies in use, found undamaged
    /// The bundles, each opened when something is first read from it.
    std::array<std::unique_ptr<rt::Bundle>, kBundles> open{};
};

}  // namespace seirinki
