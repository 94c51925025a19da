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

/// Screens as people write them, in XML; docs/screens.md tells how.
///
/// A template stands on a shelf, where nothing runs; clone it into a scene. What is wrong with a
/// file is told once, with its line, and the file counts as missing.
class Templates {
  public:
    Templates(const Resources& resources, std::shared_ptr<Font> font);
    ~Templates();
    Templates(const Templates&) = delete;
    Templates& operator=(const Templates&) = delete;

    /// Where the names of sprites lead.
    std::function<SpritePtr(std::string_view name)> sprites;
    /// Called for every element when it is made, with its tag, for components of the program's own.
    std::function<void(Object& object, std::string_view tag)> finish;

    /// The template in the file NAME.xml; none when there is no such file or it is wrong.
    const Object* find(std::string_view name);
    /// Files are kept, for many have parts in common. Once the templates have been read they only
    /// take room.
    void close_files();
    /// Templates are read anew from now on. Those that were made stay for who uses them.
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
