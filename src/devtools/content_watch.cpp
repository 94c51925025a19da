#include "devtools/content_watch.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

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

/// Starts a shell command in the background.
pid_t begin_command(const std::string& command) {
    std::array<std::string, 3> words{"sh", "-c", command};
    const std::array<char*, 4> arguments{words[0].data(), words[1].data(), words[2].data(),
                                         nullptr};
    pid_t process = 0;
    if (posix_spawnp(&process, "sh", nullptr, nullptr, arguments.data(), environ) != 0)
        throw std::runtime_error("--watch: this command can't be started: " + command);
    return process;
}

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
    built_times_ = checked_times_ = sum_file_times();
}

std::uint64_t ContentWatch::sum_file_times() const {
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

std::string ContentWatch::bake_command(const std::string& options) const {
    return "exec '" + build_.string() + "/bake' '" + content_.string() + "' '" + assets_.string() +
           "' " + options;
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
    // If the build fails, print only the error messages, not the commands.
    build_process_ =
        begin_command("told=$(cmake --build '" + build_.string() +
                      "' --target seirinki_game_tables_reload 2>&1) || { echo \"$told\" | "
                      "grep -vE '^(\\[|FAILED|cd |ninja)' >&2; exit 1; }; " +
                      bake_command("--game"));
}

bool ContentWatch::finish_build() {
    int status = 1;
    const bool is_running = waitpid(build_process_, &status, WNOHANG) == 0;
    if (is_running) return false;
    build_process_ = 0;
    // Hide the error messages, because the bake in `start_build` has already printed them.
    render_process_ = begin_command(bake_command("--makers 2>/dev/null"));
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
    // Wait until the times are the same in two checks, in case a file is still being written.
    const std::uint64_t now = sum_file_times();
    const std::uint64_t last_check = std::exchange(checked_times_, now);
    if (now != last_check || now == built_times_) return;
    built_times_ = now;
    start_build();
}

void clear_content_cache(rt::Machine& machine, GameLib& app) {
    machine.resources.clear_cache();
    app.monster_dat_tbl_stat.clear();
    for (int bundle = 0; bundle < kBundles; ++bundle) select_bundle_copy(app, bundle);
    XdGUI::ResourceCache::clear(app);
}

void reload_map(GameLib& app) {
    const int player = app.plyIdx;
    set_arrival(app, {app.gchr_x[player], app.gchr_y[player]}, app.gchr_muki[player] & 3,
                MapEntry::walk_in);
    app.gamPha = kPhaseMapChange;
}

}  // namespace seirinki
