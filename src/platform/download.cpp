#include "platform/download.h"

#include <algorithm>
#include <chrono>
#include <cstring>

#include "common/text.h"
#include "platform/download_state.h"
#include "runtime/files/digest.h"
#include "runtime/log.h"
#include "runtime/net/http.h"
#include "runtime/resources.h"
#include "runtime/run_async.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

namespace fs = std::filesystem;
using Clock = std::chrono::steady_clock;

constexpr std::size_t kDigestSize = sizeof(rt::Digest);
constexpr std::size_t kMaxTextBytes = 1 << 20;
/// A download that receives fewer bytes than this within `timeout_seconds` counts as stalled.
constexpr std::size_t kMinBytesPerTimeout = 64 << 10;

std::string bundle_stem(int bundle) { return "data" + ZeroFill(bundle, 2); }
std::string bundle_name(int bundle) { return bundle_stem(bundle) + ".bin"; }
std::string digest_name(int bundle) { return bundle_stem(bundle) + "_hs.bin"; }

/// Return the paths of the copy that a server has sent, and of the copy that was installed with the
/// game.
fs::path downloaded_path(const GameLib& app, const std::string& name) {
    return app.sys->mem_path + name;
}
fs::path installed_path(const GameLib& app, const std::string& name) {
    return app.sys->download->resources.find("bundles/" + name);
}

bool matches_digest(const rt::Digest& expected, const rt::Bytes& digest) {
    return digest.size() >= expected.size() &&
           std::equal(expected.begin(), expected.end(), digest.begin());
}

std::optional<rt::Digest> bundle_digest(DownloadState& state, const fs::path& file) {
    auto running = state.digests.extract(file);
    return running ? running.mapped().get() : rt::md5_of_file(file);
}

/// A file that is being downloaded from the server.
struct FileDownload {
    std::string name;
    bool is_large = false;  ///< no time limit as long as data arrives
    rt::Bytes bytes{};
    bool is_complete = false;
};

/// Downloads a whole file and updates the progress.
rt::Routine download_file(GameLib& app, FileDownload& file) {
    DownloadState& state = *app.sys->download;
    rt::HttpLimits limits{.timeout_seconds = 0};
    if (!file.is_large) limits.max_bytes = kMaxTextBytes;
    const rt::HttpRequest request(state.file_server + file.name, limits);
    std::size_t counted_bytes = 0;
    while (!request.is_done() && !has_timed_out(app)) {
        app.sys->data_download_progress_add = static_cast<int16_t>(request.progress() * 100);
        if (file.is_large && request.received_bytes() >= counted_bytes + kMinBytesPerTimeout) {
            counted_bytes = request.received_bytes();
            state.last_data_time = Clock::now();
        }
        co_await rt::next_frame();
    }
    const std::string error = request.is_done() ? request.error() : "the server doesn't answer";
    if (error.empty()) {
        file.bytes = request.bytes();
        file.is_complete = true;
        app.sys->data_download_progress_add = 100;
    } else {
        rt::log("cannot fetch " + file.name + ": " + error);
        app.sys->data_download_progress_add = 0;
    }
}

void set_download_result(GameLib& app, DownloadResult result) {
    app.sys->data_download_end_flg = static_cast<int16_t>(result);
}

DownloadResult store_file(const fs::path& file, const rt::Bytes& bytes) {
    return rt::write_file(file, bytes) ? kDownloadDone : kStoringFailed;
}

/// Returns the name of the file that contains a bundle's new digest while the bundle is being
/// stored. The old digest is kept until then, so that one of the two always matches the bundle,
/// even if the game is killed in between.
std::string new_digest_name(int bundle) { return bundle_stem(bundle) + "_hs.new"; }

DownloadResult store_bundle(const GameLib& app, int bundle, const rt::Bytes& bundle_bytes,
                            const rt::Bytes& digest) {
    const fs::path new_digest = downloaded_path(app, new_digest_name(bundle));
    if (store_file(new_digest, digest) != kDownloadDone) return kStoringFailed;
    const fs::path file = downloaded_path(app, bundle_name(bundle));
    app.sys->download->digests.erase(file);  // the digest of the old bundle
    if (store_file(file, bundle_bytes) != kDownloadDone) return kStoringFailed;
    std::error_code failed;
    fs::rename(new_digest, downloaded_path(app, digest_name(bundle)), failed);
    return failed ? kStoringFailed : kDownloadDone;
}

/// Finishes storing a bundle if the game was killed while storing it.
void finish_storing_bundle(const GameLib& app, int bundle) {
    const fs::path new_digest = downloaded_path(app, new_digest_name(bundle));
    const rt::FileContent digest = rt::read_file(new_digest);
    if (!digest) return;
    const auto actual_digest = rt::md5_of_file(downloaded_path(app, bundle_name(bundle)));
    if (actual_digest && matches_digest(*actual_digest, digest.bytes)) {
        store_file(downloaded_path(app, digest_name(bundle)), digest.bytes);
    }
    rt::remove_file(new_digest);
}

