#include "runtime/material.h"

#include <algorithm>

namespace rt {

void Parameters::put(std::string_view name, Value value) {
    const auto known = std::ranges::find(values_, name, &Named::name);
    if (known != values_.end()) {
        known->value = std::move(value);
    } else {
        values_.push_back({std::string(name), std::move(value)});
    }
}

const Parameters::Value* Parameters::find(std::string_view name) const {
    const auto known = std::ranges::find(values_, name, &Named::name);
    return known == values_.end() ? nullptr : &known->value;
}

float Parameters::number(std::string_view name, float otherwise) const {
    const Value* value = find(name);
    const float* number = value ? std::get_if<float>(value) : nullptr;
    return number ? *number : otherwise;
}

Colour Parameters::colour(std::string_view name, const Colour& otherwise) const {
    const Value* value = find(name);
    const Vec4* v = value ? std::get_if<Vec4>(value) : nullptr;
    return v ? Colour{v->x, v->y, v->z, v->w} : otherwise;
}

std::shared_ptr<Texture> Parameters::texture(std::string_view name) const {
    const Value* value = find(name);
    const auto* texture = value ? std::get_if<std::shared_ptr<Texture>>(value) : nullptr;
    return texture ? *texture : nullptr;
}

Material::Material(std::string_view shader) { set_shader(shader); }

}  // namespace rt
