#pragma once

#include <functional>
#include <pugixml.hpp>
#include <string>
#include <vector>

#include "runtime/ui/template.h"

namespace rt::ui {

struct TemplateFile {
    std::string path;
    std::string text;
    pugi::xml_document xml;

    /// Returns "FILE:LINE: " for an offset in the text.
    std::string location_prefix(std::ptrdiff_t offset) const;
};

/// Builds one template. Any error stops it with a std::runtime_error that contains the file name
/// and line number.
class TemplateReader {
  public:
    explicit TemplateReader(Templates& templates) : templates_(templates) {}

    /// The attributes of one element, after applying includes and parameters.
    struct Attribute {
        std::string name, value;
    };
    using Attributes = std::vector<Attribute>;

    Object& read(const std::string& name);

    SpritePtr sprite(const std::string& name) const;
    const std::shared_ptr<Font>& font() const { return templates_.font_; }
    /// Calls `on_found` with the object at `path` once all objects have been created. The path is
    /// searched below `from` first, then anywhere.
    void link(Object& from, const std::string& path, std::function<void(Object&)> on_found);

  private:
    /// The file that is being read, and the values of its "$name" parameters.
    struct Scope {
        const TemplateFile& file;
        Attributes parameters;
        /// The include element whose contents replace the block's <slot/>.
        pugi::xml_node include_node{};
        const Scope* outer = nullptr;  ///< the scope of the contents of `include_node`
        mutable bool slot_used = false;
    };
    struct Link {
        Object& from;
        std::string path;
        std::function<void(Object&)> on_found;
        std::string location;
    };

    Object& build(pugi::xml_node node, const Scope& scope, Object* parent,
                  const Attributes& extra_attributes);
    Object& include(pugi::xml_node node, const Scope& scope, Object* parent,
                    const Attributes& extra_attributes);
    Object& create_element(pugi::xml_node node, Attributes attributes, Object* parent);
    void add_style(const std::string& tag, Attributes& attributes);
    void build_children(pugi::xml_node node, const Scope& scope, Object& parent);
    void resolve_links(Object& root);

    Templates& templates_;
    std::string folder_;
    std::string location_;  ///< file name and line number of the current element
    std::vector<Link> links_;
    int depth_ = 0;
};

}  // namespace rt::ui
