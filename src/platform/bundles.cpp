/*
 * Finds the bundle that lists a file or a piece of music and reads from it. Music and data tables
 * share one numbering, with the data tables after the music tables. Bundles are opened at their
 * first use and kept in the download state, which `bundles_init` has to create first; until then
 * paths are empty and nothing is found.
 */
#include "platform/bundles.h"

#include <algorithm>

#include "data/engine/bundles.h"
#include "platform/download_state.h"
#include "platform/sound_driver.h"
#include "runtime/resources.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

const Table<std::string_view>& kMusicBundles = SYSDAT::bgm_in_bundle_tbl;
const Table<std::string_view>& kDataBundles = SYSDAT::data_in_bundle_tbl;

// Returns null if the bundle has no path. `bundle_file` also rejects numbers out of range, such as
// the -1 of an unlisted file, so this check has to come before `open_bundles` is indexed. If
// opening yields null, the next call tries again.
const rt::Bundle* open_bundle(const GameLib& app, int bundle) {
    const std::string file = bundle_file(app, bundle);
    if (file.empty()) return nullptr;
    std::unique_ptr<rt::Bundle>& open = app.sys->download->open_bundles[bundle];
    if (!open) open = rt::Bundle::open(file);
    return open.get();
}

rt::FileContent read_from_bundle(const GameLib& app, int number, std::string_view name,
                                 std::size_t max_bytes = rt::Bundle::kWhole) {
    const rt::Bundle* bundle = open_bundle(app, number);
    return bundle ? bundle->read(name, max_bytes) : rt::FileContent{};
}

}  // namespace

void bundles_init(GameLib& app, const rt::Resources& resources, const std::string& file_server) {
    auto download = std::make_shared<DownloadState>(DownloadState{resources, file_server});
    // The table contains how many files each bundle has on the server.
    std::ranges::copy(SYSDAT::sub_download_file_tbl, download->part_counts.begin());
    app.sys->download = std::move(download);
}

std::string bundle_file(const GameLib& app, int bundle) {
    const auto& download = app.sys->download;
    if (!download || bundle < 0 || bundle >= kBundles) return {};
    return download->bundle_files[bundle];
}

int data_bundle_index(std::string_view fname) {
    for (int i = 0; i < kDataBundles.size(); ++i) {
        // Data bundles are numbered after the music: with two music tables, entry 1 of the data
        // table would be bundle 3.
        if (kDataBundles[i].contains(fname)) return kMusicBundles.size() + i;
    }
    return -1;
}

int music_bundle_index(int no) {
    // The loop stops before bundle 0, because that is the answer for unlisted music anyway.
    for (int i = kMusicBundles.size() - 1; i > 0; --i) {
        if (kMusicBundles[i].contains(sound_name(no))) return i;
    }
    return 0;
}

bool is_bundled(const GameLib& app, std::string_view fname) {
    const rt::Bundle* bundle = open_bundle(app, data_bundle_index(fname));
    // Being listed in the table isn't enough; the opened bundle must have the file, too.
    return bundle && bundle->has(fname);
}

rt::FileContent read_bundled(const GameLib& app, std::string_view fname, std::size_t max_bytes) {
    return read_from_bundle(app, data_bundle_index(fname), fname, max_bytes);
}

std::optional<rt::FileRange> bundled_music(const GameLib& app, int no) {
    const rt::Bundle* bundle = open_bundle(app, music_bundle_index(no));
    return bundle ? bundle->file_range(sound_name(no)) : std::nullopt;
}

}  // namespace seirinki
