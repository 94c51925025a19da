#include "platform/download.h"

#include <algorithm>
#include <chrono>
#include <cstring>

#include "common/text.h"
#include "platform/download_work.h"
#include "runtime/beside.h"
#include "runtime/files/digest.h"
#include "runtime/log.h"
#include "runtime/net/http.h"
#include "runtime/resources.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

namespace fs = std::filesystem;
using Clock = std::chrono::steady_clock;

constexpr std::size_t kDigestSize = sizeof(rt::Digest);
constexpr std::size_t kMostText = 1 << 20;
/// A download that receives fewer bytes than this within `patience` seconds counts as stalled.
constexpr std::size_t kWorthWaiting = 64 << 10;

std::string stem_of(int bundle) { return "data" + ZeroFill(bundle, 2); }

/// Return the paths of the copy that a server has sent, and of the copy that was installed with the
/// game.
fs::path stored(const GameLib& app, const std::string& name) { return app.sys->mem_path + name; }
fs::path installed(const GameLib& app, const std::string& name) {
    return app.sys->download->resources.find("bundles/" + name);
}

bool fits(const rt::Digest& own, const rt::Bytes& digest) {
    return digest.size() >= own.size() && std::equal(own.begin(), own.end(), digest.begin());
}

std::optional<rt::Digest> digest_of(DownloadWork& work, const fs::path& file) {
    auto begun = work.digests.extract(file);
    return begun ? begun.mapped().get() : rt::md5_of_file(file);
}

/// A file that is being downloaded from the server.
struct Fetch {
    std::string name;
    bool is_long = false;  ///< no time limit as long as data arrives
    rt::Bytes bytes{};
    bool done = false;
};

/// Downloads a whole file and updates the progress.
rt::Routine fetch(GameLib& app, Fetch& file) {
    DownloadWork& work = *app.sys->download;
    rt::HttpLimits limits{.seconds = 0};
    if (!file.is_long) limits.bytes = kMostText;
    const rt::HttpRequest request(work.file_server + file.name, limits);
    std::size_t counted = 0;
    while (!request.done() && !waited_in_vain(app)) {
        app.sys->data_download_progress_add = static_cast<int16_t>(request.progress() * 100);
        if (file.is_long && request.received() >= counted + kWorthWaiting) {
            counted = request.received();
            work.brought = Clock::now();
        }
        co_await rt::next_frame();
    }
    const std::string error = request.done() ? request.error() : "the server doesn't answer";
    if (error.empty()) {
        file.bytes = request.bytes();
        file.done = true;
        app.sys->data_download_progress_add = 100;
    } else {
        rt::log("cannot fetch " + file.name + ": " + error);
        app.sys->data_download_progress_add = 0;
    }
}

void end_download(GameLib& app, DownloadEnd end) {
    app.sys->data_download_end_flg = static_cast<int16_t>(end);
}

DownloadEnd store_file(const fs::path& file, const rt::Bytes& bytes) {
    return rt::write_file(file, bytes) ? kDownloadDone : kStoringFailed;
}

/// Returns the name of the file that contains a bundle's new digest while the bundle is being
/// stored. The old digest is kept until then, so that one of the two always matches the bundle,
/// even if the game is killed in between.
std::string waiting_digest(int bundle) { return stem_of(bundle) + "_hs.new"; }

DownloadEnd store_bundle(const GameLib& app, int bundle, const rt::Bytes& whole,
                         const rt::Bytes& digest) {
    const fs::path waiting = stored(app, waiting_digest(bundle));
    if (store_file(waiting, digest) != kDownloadDone) return kStoringFailed;
    const fs::path file = stored(app, stem_of(bundle) + ".bin");
    app.sys->download->digests.erase(file);  // the digest of the old bundle
    if (store_file(file, whole) != kDownloadDone) return kStoringFailed;
    std::error_code failed;
    fs::rename(waiting, stored(app, stem_of(bundle) + "_hs.bin"), failed);
    return failed ? kStoringFailed : kDownloadDone;
}

/// Finishes storing a bundle if the game was killed while storing it.
void finish_storing(const GameLib& app, int bundle) {
    const fs::path waiting = stored(app, waiting_digest(bundle));
    const rt::FileContent digest = rt::read_file(waiting);
    if (!digest) return;
    const auto whole = rt::md5_of_file(stored(app, stem_of(bundle) + ".bin"));
    if (whole && fits(*whole, digest.bytes)) {
        store_file(stored(app, stem_of(bundle) + "_hs.bin"), digest.bytes);
    }
    rt::remove_file(waiting);
}

}  // namespace

