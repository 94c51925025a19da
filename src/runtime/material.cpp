/*
 * Stores shader parameters as a plain list searched from the front, in which each name occurs once
 * because a repeated name replaces the earlier value.
 */
#include "runtime/material.h"

#include <algorithm>

namespace rt {

void Parameters::put(std::string_view name, Value value) {
    const auto found = std::ranges::find(values_, name, &Named::name);
    if (found != values_.end()) {
        found->value = std::move(value);
    } else {
        values_.push_back({std::string(name), std::move(value)});
    }
}

const Parameters::Value* Parameters::find(std::string_view name) const {
    const auto found = std::ranges::find(values_, name, &Named::name);
    return found == values_.end() ? nullptr : &found->value;
}

// Only a value stored as Vec4 counts as a colour; a float or texture under this name gives the
// fallback.
Colour Parameters::colour(std::string_view name, const Colour& fallback) const {
    const Value* value = find(name);
    const Vec4* v = value ? std::get_if<Vec4>(value) : nullptr;
    return v ? Colour{v->x, v->y, v->z, v->w} : fallback;
}

Material::Material(std::string_view shader) { set_shader(shader); }

}  // namespace rt
