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

/// For makers: makes tables and baked files whenever a file of their content has changed, while the
/// game goes on, and shows the result where the player stands. What can't be baked is told on the
/// terminal, and the game goes on as it was.
class ContentWatch {
  public:
    /// The game runs where it was built. Throws std::runtime_error when there is no such content.
    ContentWatch(rt::Machine& machine, GameLib& app, std::filesystem::path content,
                 std::filesystem::path assets);

    /// Looks several times a second; call it once a frame.
    void look();

  private:
    /// Of all files, added up: the newest may lie ahead of the clock and would hide each edit.
    std::uint64_t times() const;
    std::string bake(const std::string& what) const;
    void make();

    rt::Machine& machine_;
    GameLib& app_;
    std::filesystem::path content_, assets_, build_;
    std::uint64_t baked_, seen_;  ///< `times` then
    int frames_ = 0;
    pid_t maker_ = 0;         ///< the process that makes what has changed
    pid_t painter_ = 0;       ///< the one that paints pictures for makers while the game goes on
    bool map_waits_ = false;  ///< until no scene, menu or battle is in the way
};

/// Forgets everything that was read, so that screens and maps are read anew when they next open.
void forget_content(rt::Machine& machine, GameLib& app);
/// Enters the map anew where the party stands.
void enter_map_again(GameLib& app);

}  // namespace seirinki
