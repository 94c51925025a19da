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
        GLint unit;          ///< texture unit, for textures
        Vec4 default_value;  ///< default value
    };

    /// Compiles `code`, which is either the shader's normal code or its shorter `untinted_code`.
    /// Throws std::runtime_error with the driver's message if compiling fails.
    Program(const Shader& shader, std::string_view code);

    gl::Resource resource{gl::Kind::program};
    GLint to_clip;
    GLint seconds;
    GLint light;
    GLint colour;
    GLint texture_area;  ///< location of the parameter that selects a part of the texture
    std::vector<Parameter> parameters;
};

}  // namespace rt
