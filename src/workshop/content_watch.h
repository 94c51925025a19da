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

/// For people who edit content: rebuilds tables and baked files whenever a content file changes,
/// while the game runs, and shows the result where the player stands. If something can't be baked,
/// the reason appears on the terminal and the game goes on unchanged.
class ContentWatch {
  public:
    /// The game has to run from its build folder. Throws std::runtime_error if `content` isn't a
    /// content folder.
    ContentWatch(rt::Machine& machine, GameLib& app, std::filesystem::path content,
                 std::filesystem::path assets);

    /// Checks for changes several times a second; call it once a frame.
    void look();

  private:
    /// The sum of all files' modification times. The newest time alone wouldn't do: a file dated in
    /// the future would hide every later edit.
    std::uint64_t times() const;
    std::string bake(const std::string& what) const;
    void make();

    rt::Machine& machine_;
    GameLib& app_;
    std::filesystem::path content_, assets_, build_;
    std::uint64_t baked_, seen_;  ///< `times` at the last bake and at the last check
    int frames_ = 0;
    pid_t maker_ = 0;  ///< the process that rebuilds what has changed; 0 if none runs
    /// The process that then paints the pictures for map makers, while the game goes on; 0 if none
    /// runs.
    pid_t painter_ = 0;
    /// The map will be entered again once no scene, menu or battle is in the way.
    bool map_waits_ = false;
};

/// Drops everything that was read, so that screens and maps are read anew when they next open.
void forget_content(rt::Machine& machine, GameLib& app);
/// Enters the map anew where the party stands.
void enter_map_again(GameLib& app);

}  // namespace seirinki
