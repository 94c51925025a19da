#include "runtime/graphics/gl.h"

#include <utility>

namespace rt::gl {
namespace {

thread_local int current_context = 0;
bool as_chip = false;

GLuint make(Kind kind) {
    GLuint name = 0;
    switch (kind) {
        case Kind::texture:
            glGenTextures(1, &name);
            break;
        case Kind::buffer:
            glGenBuffers(1, &name);
            break;
        case Kind::vertex_array:
            glGenVertexArrays(1, &name);
            break;
        case Kind::framebuffer:
            glGenFramebuffers(1, &name);
            break;
        case Kind::renderbuffer:
            glGenRenderbuffers(1, &name);
            break;
        case Kind::sampler:
            glGenSamplers(1, &name);
            break;
        case Kind::program:
            name = glCreateProgram();
            break;
    }
    return name;
}

void give_back(Kind kind, GLuint name) {
    switch (kind) {
        case Kind::texture:
            glDeleteTextures(1, &name);
            break;
        case Kind::buffer:
            glDeleteBuffers(1, &name);
            break;
        case Kind::vertex_array:
            glDeleteVertexArrays(1, &name);
            break;
        case Kind::framebuffer:
            glDeleteFramebuffers(1, &name);
            break;
        case Kind::renderbuffer:
            glDeleteRenderbuffers(1, &name);
            break;
        case Kind::sampler:
            glDeleteSamplers(1, &name);
            break;
        case Kind::program:
            glDeleteProgram(name);
            break;
    }
}

}  // namespace

int context() { return current_context; }

int new_context() {
    static int last = 0;
    return current_context = ++last;
}

void set_context(int number) { current_context = number; }

std::string chip_name() { return reinterpret_cast<const char*>(glGetString(GL_RENDERER)); }

bool has_chip() {
    static const bool chip = chip_name().find("llvmpipe") == std::string::npos;
    return chip || as_chip;
}

void draw_as_chip(bool on) { as_chip = on; }

Name::Name(Kind kind) : Name(kind, make(kind)) {}

Name& Name::operator=(Name&& other) noexcept {
    reset();
    kind_ = other.kind_;
    name_ = std::exchange(other.name_, 0);
    context_ = std::exchange(other.context_, -1);
    return *this;
}

void Name::reset() {
    if (const GLuint name = get()) give_back(kind_, name);
    name_ = 0;
    context_ = -1;
}

}  // namespace rt::gl
