/*
 * Keeps a mesh's vertices and indices in vectors and copies them to OpenGL buffers when it is
 * bound. `bind` creates the GL objects on first use, uploads what is flagged as changed and leaves
 * the vertex array bound for drawing. It needs a current GL context.
 */
#include "runtime/mesh.h"

#include <cstddef>

#include "runtime/graphics/gl.h"

namespace rt {

struct Mesh::Memory {
    gl::Resource vertex_array;
    gl::Resource vertices;
    gl::Resource indices;
};

Mesh::Mesh() : memory_(new Memory) {}
Mesh::~Mesh() = default;

void Mesh::clear() {
    vertices.clear();
    indices.clear();
    submeshes.clear();
    mark_changed();
}

// Splits a quad, whose corners are listed in order around its edge, along a diagonal: 4 as `first`
// gives 4, 5, 6 and 6, 7, 4.
void Mesh::add_quad_indices(std::uint32_t first) {
    indices.insert(indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

void Mesh::bind() {
    const auto attribute = [](GLuint location, GLint count, std::size_t offset) {
        glEnableVertexAttribArray(location);
        glVertexAttribPointer(location, count, GL_FLOAT, GL_FALSE, sizeof(Vertex),
                              reinterpret_cast<const void*>(offset));
    };
    Memory& memory = *memory_;
    if (!memory.vertex_array) {
        memory = {gl::Resource(gl::Kind::vertex_array), gl::Resource(gl::Kind::buffer),
                  gl::Resource(gl::Kind::buffer)};
        // Bound first because it records the index buffer and the attributes set below.
        glBindVertexArray(memory.vertex_array.get());
        glBindBuffer(GL_ARRAY_BUFFER, memory.vertices.get());
        glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, memory.indices.get());
        // The locations are those in `kVertexCode`.
        attribute(0, 3, offsetof(Vertex, position));
        attribute(1, 2, offsetof(Vertex, uv));
        attribute(2, 4, offsetof(Vertex, colour));
        mark_changed();
    }
    glBindVertexArray(memory.vertex_array.get());
    if (changed_) {
        // The vertex array restores the index buffer but not this binding, so only this one is
        // repeated.
        glBindBuffer(GL_ARRAY_BUFFER, memory.vertices.get());
        glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size() * sizeof(Vertex)),
                     vertices.data(), GL_STREAM_DRAW);
    }
    if (indices_changed_) {
        glBufferData(GL_ELEMENT_ARRAY_BUFFER,
                     static_cast<GLsizeiptr>(indices.size() * sizeof(indices[0])), indices.data(),
                     GL_STREAM_DRAW);
    }
    changed_ = indices_changed_ = false;
}

}  // namespace rt
