/*
 * Builds a GL program from the common vertex code and the given fragment code, then asks the
 * driver which uniforms are in use, so that drawing can set them by stored location. Both stages
 * must be attached before linking, and locations exist only after it.
 */
#include "runtime/graphics/program.h"

#include <stdexcept>

namespace rt {
namespace {

void attach_shader(GLuint program, GLenum kind, std::string_view head, std::string_view code) {
    const GLuint name = glCreateShader(kind);
    const char* texts[] = {head.data(), code.data()};
    // The views needn't end in a zero byte, so their lengths are passed too.
    const GLint lengths[] = {static_cast<GLint>(head.size()), static_cast<GLint>(code.size())};
    glShaderSource(name, 2, texts, lengths);
    glCompileShader(name);
    glAttachShader(program, name);
    glDeleteShader(name);  // the driver keeps the shader until the program is deleted

    GLint is_compiled = 0;
    glGetShaderiv(name, GL_COMPILE_STATUS, &is_compiled);
    if (is_compiled) return;
    char message[1024] = "";
    glGetShaderInfoLog(name, sizeof message, nullptr, message);
    throw std::runtime_error(message);
}

}  // namespace

Program::Program(const Shader& shader, std::string_view code) {
    const GLuint id = resource.get();
    attach_shader(id, GL_VERTEX_SHADER, kVertexCode, "");
    const std::string_view sampling_code = gl::has_gpu() ? kSharpSamplingCode : kPlainSamplingCode;
    attach_shader(id, GL_FRAGMENT_SHADER, std::string(kFragmentHead).append(sampling_code), code);
    glLinkProgram(id);
    glUseProgram(id);
    // A uniform that the linked code doesn't use gets location -1, which glUniform calls ignore.
    to_clip_location = glGetUniformLocation(id, "to_clip");
    seconds_location = glGetUniformLocation(id, "seconds");
    light_location = glGetUniformLocation(id, "light");
    colour_location = glGetUniformLocation(id, "_Color");
    texture_area_location = glGetUniformLocation(id, "_MainTex_ST");

    GLint count = 0, units = 0;
    glGetProgramiv(id, GL_ACTIVE_UNIFORMS, &count);
    for (GLint i = 0; i < count; ++i) {
        char parameter[64] = "";
        GLint size = 0;
        GLenum type = 0;
        glGetActiveUniform(id, static_cast<GLuint>(i), sizeof parameter, nullptr, &size, &type,
                           parameter);
        // Uniforms such as "seconds" are set through their own fields instead.
        if (parameter[0] != '_') continue;
        const GLint location = glGetUniformLocation(id, parameter);
        parameters.push_back({parameter, location, type, units, shader.default_value(parameter)});
        if (type != GL_SAMPLER_2D) continue;
        // Needs the program to be current. Two textures get units 0 and 1 in the driver's order,
        // whatever numbers are listed between them.
        glUniform1i(location, units);
        ++units;
    }
}

}  // namespace rt
