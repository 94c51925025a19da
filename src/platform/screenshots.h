#pragma once

#include <cstddef>
#include <filesystem>
#include <memory>
#include <string>
#include <vector>

#include "runtime/image.h"
#include "runtime/texture.h"

namespace seirinki {
struct GameLib;

/// The game's own folder among the user's pictures.
std::filesystem::path screenshot_folder();

/// The pictures that the game has saved in a folder, by name, oldest first. Whatever else lies
/// there isn't looked at.
class ScreenShotManager {
  public:
    /// A name ends with the time: year, month, day, hour, minute, second and thousandths.
    static constexpr std::size_t kTimeDigits = 17;

    explicit ScreenShotManager(std::filesystem::path folder);

    /// Saves a picture under the game's name and the time; "" when that failed.
    std::string OnScreenShot(const rt::Image& picture);
    const std::vector<std::string>& Path() const { return names_; }
    std::filesystem::path GetPath(std::size_t i) const { return folder_ / (names_.at(i) + ".png"); }
    /// A saved picture, which is read beside the game; none when it is gone, damaged or far larger
    /// than any window.
    std::shared_ptr<rt::Texture> ReadTexture(const std::string& name) const;
    /// Deletes a single one; false when it is still there.
    bool DeleteOne(const std::string& name);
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
