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

/// Reads screens that people write in XML; docs/screens.md tells how.
///
/// A template is kept on a shelf, where nothing runs; clone it into a scene. A mistake in a file is
/// logged once, with its line, and the file counts as missing.
class Templates {
  public:
    Templates(const Resources& resources, std::shared_ptr<Font> font);
    ~Templates();
    Templates(const Templates&) = delete;
    Templates& operator=(const Templates&) = delete;

    /// Finds a sprite by its name.
    std::function<SpritePtr(std::string_view name)> sprites;
    /// Called for every element when it is made, with its tag, for components of the program's own.
    std::function<void(Object& object, std::string_view tag)> finish;

    /// The template in the file NAME.xml; none when there is no such file or it is wrong.
    const Object* find(std::string_view name);
    /// Frees the files that were read. They are kept at first, because many templates have parts in
    /// common, but aren't needed once all templates have been read.
    void close_files();
    /// Has templates read anew from now on. Those that were made before stay valid.
    void forget();

  private:
    friend class TemplateReader;
    const TemplateFile& file(const std::string& name);
    /// The styles in the file "styles.xml" of a folder, if it has one.
    pugi::xml_node styles(const std::string& folder);

    const Resources& resources_;
    std::shared_ptr<Font> font_;
    std::map<std::string, std::unique_ptr<TemplateFile>, std::less<>> files_;
    std::map<std::string, Object*, std::less<>> made_;
    Scene shelf_{Scene::Kind::shelf};
};

}  // namespace rt::ui
