#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>

#include "runtime/scene.h"
#include "runtime/ui/sprite.h"

namespace pugi {
class xml_node;
}

namespace rt {
class Font;
class Resources;
}  // namespace rt

namespace rt::ui {

struct TemplateFile;

/// Reads screens written in XML; docs/screens.md describes the format.
///
/// The templates are stored in a scene of their own in which nothing runs; clone them into a live
/// scene to use them. An error in a file is logged once with its line number, and the file is
/// treated as missing.
class Templates {
  public:
    Templates(const Resources& resources, std::shared_ptr<Font> font);
    ~Templates();
    Templates(const Templates&) = delete;
    Templates& operator=(const Templates&) = delete;

    /// Finds a sprite by its name.
    std::function<SpritePtr(std::string_view name)> find_sprite;
    /// Called for each new element with its tag, so that the program can add its own components.
    std::function<void(Object& object, std::string_view tag)> on_element_created;

    /// Returns the template in the file NAME.xml, or null if the file doesn't exist or contains an
    /// error.
    const Object* find(std::string_view name);
    /// Frees the parsed XML files. They are cached because many templates share parts, but are no
    /// longer needed once all templates have been read.
    void close_files();
    /// Clears the cache, so that templates are read again the next time they are requested.
    /// Existing templates stay valid.
    void clear_cache();

  private:
    friend class TemplateReader;
    const TemplateFile& load_file(const std::string& name);
    /// Returns the styles in the file "styles.xml" of a folder, if it exists.
    pugi::xml_node load_styles(const std::string& folder);

    const Resources& resources_;
    std::shared_ptr<Font> font_;
    std::map<std::string, std::unique_ptr<TemplateFile>, std::less<>> files_;
    std::map<std::string, Object*, std::less<>> templates_;
    Scene template_scene_{Scene::Kind::templates};
};

}  // namespace rt::ui
