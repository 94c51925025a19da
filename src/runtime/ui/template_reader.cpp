/*
 * Turns an XML template into a tree of objects. `read` loads the file and calls `build` on its
 * root element, which recurses through `build_children`; `include` swaps in an element from a
 * block's file and continues with a new Scope. Scopes are chained through `outer`, so that
 * contents written in one file but placed inside another still use the parameters of their own
 * file. Links between objects are only collected during the build and are resolved once the whole
 * tree exists.
 */
#include "runtime/ui/template_reader.h"

#include <algorithm>
#include <stdexcept>

#include "runtime/ui/binder.h"
#include "runtime/ui/box.h"
#include "runtime/ui/template_attributes.h"

namespace rt::ui {
namespace {

using Attribute = TemplateReader::Attribute;
using Attributes = TemplateReader::Attributes;

// The result points into `attributes`, so it is invalid once the vector grows or loses elements.
const std::string* find(const Attributes& attributes, std::string_view name) {
    const auto found = std::ranges::find(attributes, name, &Attribute::name);
    return found == attributes.end() ? nullptr : &found->value;
}

// A replaced value stays at its old position. `create_element` applies the attributes in list
// order.
void set(Attributes& attributes, const Attribute& attribute) {
    const auto found = std::ranges::find(attributes, attribute.name, &Attribute::name);
    if (found == attributes.end()) {
        attributes.push_back(attribute);
    } else {
        found->value = attribute.value;
    }
}

/// Replaces each "$name" with its value. "$$" becomes a dollar sign.
std::string substitute_parameters(std::string_view text, const Attributes& values) {
    std::string result;
    while (true) {
        const std::size_t dollar = text.find('$');
        result += text.substr(0, dollar);
        if (dollar == text.npos) return result;
        text.remove_prefix(dollar + 1);
        if (text.starts_with('$')) {
            result += '$';
            text.remove_prefix(1);
            continue;
        }
        // The name is the longest run of letters, digits and underscores: "$size2px" looks up
        // "size2px", "$size-2" looks up "size". A lone "$" gives an empty name and ends in the
        // error below.
        std::size_t length = 0;
        while (length < text.size() &&
               (std::isalnum(static_cast<unsigned char>(text[length])) || text[length] == '_')) {
            ++length;
        }
        const std::string* value = find(values, text.substr(0, length));
        if (!value)
            throw std::runtime_error("there is no value for $" +
                                     std::string(text.substr(0, length)));
        // The value isn't scanned again, so a dollar sign in it stays as it is.
        result += *value;
        text.remove_prefix(length);
    }
}

Attributes attributes_of(pugi::xml_node node, const Attributes& values) {
    Attributes attributes;
    for (const pugi::xml_attribute attribute : node.attributes()) {
        attributes.push_back({attribute.name(), substitute_parameters(attribute.value(), values)});
    }
    return attributes;
}

pugi::xml_node first_element(pugi::xml_node node) {
    return node.find_child([](pugi::xml_node n) { return n.type() == pugi::node_element; });
}

}  // namespace

std::string TemplateFile::location_prefix(std::ptrdiff_t offset) const {
    const auto end = text.begin() + std::clamp<std::ptrdiff_t>(offset, 0, std::ssize(text));
    return path + ":" + std::to_string(1 + std::count(text.begin(), end, '\n')) + ": ";
}

SpritePtr TemplateReader::sprite(const std::string& name) const {
    return templates_.find_sprite ? templates_.find_sprite(name) : nullptr;
}

// Stores the current location too, because `location_` has moved on by the time `resolve_links`
// reports an error. Only a reference to `from` is kept, so that object has to exist until then.
void TemplateReader::link(Object& from, const std::string& path,
                          std::function<void(Object&)> on_found) {
    links_.push_back({from, path, std::move(on_found), location_});
}

Object& TemplateReader::read(const std::string& name) {
    const TemplateFile& file = templates_.load_file(name);
    const std::size_t slash = name.rfind('/');
    // Keeps the slash: "menus/main" gives "menus/". Without a slash, `slash + 1` below wraps to 0
    // and the root gets the whole name.
    folder_ = slash == name.npos ? "" : name.substr(0, slash + 1);
    Object& template_root = templates_.template_scene_.create(name);
    try {
        const Scope scope{.file = file, .parameters = {}};
        const Attributes no_extra_attributes;
        Object& root =
            build(file.xml.document_element(), scope, &template_root, no_extra_attributes);
        if (!file.xml.document_element().attribute("name")) root.name = name.substr(slash + 1);
        resolve_links(root);
        root.add<PathIndex>();
        return root;
    } catch (...) {
        template_root.destroy_now();
        throw;
    }
}

Object& TemplateReader::build(pugi::xml_node node, const Scope& scope, Object* parent,
                              const Attributes& extra_attributes) {
    // A local copy, because building the children overwrites `location_`. Errors that arise after
    // them still get this element's line.
    const std::string location = scope.file.location_prefix(node.offset_debug());
    location_ = location;  // until the elements inside this one are built
    try {
        if (std::string_view(node.name()) == "include")
            return include(node, scope, parent, extra_attributes);
        Attributes attributes = attributes_of(node, scope.parameters);
        for (const Attribute& attribute : extra_attributes) set(attributes, attribute);
        Object& object = create_element(node, attributes, parent);
        build_children(node, scope, object);
        // Runs after the children are built. An include has returned above, so the callback gets
        // the element that it built, not the include itself.
        if (templates_.on_element_created) templates_.on_element_created(object, node.name());
        return object;
    } catch (const TemplateError&) {
        // An error from a nested element already has its location. TemplateError derives from
        // std::runtime_error, so without this handler each enclosing element would add another
        // prefix.
        throw;
    } catch (const std::runtime_error& error) {
        throw TemplateError(location + error.what());
    }
}

void TemplateReader::build_children(pugi::xml_node node, const Scope& scope, Object& parent) {
    for (const pugi::xml_node child : node.children()) {
        if (child.type() != pugi::node_element) continue;
        // Only a block's scope has an `outer`. In the template's own file, a slot is built like
        // any other element.
        if (std::string_view(child.name()) == "slot" && scope.outer) {
            scope.slot_used = true;  // `include` then doesn't add the contents at the end
            // The contents use the including file's scope, so a "$name" or a slot in them refers
            // to that file. A block with two slots gets the contents twice.
            build_children(scope.include_node, *scope.outer, parent);
        } else {
            build(child, scope, &parent, {});
        }
    }
}

/// Builds the block named by an include element. A block's file contains a root element with the
/// default values of the block's "$name" parameters, and inside it the element to build. Attributes
/// of the include element replace the default values. If the block has no parameter with an
/// attribute's name, the attribute is set on the built element instead. The contents of the include
/// element replace the block's <slot/>, or are added at the end of the built element.
Object& TemplateReader::include(pugi::xml_node node, const Scope& scope, Object* parent,
                                const Attributes& extra_attributes) {
    constexpr int kMaxIncludeDepth = 20;
    ++depth_;
    // Counts nesting, not the total: includes side by side don't add up, but the 21st level
    // throws. Without a limit, a block that includes itself would recurse endlessly.
    if (depth_ > kMaxIncludeDepth)
        throw std::runtime_error("these blocks include each other in a circle");
    Attributes include_attributes = attributes_of(node, scope.parameters);
    for (const Attribute& attribute : extra_attributes) set(include_attributes, attribute);
    const std::string* block_name = find(include_attributes, "block");
    if (!block_name) throw std::runtime_error("<include> needs the attribute \"block\"");
    // `folder_` stays the template's folder inside blocks too. For "menus/main", the block
    // "button" is "menus/blocks/button", even if another block includes it.
    const TemplateFile& file = templates_.load_file(folder_ + "blocks/" + *block_name);
    const pugi::xml_node block = file.xml.document_element();
    Scope block_scope{file, attributes_of(block, scope.parameters), node, &scope};
    Attributes element_attributes;
    // If the block's root has size="10", an include with size="20" and x="5" changes the parameter
    // to 20 and passes x on to the element.
    for (const Attribute& attribute : include_attributes) {
        if (attribute.name == "block") continue;
        set(find(block_scope.parameters, attribute.name) ? block_scope.parameters
                                                         : element_attributes,
            attribute);
    }
    const pugi::xml_node element = first_element(block);
    if (!element) throw std::runtime_error("the block " + *block_name + " is empty");
    Object& object = build(element, block_scope, parent, element_attributes);
    if (!block_scope.slot_used) build_children(node, scope, object);
    --depth_;
    return object;
}

/// Adds attributes that an element doesn't set itself, first from the style that it names, then
/// from the style for its tag. If the element sets the distances from both sides, the width in a
/// style is ignored.
void TemplateReader::add_style(const std::string& tag, Attributes& attributes) {
    // Checked before styles are merged, so a left or right that comes from a style doesn't count.
    const bool has_left_and_right = find(attributes, "left") && find(attributes, "right");
    const auto add = [&](pugi::xml_node style) {
        for (const pugi::xml_attribute attribute : style.attributes()) {
            const std::string_view name = attribute.name();
            // Attributes that are already present win. A style's name only identifies the style
            // and must not reach the object.
            if (name == "name" || (name == "w" && has_left_and_right) || find(attributes, name))
                continue;
            attributes.push_back({attribute.name(), attribute.value()});
        }
    };
    const pugi::xml_node styles = templates_.load_styles(folder_);
    const std::string* name = find(attributes, "style");
    if (name) {
        const pugi::xml_node style = styles.find_child_by_attribute("style", "name", name->c_str());
        if (!style) throw std::runtime_error("there is no style " + *name);
        // Has to follow the last use of `name`, which points into this vector.
        std::erase_if(attributes, [](const Attribute& a) { return a.name == "style"; });
        add(style);
    }
    add(styles.child(tag.c_str()));
}

Object& TemplateReader::create_element(pugi::xml_node node, Attributes attributes, Object* parent) {
    const std::string tag = node.name();
    add_style(tag, attributes);
    const std::string* name = find(attributes, "name");
    Object& object = templates_.template_scene_.create(name ? *name : tag, parent);
    object.add<Box>();
    begin_element(object, tag, *this);
    for (const Attribute& attribute : attributes) {
        set_attribute(object, attribute.name, attribute.value, *this);
    }
    place_element(object, attributes);
    return object;
}

void TemplateReader::resolve_links(Object& root) {
    // `on_found` must not call `link`, because adding to `links_` would invalidate this loop.
    for (const Link& link : links_) {
        Object* found = Mapper(link.from).find(link.path);
        if (!found) found = Mapper(root).find(link.path);
        if (!found) throw TemplateError(link.location + "there is no object " + link.path);
        link.on_found(*found);
    }
}

}  // namespace rt::ui
