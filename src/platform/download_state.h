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

/// Everything that is needed to find, check and download data bundles.
struct DownloadState {
    const rt::Resources& resources;
    /// Address of the game's folder on the server, with a final slash; "" = none.
    std::string file_server;
    /// Seconds that the player waits for a server that sends nothing, or almost nothing.
    double timeout_seconds = 10;
    /// When the server last sent enough data, or when the player started to wait.
    std::chrono::steady_clock::time_point last_data_time{};
    bool has_timed_out = false;  ///< the server didn't respond in time
    /// Number of files into which the server has split each bundle.
    std::array<int, kBundles> part_counts{};
    /// Digests of the bundles that existed when the program started. They are computed in the
    /// background, so that the player doesn't have to wait for them.
    std::map<std::filesystem::path, std::future<std::optional<rt::Digest>>> digests{};
    std::array<std::filesystem::path, kBundles> bundle_files{};  ///< intact copies that are in use
    /// The bundles. Each one is opened when it is first needed.
    std::array<std::unique_ptr<rt::Bundle>, kBundles> open_bundles{};
};

}  // namespace seirinki
