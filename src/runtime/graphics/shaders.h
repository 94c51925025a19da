#pragma once

#include <span>
#include <string_view>

#include "runtime/material.h"

namespace rt {

/// A fragment shader and the default settings of its materials.
///
/// `code` declares its own parameters as uniforms and sets `result`, whose colours are multiplied
/// by their opacity. `kFragmentHead` is inserted before it.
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
    /// Shorter code that gives the same result if `tint` is white. It is faster in software
    /// rendering.
    std::string_view untinted_code = {};
    /// Names of parameters. If all of them are 0, the shader gives the same result as "picture".
    std::span<const std::string_view> effect_parameters = {};
    /// Default values of parameters. Without an entry here, `_Color` is white, `_MainTex_ST`
    /// selects the whole texture, and all others are 0.
    std::span<const Default> defaults = {};

    Vec4 default_value(std::string_view parameter) const;
};

/// Registers a shader for use in materials. The data it points to must stay valid until the program
/// ends. If the name is already registered, the call is ignored.
void add_shader(const Shader& shader);
/// Returns null if there is no shader with this name.
const Shader* find_shader(std::string_view name);

/// Code shared by all shaders: the vertex shader, and the lines inserted before each fragment
/// shader.
extern const std::string_view kVertexCode;
extern const std::string_view kFragmentHead;
/// Definitions of the function `picture(place)` for fragment shaders: the plain one for software
/// rendering, the sharp one for graphics chips.
extern const std::string_view kPlainSamplingCode, kSharpSamplingCode;

}  // namespace rt
