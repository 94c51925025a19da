#pragma once

#include <span>
#include <string_view>

#include "runtime/material.h"

namespace rt {

/// A fragment shader with the settings that its materials start with.
///
/// `code` declares its own parameters as uniforms and fills `result`, whose colours are multiplied
/// by their opacity. `kFragmentHead` is put before it.
struct Shader {
    struct Default {
        std::string_view name;
        Vec4 value;
    };

    std::string_view name;
    std::string_view code;
    Blend blend = Blend::alpha;
    bool depth_test = false;
    bool depth_write = false;
    Cull cull = Cull::none;
    /// Shorter code that does the same where `tint` is white, which is faster in software.
    std::string_view white = {};
    /// Names of parameters. While all of them are 0, the shader does the same as "picture".
    std::span<const std::string_view> calm = {};
    /// Values of parameters until they are set. Without one, `_Color` is white and others are 0.
    std::span<const Default> defaults = {};

    Vec4 otherwise(std::string_view parameter) const;
};

/// Makes a shader known to all materials. What it points to must live as long as the program; a
/// second one of the same name is ignored.
void add_shader(const Shader& shader);
/// None when there is no shader of this name.
const Shader* find_shader(std::string_view name);

/// What all shaders share: the vertex shader, and the lines before a fragment shader's own code.
extern const std::string_view kVertexCode;
extern const std::string_view kFragmentHead;
/// The function `picture(place)` of fragment shaders: for software, and for graphics chips.
extern const std::string_view kPlainPicture, kSharpPicture;

}  // namespace rt
