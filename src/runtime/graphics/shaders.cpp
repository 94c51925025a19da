#include "runtime/material.h"

namespace rt {

bool Material::known(std::string_view) { return true; }

void Material::set_shader(std::string_view shader) { shader_ = shader; }

}  // namespace rt
