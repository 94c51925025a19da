#pragma once

#include <cstddef>
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace rt {

class Texture;

/// The game's files, by name. A name is a path below the assets folder with "/", with or without
/// its ending: "sheets/title" finds sheets/title.png when a picture is asked for.
///
/// What is missing or damaged gives none, and one line in the log that names the file.
class Resources {
  public:
    explicit Resources(std::filesystem::path folder) : folder_(std::move(folder)) {}

    /// The file itself; empty when there is none.
    std::filesystem::path find(std::string_view name, std::string_view ending = "") const;
    /// A whole file; empty when there is none.
    std::vector<std::byte> bytes(std::string_view name, std::string_view ending = "") const;
    std::string text(std::string_view name, std::string_view ending = "") const;

    /// A picture, shared by everyone who holds it and gone with the last of them.
    std::shared_ptr<Texture> texture(std::string_view name);

  private:
    std::filesystem::path folder_;
    std::map<std::string, std::weak_ptr<Texture>, std::less<>> textures_;
};

}  // namespace rt
