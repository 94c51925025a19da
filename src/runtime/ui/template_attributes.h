#pragma once

#include <stdexcept>
#include <string>

#include "runtime/ui/template_reader.h"

namespace rt::ui {

/// An error in a template, with file name and line number.
struct TemplateError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// These functions define the meaning of tags and attributes. All of them throw std::runtime_error
// for unknown names and invalid values.

/// Adds the components that belong to `tag` to a new object.
void begin_element(Object& object, const std::string& tag, TemplateReader& reader);
void set_attribute(Object& object, const std::string& name, const std::string& value,
                   TemplateReader& reader);
/// Sets the size and position of the object's box from the attributes x, y, w, h, left, right, top,
/// bottom and pivot.
void place_element(Object& object, const TemplateReader::Attributes& attributes);

}  // namespace rt::ui
