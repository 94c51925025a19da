/*
 * Reads packed data files, from a bundle if possible and otherwise from a single file, and works
 * out which event script belongs to the current map. The map gives the script's number, and saved
 * story variables select an entry in a table of changes, whose suffix is added to the name.
 */
#include "platform/data_files.h"

#include <algorithm>
#include <cstring>

#include "common/text.h"
#include "data/tables/map_files.h"
#include "platform/bundles.h"
#include "platform/download_state.h"
#include "runtime/log.h"
#include "runtime/resources.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr std::size_t kMaxFileBytes = 409'600;

// Uses the download state without a check, so callers must make sure that it exists, as
// `read_data_file` does.
rt::FileContent read_bundled_or_file(const GameLib& app, const std::string& name) {
    rt::FileContent content = read_bundled(app, name);
    if (content) return content;
    return rt::read_file(app.sys->download->resources.find("data/" + name, ".bin"), kMaxFileBytes);
}

}  // namespace

rt::FileContent read_data_file(const GameLib& app, std::string_view name) {
    if (!app.sys->download) return {};
    // The name is cut at its first dot, so a name with and without an extension finds the same
    // file.
    const std::string base(name.substr(0, name.find('.')));
    // Only files whose names contain "set1" have an English version, with an "e" before the name.
    if (!app.sys->japan && base.find("set1") != base.npos) {
        rt::FileContent english = read_bundled_or_file(app, "e" + base);
        // Without an English version, the file with the plain name is used.
        if (english) return english;
    }
    return read_bundled_or_file(app, base);
}

int file_read(const GameLib& app, std::string_view name, std::span<std::int8_t> destination,
              int destination_start, int maximum) {
    const rt::FileContent content = read_data_file(app, name);
    if (content.bytes.empty() || destination_start < 0 || maximum < 0) return -1;
    const std::size_t count = std::min(content.bytes.size(), static_cast<std::size_t>(maximum));
    // With a buffer of 100 bytes and a start of 90, 20 bytes don't fit, and nothing is copied. The
    // start was checked for negative values above, which this unsigned sum relies on.
    if (destination_start + count > destination.size()) {
        rt::log("data file " + std::string(name) + " is larger than the buffer for it");
        return -1;
    }
    std::memcpy(destination.data() + destination_start, content.bytes.data(), count);
    return static_cast<int>(count);
}

int GetScrFileNum(MapId map) {
    const auto& numbers = GDAT::scrFileNumTable;
    // A map outside the table gets 0, the number of the first script.
    return map >= 0 && map < numbers.size() ? numbers[map] : 0;
}

int GetScrChgIdx(const GameLib& app) {
    const int file = GetScrFileNum(get(app, saved::map));
    // Searches from the end, so that the last entry wins if several thresholds have been reached.
    // If a file has entries for 10 and then 20 of one variable, a value of 25 selects the second.
    for (int i = GDAT::scrChgData.size() - 1; i >= 0; --i) {
        const ScriptFileChange change = GDAT::scrChgData[i];
        if (change.file == file && get(app, saved::save16(change.variable)) >= change.threshold) {
            return i;
        }
    }
    return -1;
}

std::string script_file(const GameLib& app) {
    const int number = GetScrFileNum(get(app, saved::map)) + 1;  // file names start at 1
    const int change = GetScrChgIdx(app);
    // For example, number 7 without a change gives "mstr_007".
    return "mstr_" + ZeroFill(number, 3) + (change < 0 ? "" : GDAT::scrChgData[change].suffix);
}

}  // namespace seirinki
