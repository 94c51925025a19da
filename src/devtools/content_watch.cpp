#include "devtools/content_watch.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <csignal>
#include <stdexcept>
#include <string>
#include <utility>

#include "common/travel.h"
#include "devtools/table_reload.h"
#include "platform/bundles.h"
#include "platform/download.h"
#include "runtime/machine.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_layout.h"
#include "ui/framework/resource_cache.h"

namespace seirinki {

namespace fs = std::filesystem;

namespace {

// Shell scripts. They are called with the folders of the build, the content and the baked files.

/// Builds the tables and bakes the files that the game needs. If the tables can't be built, prints
/// only the error messages, not the commands.
constexpr const char* kBuildScript = R"(
    build=$1 content=$2 assets=$3
    output=$(cmake --build "$build" --target seirinki_game_tables_reload 2>&1) || {
        echo "$output" | grep -vE '^(\[|FAILED|cd |ninja)' >&2
        exit 1
    }
    exec "$build/bake" "$content" "$assets" --game)";

/// Renders the map images for content authors. Hides the error messages, because `kBuildScript` has
/// already printed them.
constexpr const char* kRenderScript = R"(exec "$1/bake" "$2" "$3" --makers 2>/dev/null)";

}  // namespace

ContentWatch::ContentWatch(rt::Machine& machine, GameLib& app, fs::path content, fs::path assets)
    : machine_(machine),
      app_(app),
      content_(std::move(content)),
      assets_(std::move(assets)),
      build_(fs::read_symlink("/proc/self/exe").parent_path()) {
    if (!fs::is_directory(content_ / "maps"))
        throw std::runtime_error(
            "--watch: this folder has no subfolder maps, so it isn't the game's content: " +
            content_.string());
    built_content_ = checked_content_ = content_fingerprint();
}

std::uint64_t ContentWatch::content_fingerprint() const {
    std::uint64_t sum = 0;
    std::error_code read_error;  // set if an editor replaces files while the folder is being read
    for (fs::recursive_directory_iterator file(content_, read_error), end;
         !read_error && file != end; file.increment(read_error)) {
        std::error_code ignored;
        const fs::file_time_type changed = file->last_write_time(ignored);
        if (!ignored) sum += static_cast<std::uint64_t>(changed.time_since_epoch().count());
    }
    return sum;
}

pid_t ContentWatch::start_script(const char* script) const {
    std::array<std::string, 7> words{
        "sh", "-c", script, "sh", build_.string(), content_.string(), assets_.string()};
    std::array<char*, words.size() + 1> arguments{};  // ends with a null pointer
    std::ranges::transform(words, arguments.begin(), [](std::string& word) { return word.data(); });
    pid_t process = 0;
    if (posix_spawnp(&process, "sh", nullptr, nullptr, arguments.data(), environ) != 0)
        throw std::runtime_error("--watch: the shell can't be started to build the content");
    return process;
}

/// Starts compiling the data tables and converting the other content files in a separate process.
/// `update` loads the results when it has finished.
void ContentWatch::start_build() {
    // Stop rendering the map images for content authors. `update` starts this again after the
    // build.
    if (render_process_ != 0) {
        kill(render_process_, SIGTERM);
        waitpid(render_process_, nullptr, 0);
        render_process_ = 0;
    }
    build_process_ = start_script(kBuildScript);
}

bool ContentWatch::finish_build() {
    int status = 1;
    const bool is_running = waitpid(build_process_, &status, WNOHANG) == 0;
    if (is_running) return false;
    build_process_ = 0;
    render_process_ = start_script(kRenderScript);
    if (status != 0) return false;  // the reason was printed to the terminal
    reload_tables(build_);
    clear_content_cache(machine_, app_);
    needs_map_reload_ = true;
    return true;
}

void ContentWatch::update() {
    constexpr int kCheckIntervalFrames = 5;
    const bool can_reload = app_.gamPha == kPhaseField && !is_scene_running(app_);
    if (needs_map_reload_ && can_reload) {
        needs_map_reload_ = false;
        reload_map(app_);
    }
    if (build_process_ != 0) {
        const bool has_new_content = finish_build();
        if (!has_new_content) return;
    }
    ++frames_;
    if (frames_ % kCheckIntervalFrames != 0) return;
    // Wait until two checks have the same result, in case a file is still being written.
    const std::uint64_t now = content_fingerprint();
    const std::uint64_t last_check = std::exchange(checked_content_, now);
    if (now != last_check || now == built_content_) return;
    built_content_ = now;
    start_build();
}

void clear_content_cache(rt::Machine& machine, GameLib& app) {
    machine.resources.clear_cache();
    app.monster_dat_tbl_stat.clear();
    for (int bundle = 0; bundle < kBundles; ++bundle)
        select_bundle_copy(app, bundle);  // reopens it
    XdGUI::ResourceCache::clear(app);
}

void reload_map(GameLib& app) {
    const int player = app.plyIdx;
    const int facing = app.gchr_muki[player] & 3;
    set_arrival(app, {app.gchr_x[player], app.gchr_y[player]}, facing, MapEntry::walk_in);
    app.gamPha = kPhaseMapChange;
}

}  // namespace seirinki
