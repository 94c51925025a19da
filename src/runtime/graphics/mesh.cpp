#include "runtime/mesh.h"

namespace rt {

struct Mesh::Memory {};

Mesh::Mesh() = default;
Mesh::~Mesh() = default;

void Mesh::clear() {
    vertices.clear();
    indices.clear();
    parts.clear();
    changed();
}

void Mesh::add_quad_indices(std::uint32_t first) {
    indices.insert(indices.end(), {first, first + 1, first + 2, first + 2, first + 3, first});
}

}  // namespace rt
