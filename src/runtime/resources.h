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
using PngSource = std::function<std::vector<std::byte>(std::size_t max_size)>;

/// The game's files, by name. A name is a path inside the assets folder, with "/" as separator. The
/// extension is optional: "sheets/title" finds sheets/title.png when a texture is requested.
///
/// If a file is missing or corrupted, the functions return null and log its name once. Each file is
/// loaded once and shared. It is released when it is no longer used.
class Resources {
  public:
    /// When image files are read: in the background as soon as they are requested, or when they are
    /// first drawn.
    enum class ImageLoading { in_background, when_drawn };
    explicit Resources(std::filesystem::path folder) : folder_(std::move(folder)) {}
    ImageLoading image_loading = ImageLoading::in_background;

    /// Returns the path of a file, or an empty path if it doesn't exist.
    std::filesystem::path find(std::string_view name, std::string_view extension = "") const;
    /// Return the content of a file, or nothing if it doesn't exist.
    std::vector<std::byte> bytes(std::string_view name, std::string_view extension = "") const;
    std::string text(std::string_view name, std::string_view extension = "") const;

    std::shared_ptr<Texture> texture(std::string_view name);  ///< from a .png file
    /// Creates a texture from a PNG file that the caller provides. Throws std::runtime_error if the
    /// file is corrupted.
    std::shared_ptr<Texture> create_texture(const PngSource& file) const;
    std::shared_ptr<Model> model(std::string_view name);       ///< from a .glb file
    std::shared_ptr<const Clip> sound(std::string_view name);  ///< from an .ogg file
    std::shared_ptr<Effect> effect(std::string_view name);     ///< from an .effect file
    /// Loads a .material file: a text file with the lines `shader NAME`, `texture NAME` and
    /// `_Parameter X [Y Z W]`.
    std::shared_ptr<Material> material(std::string_view name);
    /// Loads an .animator file.
    std::shared_ptr<const AnimatorPlan> animator_plan(std::string_view name);

    /// Clears the cache, so that files are read again the next time they are requested. Objects
    /// that were returned earlier stay unchanged.
    void clear_cache() { loaded_.clear(); }

  private:
    template <class T>
    std::shared_ptr<T> load(
        std::string_view name, std::string_view extension,
        const std::function<std::shared_ptr<T>(const std::filesystem::path&)>& read);

    std::filesystem::path folder_;
    /// The loaded files, by name and extension.
    std::map<std::string, std::weak_ptr<const void>, std::less<>> loaded_;
};

}  // namespace rt