/// Returns the digest that a bundle must have: the one that was downloaded or, if no server is set,
/// the installed one. If only one of them exists, returns that one.
rt::Bytes expected_digest(const GameLib& app, int bundle) {
    const rt::FileContent downloaded = rt::read_file(downloaded_path(app, digest_name(bundle)));
    const rt::FileContent installed = rt::read_file(installed_path(app, digest_name(bundle)));
    const bool use_downloaded = downloaded && (has_file_server(app) || !installed);
    return use_downloaded ? downloaded.bytes : installed.bytes;
}

/// Returns the first copy of a bundle that matches its digest, or an empty path.
fs::path find_intact_bundle(const GameLib& app, int bundle) {
    const rt::Bytes digest = expected_digest(app, bundle);
    const std::string name = bundle_name(bundle);
    for (const fs::path& file : {downloaded_path(app, name), installed_path(app, name)}) {
        const std::optional<rt::Digest> actual = bundle_digest(*app.sys->download, file);
        if (actual && matches_digest(*actual, digest)) return file;
    }
    return {};
}

}  // namespace

bool has_file_server(const GameLib& app) {
    return app.sys->download && !app.sys->download->file_server.empty();
}

void start_wait_timer(const GameLib& app) { app.sys->download->last_data_time = Clock::now(); }

bool has_timed_out(const GameLib& app) {
    const DownloadState& state = *app.sys->download;
    return Clock::now() - state.last_data_time >=
           std::chrono::duration<double>(state.timeout_seconds);
}

bool select_bundle_copy(GameLib& app, int bundle) {
    DownloadState& state = *app.sys->download;
    finish_storing_bundle(app, bundle);
    state.open_bundles[bundle].reset();
    state.bundle_files[bundle] = find_intact_bundle(app, bundle);
    return !state.bundle_files[bundle].empty();
}

void start_digests(const GameLib& app) {
    DownloadState& state = *app.sys->download;
    for (int bundle = 0; bundle < kBundles; ++bundle) {
        const std::string name = bundle_name(bundle);
        for (const fs::path& file : {downloaded_path(app, name), installed_path(app, name)}) {
            if (rt::file_exists(file))
                state.digests[file] = rt::run_async([file] { return rt::md5_of_file(file); });
        }
    }
}

bool has_any_bundle(const GameLib& app) {
    for (int bundle = 0; bundle < kBundles; ++bundle) {
        const std::string name = bundle_name(bundle);
        if (rt::file_exists(downloaded_path(app, name)) || !installed_path(app, name).empty())
            return true;
    }
    return false;
}

void delete_stale_digests(GameLib& app) {
    for (int bundle = 0; bundle < kBundles; ++bundle) {
        if (!select_bundle_copy(app, bundle))
            rt::remove_file(downloaded_path(app, digest_name(bundle)));
    }
}

rt::Routine data_download_task(GameLib& app) {
    gameSystem& sys = *app.sys;
    const int bundle = sys.data_download_tbl[sys.data_download_idx];
    const int part_count = sys.download->part_counts[bundle];

    FileDownload digest{digest_name(bundle)};
    co_await download_file(app, digest);
    if (!digest.is_complete || digest.bytes.size() != kDigestSize) {
        set_download_result(app, kTransferFailed);
        co_return;
    }
    rt::Bytes bundle_bytes;
    for (int part = 0; part < std::max(1, part_count); ++part) {
        const std::string prefix = part_count > 1 ? "X" + ZeroFill(part, 2) : "";
        FileDownload body{.name = prefix + bundle_name(bundle), .is_large = true};
        co_await download_file(app, body);
        if (!body.is_complete) {
            set_download_result(app, kTransferFailed);
            co_return;
        }
        bundle_bytes.insert(bundle_bytes.end(), body.bytes.begin(), body.bytes.end());
    }
    // Only a complete bundle may replace the old one.
    if (!matches_digest(rt::md5(bundle_bytes), digest.bytes)) {
        rt::log(bundle_stem(bundle) + " was downloaded, but has a wrong checksum");
        set_download_result(app, kTransferFailed);
        co_return;
    }
    set_download_result(app, store_bundle(app, bundle, bundle_bytes, digest.bytes));
}

rt::Routine data_chk_task(GameLib& app) {
    FileDownload digest{digest_name(app.sys->data_download_idx)};
    co_await download_file(app, digest);
    const bool is_valid = digest.is_complete && digest.bytes.size() == kDigestSize;
    if (!is_valid) {
        set_download_result(app, kTransferFailed);
        co_return;
    }
    const fs::path file = downloaded_path(app, digest.name);
    const bool is_unchanged = rt::read_file(file).bytes == digest.bytes;
    set_download_result(app, is_unchanged ? kDownloadDone : store_file(file, digest.bytes));
}

rt::Routine ver_download_task(GameLib& app) {
    FileDownload text{app.download_file_name};
    co_await download_file(app, text);
    if (text.is_complete) {
        app.download_text = rt::as_text(text.bytes);
        set_download_result(app, kDownloadDone);
    } else {
        set_download_result(app, kTransferFailed);
    }
}

}  // namespace seirinki
