#pragma once

#include <cstddef>
#include <filesystem>
#include <string>
#include <vector>

#include "runtime/image.h"

namespace seirinki {
struct GameLib;

/// The game's own folder among the user's pictures.
std::filesystem::path screenshot_folder();

/// The pictures saved in a folder, by name, oldest first.
class ScreenShotManager {
  public:
    explicit ScreenShotManager(std::filesystem::path folder);

    /// Saves a picture under the game's name and the time; "" when that failed.
    std::string OnScreenShot(const rt::Image& picture);
    const std::vector<std::string>& Path() const { return names_; }
    std::filesystem::path GetPath(std::size_t i) const { return folder_ / (names_.at(i) + ".png"); }
    /// A saved picture; an empty one when it is gone or damaged.
    rt::Image ReadTexture(const std::string& name) const;
    /// Deletes the pictures from this one on; those before `share_offset` were there at the start.
    void Delete(std::size_t offset);
    /// Looks again. True when the user has deleted some in the meantime.
    bool ResumeCheck();

    std::size_t share_offset = 0;

  private:
    std::vector<std::string> FindAll() const;

    std::filesystem::path folder_;
    std::vector<std::string> names_;
};

/// Saves a picture of the screen and tells the player.
void save_screenshot(GameLib& app, const rt::Image& picture);

}  // namespace seirinki
