#pragma once

#include <stdexcept>
#include <string>

#include "runtime/ui/template_reader.h"

namespace rt::ui {

/// A mistake in a template, with file and line.
struct TemplateError : std::runtime_error {
    using std::runtime_error::runtime_error;
};

// Give tags and attributes their meaning. All throw std::runtime_error for what they don't know.

/// Gives a new object the components of its tag.
void begin_element(Object& object, const std::string& tag, TemplateReader& reader);
void set_attribute(Object& object, const std::string& name, const std::string& value,
                   TemplateReader& reader);
/// Size and place of its box from x, y, w, h, left, right, top, bottom and pivot.
void place_element(Object& object, const TemplateReader::Attributes& attributes);

}  // namespace rt::ui
