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

/// The game's own folder in the user's picture folder.
std::filesystem::path screenshot_folder();

/// The pictures that the game has saved in a folder, by name, oldest first. Other files in the
/// folder are ignored.
class ScreenShotManager {
  public:
    /// A name ends with the time: year, month, day, hour, minute, second and thousandths.
    static constexpr std::size_t kTimeDigits = 17;

    explicit ScreenShotManager(std::filesystem::path folder);

    /// Saves a picture and returns its name, which is the game's name and the time; "" when that
    /// failed.
    std::string OnScreenShot(const rt::Image& picture);
    const std::vector<std::string>& Path() const { return names_; }
    std::filesystem::path GetPath(std::size_t i) const { return folder_ / (names_.at(i) + ".png"); }
    /// Returns a saved picture, which is loaded in the background. Null when it is gone, damaged or
    /// far larger than any window.
    std::shared_ptr<rt::Texture> ReadTexture(const std::string& name) const;
    /// Deletes a single picture; false when it is still there.
    bool DeleteOne(const std::string& name);
    /// Deletes the pictures from number `offset` on. Those before `share_offset` were there at the
    /// start.
    void Delete(std::size_t offset);
    /// Looks into the folder again. True when the user has deleted pictures in the meantime.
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
