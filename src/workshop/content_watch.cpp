#include "workshop/content_watch.h"

#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <csignal>
#include <stdexcept>
#include <string>
#include <utility>

#include "common/travel.h"
#include "platform/bundles.h"
#include "platform/download.h"
#include "runtime/machine.h"
#include "script/field_lock.h"
#include "state/game_system.h"
#include "state/save_map.h"
#include "ui/framework/resource_cache.h"
#include "workshop/table_exchange.h"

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
    baked_ = seen_ = times();
}

std::uint64_t ContentWatch::times() const {
    std::uint64_t sum = 0;
    std::error_code gone;  // set if an editor replaces files while the folder is being read
    for (fs::recursive_directory_iterator file(content_, gone), end; !gone && file != end;
         file.increment(gone)) {
        std::error_code ignored;
        const fs::file_time_type changed = file->last_write_time(ignored);
        if (!ignored) sum += static_cast<std::uint64_t>(changed.time_since_epoch().count());
    }
    return sum;
}

std::string ContentWatch::bake(const std::string& what) const {
    return "exec '" + build_.string() + "/bake' '" + content_.string() + "' '" + assets_.string() +
           "' " + what;
}

/// Starts compiling the data tables and converting the other content files in a separate process.
/// `look` loads the results when it has finished.
void ContentWatch::make() {
    // Stop rendering the map images for content authors. `look` starts this again after the build.
    if (painter_ != 0) {
        kill(painter_, SIGTERM);
        waitpid(painter_, nullptr, 0);
        painter_ = 0;
    }
    // If the build fails, print only the error messages, not the commands.
    maker_ = begin_command("told=$(cmake --build '" + build_.string() +
                           "' --target seirinki_things_again 2>&1) || { echo \"$told\" | "
                           "grep -vE '^(\\[|FAILED|cd |ninja)' >&2; exit 1; }; " +
                           bake("--game"));
}

void ContentWatch::look() {
    constexpr int kFramesBetween = 5;
    const bool free = app_.gamPha == kPhaseField && !scene_runs(app_);
    if (map_waits_ && free) {
        map_waits_ = false;
        enter_map_again(app_);
    }
    if (maker_ != 0) {
        int status = 1;
        if (waitpid(maker_, &status, WNOHANG) == 0) return;
        maker_ = 0;
        // Hide the error messages, because the bake in `make` has already printed them.
        painter_ = begin_command(bake("--makers 2>/dev/null"));
        if (status != 0) return;  // the reason was printed to the terminal
        exchange_tables(build_);
        forget_content(machine_, app_);
        map_waits_ = true;
    }
    if (++frames_ % kFramesBetween) return;
    // Wait until the times are the same in two checks, in case a file is still being written.
    const std::uint64_t now = times();
    if (std::exchange(seen_, now) != now || now == baked_) return;
    baked_ = now;
    make();
}

void forget_content(rt::Machine& machine, GameLib& app) {
    machine.resources.forget();
    app.monster_dat_tbl_stat.clear();
    for (int bundle = 0; bundle < kBundles; ++bundle) check_bundle(app, bundle);
    XdGUI::ResourceCache::Forget(app);
}

void enter_map_again(GameLib& app) {
    const int me = app.plyIdx;
    arrive_at(app, {app.gchr_x[me], app.gchr_y[me]}, app.gchr_muki[me] & 3, Entry::quietly);
    app.gamPha = kPhaseMapChange;
}

}  // namespace seirinki
