#pragma once

#include <cstddef>
#include <filesystem>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace rt {

class Clip;
class Effect;
class Material;
class Model;
class Texture;
struct AnimatorPlan;
using PictureFile = std::function<std::vector<std::byte>(std::size_t most)>;

/// The game's files, by name. A name is a path below the assets folder with "/", with or without
/// its ending: "sheets/title" finds sheets/title.png when a picture is asked for.
///
/// A missing or damaged file gives none, and one line in the log that names it. Each file is loaded
/// once, shared by all who use it, and released with the last of them.
class Resources {
  public:
    /// When picture files are read: in the background as soon as they are asked for, or when they
    /// are first drawn.
    enum class Pictures { when_loaded, when_drawn };
    explicit Resources(std::filesystem::path folder) : folder_(std::move(folder)) {}
    Pictures pictures = Pictures::when_loaded;

    /// The path of a file; empty when there is no such file.
    std::filesystem::path find(std::string_view name, std::string_view ending = "") const;
    /// The content of a file; empty when there is no such file.
    std::vector<std::byte> bytes(std::string_view name, std::string_view ending = "") const;
    std::string text(std::string_view name, std::string_view ending = "") const;

    std::shared_ptr<Texture> texture(std::string_view name);  ///< .png
    /// Makes a texture from a PNG picture that comes from elsewhere. Throws std::runtime_error when
    /// it is damaged.
    std::shared_ptr<Texture> picture(const PictureFile& file) const;
    std::shared_ptr<Model> model(std::string_view name);       ///< .glb
    std::shared_ptr<const Clip> sound(std::string_view name);  ///< .ogg
    std::shared_ptr<Effect> effect(std::string_view name);     ///< .effect
    /// .material, a text file with the lines `shader NAME`, `texture NAME` and `_Parameter X [Y Z
    /// W]`.
    std::shared_ptr<Material> material(std::string_view name);
    std::shared_ptr<const AnimatorPlan> animator_plan(std::string_view name);  ///< .animator

    /// Has every file read anew when it is asked for again. Objects that were handed out before
    /// stay as they are.
    void forget() { loaded_.clear(); }

  private:
    template <class T>
    std::shared_ptr<T> load(
        std::string_view name, std::string_view ending,
        const std::function<std::shared_ptr<T>(const std::filesystem::path&)>& read);

    std::filesystem::path folder_;
    std::map<std::string, std::weak_ptr<const void>, std::less<>> loaded_;  ///< by name and ending
};

}  // namespace rt
