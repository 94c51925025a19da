/*
 * Creates and deletes OpenGL objects and ties each one to the context it was made in. Each thread
 * stores the number of its current context, and a Resource remembers that number along with the
 * object's name. If the two numbers differ, the Resource acts as if it were empty.
 */
#include "runtime/graphics/gl.h"

#include <utility>

namespace rt::gl {
namespace {

thread_local int current_context_id = 0;
bool is_emulating_gpu = false;

GLuint create_resource(Kind kind) {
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

void delete_resource(Kind kind, GLuint name) {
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

int context_id() { return current_context_id; }

int assign_context_id() {
    // Shared by all threads. Numbers start at 1, so they never equal 0 for no context or -1 for an
    // empty Resource.
    static int last = 0;
    return current_context_id = ++last;
}

void set_context_id(int id) { current_context_id = id; }

std::string gpu_name() { return reinterpret_cast<const char*>(glGetString(GL_RENDERER)); }

bool has_gpu() {
    // Determined once, so a context must be current at the first call. The emulation flag is read
    // separately and can change at any time.
    static const bool is_gpu = gpu_name().find("llvmpipe") == std::string::npos;
    return is_gpu || is_emulating_gpu;
}

void set_gpu_emulation(bool on) { is_emulating_gpu = on; }

Resource::Resource(Kind kind) : Resource(kind, create_resource(kind)) {}

Resource& Resource::operator=(Resource&& other) noexcept {
    // Deletes the object held so far before its name is overwritten. The move constructor also
    // gets here, with the default members, so nothing is deleted.
    reset();
    kind_ = other.kind_;
    name_ = std::exchange(other.name_, 0);
    context_id_ = std::exchange(other.context_id_, -1);
    return *this;
}

void Resource::reset() {
    // Under another context, get() returns 0 and the name is just forgotten, because the same
    // number could belong to a different object there.
    if (const GLuint name = get()) delete_resource(kind_, name);
    name_ = 0;
    context_id_ = -1;
}

}  // namespace rt::gl
