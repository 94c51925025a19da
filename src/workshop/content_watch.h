#pragma once

#include <filesystem>

namespace rt {
class Machine;
}

namespace seirinki {
struct GameLib;

/// For makers: bakes their content whenever a file in it has changed, and shows the result where
/// the player stands. What can't be baked is told on the terminal, and the game goes on as it was.
class ContentWatch {
  public:
    /// `bake` lies beside the game. Throws std::runtime_error when there is no such content.
    ContentWatch(rt::Machine& machine, GameLib& app, std::filesystem::path content,
                 std::filesystem::path assets);

    /// Looks several times a second; call it once a frame.
    void look();

  private:
    std::filesystem::file_time_type newest() const;
    bool bake() const;

    rt::Machine& machine_;
    GameLib& app_;
    std::filesystem::path content_, assets_;
    std::filesystem::file_time_type baked_, seen_;
    int frames_ = 0;
    bool map_waits_ = false;  ///< until no scene, menu or battle is in the way
};

/// Forgets everything that was read, so that screens and maps are read anew when they next open.
void forget_content(rt::Machine& machine, GameLib& app);
/// Enters the map anew where the party stands.
void enter_map_again(GameLib& app);

}  // namespace seirinki
