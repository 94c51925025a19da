#pragma once

#include <string>
#include <vector>

#include "runtime/graphics/gl.h"
#include "runtime/graphics/shaders.h"

namespace rt {

/// A shader in graphics memory, with the places of its parameters.
struct Program {
    struct Parameter {
        std::string name;
        GLint place;
        GLenum type;
        GLint unit;      ///< of a picture
        Vec4 otherwise;  ///< until it is set
    };

    /// `code` is the shader's own or its short form. Throws std::runtime_error with the driver's
    /// message when it is no good.
    Program(const Shader& shader, std::string_view code);

    gl::Name name{gl::Kind::program};
    GLint to_clip;
    GLint seconds;
    GLint light;
    GLint colour;
    GLint part;  ///< of the picture that is shown
    std::vector<Parameter> parameters;
};

}  // namespace rt
