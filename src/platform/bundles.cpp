#include "platform/bundles.h"

#include <algorithm>

#include "data/engine/bundles.h"
#include "platform/download_work.h"
#include "platform/sound_driver.h"
#include "runtime/resources.h"
#include "state/game_system.h"

namespace seirinki {
namespace {

const Table<std::string_view>& kMusic = SYSDAT::bgm_in_bundle_tbl;
const Table<std::string_view>& kData = SYSDAT::data_in_bundle_tbl;

const rt::Bundle* opened(const GameLib& app, int bundle) {
    const std::string file = bundle_file(app, bundle);
    if (file.empty()) return nullptr;
    std::unique_ptr<rt::Bundle>& open = app.sys->download->open[bundle];
    if (!open) open = rt::Bundle::open(file);
    return open.get();
}

rt::FileContent read_from(const GameLib& app, int number, std::string_view name,
                          std::size_t most = rt::Bundle::kWhole) {
    const rt::Bundle* bundle = opened(app, number);
    return bundle ? bundle->read(name, most) : rt::FileContent{};
}

}  // namespace

void bundles_init(GameLib& app, const rt::Resources& resources, const std::string& file_server) {
    auto download = std::make_shared<DownloadWork>(DownloadWork{resources, file_server});
    std::ranges::copy(SYSDAT::sub_download_file_tbl, download->parts.begin());
    app.sys->download = std::move(download);
}

std::string bundle_file(const GameLib& app, int bundle) {
    const auto& download = app.sys->download;
    if (!download || bundle < 0 || bundle >= kBundles) return {};
    return download->files[bundle];
}

int data_bundle_of(std::string_view fname) {
    for (int i = 0; i < kData.size(); ++i) {
        if (kData[i].contains(fname)) return kMusic.size() + i;
    }
    return -1;
}

int bgm_bundle_of(int no) {
    for (int i = kMusic.size() - 1; i > 0; --i) {
        if (kMusic[i].contains(sound_name(no))) return i;
    }
    return 0;
}

bool is_bundled(const GameLib& app, std::string_view fname) {
    const rt::Bundle* bundle = opened(app, data_bundle_of(fname));
    return bundle && bundle->has(fname);
}

rt::FileContent read_bundled(const GameLib& app, std::string_view fname, std::size_t most) {
    return read_from(app, data_bundle_of(fname), fname, most);
}

std::optional<rt::FilePlace> bundled_music(const GameLib& app, int no) {
    const rt::Bundle* bundle = opened(app, bgm_bundle_of(no));
    return bundle ? bundle->place(sound_name(no)) : std::nullopt;
}

}  // namespace seirinki
