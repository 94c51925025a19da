/*
 * Loads templates on request and caches them on two levels: parsed files by name, and finished
 * objects that stay in the template scene. `find` hands the work to a `TemplateReader`, which has
 * access to `load_file` and `load_styles`; their exceptions end in `find` as a log entry and null.
 */
#include "runtime/ui/template.h"

#include <stdexcept>

#include "runtime/log.h"
#include "runtime/resources.h"
#include "runtime/ui/template_reader.h"

namespace rt::ui {

Templates::Templates(const Resources& resources, std::shared_ptr<Font> font)
    : resources_(resources), font_(std::move(font)) {}

// Defined here because destroying the files needs the complete `TemplateFile`, which the header
// only declares.
Templates::~Templates() = default;

void Templates::clear_cache() {
    templates_.clear();
    files_.clear();
}

void Templates::close_files() { files_.clear(); }

const Object* Templates::find(std::string_view name) {
    if (const auto found = templates_.find(name); found != templates_.end()) return found->second;
    try {
        // The right side is evaluated first, so a failed read leaves no entry and the next request
        // tries again.
        return templates_[std::string(name)] = &TemplateReader(*this).read(std::string(name));
    } catch (const std::runtime_error& error) {
        log_once(error.what());
        return nullptr;
    }
}

/// Returns a parsed file. Each file is only read once, because many templates include the same
/// blocks.
const TemplateFile& Templates::load_file(const std::string& name) {
    if (const auto found = files_.find(name); found != files_.end()) return *found->second;
    auto file = std::make_unique<TemplateFile>();
    file->path = name + ".xml";
    file->text = resources_.text(file->path);
    if (file->text.empty()) throw std::runtime_error("missing template: " + file->path);
    const auto result = file->xml.load_buffer(file->text.data(), file->text.size());
    if (!result)
        throw std::runtime_error(file->location_prefix(result.offset) + result.description());
    // Only stored after parsing has succeeded, so a broken file is never cached.
    return *(files_[name] = std::move(file));
}

pugi::xml_node Templates::load_styles(const std::string& folder) {
    // `folder` must be empty or end with its separator.
    const std::string name = folder + "styles";
    // A folder without styles is treated like one with an empty file.
    if (!files_.contains(name) && resources_.find(name + ".xml").empty()) {
        files_[name] = std::make_unique<TemplateFile>();
    }
    return load_file(name).xml.document_element();
}

}  // namespace rt::ui