bool file_server_set(const GameLib& app) {
    return app.sys->download && !app.sys->download->file_server.empty();
}

void begin_waiting(const GameLib& app) { app.sys->download->brought = Clock::now(); }

bool waited_in_vain(const GameLib& app) {
    const DownloadWork& work = *app.sys->download;
    return Clock::now() - work.brought >= std::chrono::duration<double>(work.patience);
}

bool check_bundle(GameLib& app, int bundle) {
    DownloadWork& work = *app.sys->download;
    const std::string name = stem_of(bundle) + ".bin", digest_name = stem_of(bundle) + "_hs.bin";
    finish_storing(app, bundle);
    const rt::FileContent news = rt::read_file(stored(app, digest_name));
    const rt::FileContent own = rt::read_file(installed(app, digest_name));
    const bool news_count = news && (file_server_set(app) || !own);
    const rt::Bytes& digest = news_count ? news.bytes : own.bytes;
    work.open[bundle].reset();
    fs::path& used = work.files[bundle];
    for (const fs::path& file : {stored(app, name), installed(app, name)}) {
        const std::optional<rt::Digest> found = digest_of(work, file);
        used = found && fits(*found, digest) ? file : fs::path();
        if (!used.empty()) return true;
    }
    return false;
}

void begin_digests(const GameLib& app) {
    DownloadWork& work = *app.sys->download;
    for (int bundle = 0; bundle < kBundles; ++bundle) {
        const std::string name = stem_of(bundle) + ".bin";
        for (const fs::path& file : {stored(app, name), installed(app, name)}) {
            if (rt::file_exists(file))
                work.digests[file] = rt::beside([file] { return rt::md5_of_file(file); });
        }
    }
}

bool any_bundle_there(const GameLib& app) {
    for (int bundle = 0; bundle < kBundles; ++bundle) {
        const std::string name = stem_of(bundle) + ".bin";
        if (rt::file_exists(stored(app, name)) || !installed(app, name).empty()) return true;
    }
    return false;
}

void forget_news(GameLib& app) {
    for (int bundle = 0; bundle < kBundles; ++bundle) {
        if (!check_bundle(app, bundle)) rt::remove_file(stored(app, stem_of(bundle) + "_hs.bin"));
    }
}

rt::Routine data_download_task(GameLib& app) {
    gameSystem& sys = *app.sys;
    const int bundle = sys.data_download_tbl[sys.data_download_idx];
    const std::string stem = stem_of(bundle);
    const int parts = sys.download->parts[bundle];

    Fetch digest{stem + "_hs.bin"};
    co_await fetch(app, digest);
    if (!digest.done || digest.bytes.size() != kDigestSize) {
        end_download(app, kTransferFailed);
        co_return;
    }
    rt::Bytes whole;
    for (int part = 0; part < std::max(1, parts); ++part) {
        const std::string prefix = parts > 1 ? "X" + ZeroFill(part, 2) : "";
        Fetch body{prefix + stem + ".bin", true};
        co_await fetch(app, body);
        if (!body.done) {
            end_download(app, kTransferFailed);
            co_return;
        }
        whole.insert(whole.end(), body.bytes.begin(), body.bytes.end());
    }
    // Only a complete bundle may replace the old one.
    if (!fits(rt::md5(whole), digest.bytes)) {
        rt::log(stem + " was downloaded, but has a wrong checksum");
        end_download(app, kTransferFailed);
        co_return;
    }
    end_download(app, store_bundle(app, bundle, whole, digest.bytes));
}

rt::Routine data_chk_task(GameLib& app) {
    Fetch digest{stem_of(app.sys->data_download_idx) + "_hs.bin"};
    co_await fetch(app, digest);
    const bool good = digest.done && digest.bytes.size() == kDigestSize;
    if (!good) {
        end_download(app, kTransferFailed);
        co_return;
    }
    const fs::path file = stored(app, digest.name);
    const bool known = rt::read_file(file).bytes == digest.bytes;
    end_download(app, known ? kDownloadDone : store_file(file, digest.bytes));
}

rt::Routine ver_download_task(GameLib& app) {
    Fetch text{app.download_file_name};
    co_await fetch(app, text);
    if (text.done) {
        app.download_text = rt::as_text(text.bytes);
        end_download(app, kDownloadDone);
    } else {
        end_download(app, kTransferFailed);
    }
}

}  // namespace seirinki
