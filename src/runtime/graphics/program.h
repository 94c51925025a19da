#pragma once

#include <string>
#include <vector>

#include "runtime/graphics/gl.h"
#include "runtime/graphics/shaders.h"

namespace rt {

/// A compiled shader with the locations of its parameters.
struct Program {
    struct Parameter {
        std::string name;
        GLint location;
        GLenum type;
        GLint texture_unit;  ///< only for textures
        Vec4 default_value;
    };

    /// Compiles `code`, which is either the shader's normal code or its shorter `untinted_code`.
    /// Throws std::runtime_error with the driver's message if compiling fails.
    Program(const Shader& shader, std::string_view code);

    gl::Resource resource{gl::Kind::program};
    GLint to_clip_location;
    GLint seconds_location;
    GLint light_location;
    GLint colour_location;
    GLint texture_area_location;  ///< selects a part of the texture
    std::vector<Parameter> parameters;
};

}  // namespace rt
