#pragma once

#include <sys/types.h>

#include <cstdint>
#include <filesystem>
#include <string>

namespace rt {
class Machine;
}

namespace seirinki {
struct GameLib;

/// Live reload for content editors. While the game runs, rebuilds tables and baked files whenever a
/// content file changes, then reloads the current map to show the result. If the build fails,
/// prints the reason to the terminal and leaves the game unchanged.
class ContentWatch {
  public:
    /// The game must run from its build folder. Throws std::runtime_error if `content` isn't a
    /// content folder.
    ContentWatch(rt::Machine& machine, GameLib& app, std::filesystem::path content,
                 std::filesystem::path assets);

    /// Checks for changes several times a second. Call once per frame.
    void update();

  private:
    /// Returns a number that changes whenever a content file changes: the sum of all modification
    /// times. The newest time alone wouldn't be enough, because a file dated in the future would
    /// hide all later edits.
    std::uint64_t content_fingerprint() const;
    /// Starts a shell script in the background.
    pid_t start_script(const char* script) const;
    void start_build();
    /// Loads the results of the build if it has finished. Returns whether there were any.
    bool finish_build();

    rt::Machine& machine_;
    GameLib& app_;
    std::filesystem::path content_, assets_, build_;
    /// `content_fingerprint` at the last build and at the last check.
    std::uint64_t built_content_, checked_content_;
    int frames_ = 0;
    pid_t build_process_ = 0;  ///< the process that rebuilds the changed content, or 0
    /// The process that afterwards renders the map images for content editors in the background, or
    /// 0.
    pid_t render_process_ = 0;
    /// The map has to be reloaded as soon as the party is on a map and no scene is running.
    bool needs_map_reload_ = false;
};

/// Clears all cached content, so that screens and maps are read from disk when they next open.
void clear_content_cache(rt::Machine& machine, GameLib& app);
/// Reloads the map, with the party at its current position.
void reload_map(GameLib& app);

}  // namespace seirinki
