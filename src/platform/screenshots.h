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

/// The screenshots in a folder, sorted by name, so that the oldest comes first. Other files in the
/// folder are ignored.
class ScreenShotManager {
  public:
    /// Number of digits at the end of a name: year, month, day, hour, minute, second and
    /// milliseconds.
    static constexpr std::size_t kTimeDigits = 17;

    explicit ScreenShotManager(std::filesystem::path folder);

    /// Saves a picture and returns its name, which consists of the game's name and the time.
    /// Returns "" if that failed.
    std::string OnScreenShot(const rt::Image& screenshot);
    const std::vector<std::string>& Path() const { return names_; }
    std::filesystem::path GetPath(std::size_t i) const { return folder_ / (names_.at(i) + ".png"); }
    /// Returns a saved picture, which is loaded in the background. Returns null if the file is
    /// missing, corrupted or far larger than any window.
    std::shared_ptr<rt::Texture> ReadTexture(const std::string& name) const;
    /// Deletes a single picture. Returns false if the file still exists.
    bool DeleteOne(const std::string& name);
    /// Deletes the pictures from index `offset` on. If `offset` is `share_offset`, these are the
    /// pictures that were taken since this object was created.
    void Delete(std::size_t offset);
    /// Reads the folder again. Returns true if the user has deleted pictures in the meantime.
    bool ResumeCheck();

    std::size_t share_offset = 0;

  private:
    std::vector<std::string> FindAll() const;

    std::filesystem::path folder_;
    std::vector<std::string> names_;
};

/// Saves a screenshot and notifies the player.
void save_screenshot(GameLib& app, const rt::Image& screenshot);

}  // namespace seirinki
