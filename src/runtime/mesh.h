#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "runtime/math.h"

namespace rt {

struct Vertex {
    Vec3 position{0};
    Vec2 uv{0};
    Colour colour;
};

/// Triangles for drawing. After changing the lists, call `mark_changed`; the mesh is uploaded to
/// graphics memory once, just before it is drawn. The lists can be refilled as often as needed,
/// because cleared lists keep their memory.
class Mesh {
  public:
    Mesh();
    ~Mesh();
    Mesh(const Mesh&) = delete;
    Mesh& operator=(const Mesh&) = delete;

    /// A range of indices that is drawn with one material. Parts are drawn in order.
    struct Submesh {
        std::uint32_t first = 0;
        std::uint32_t count = 0;
    };

    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;  ///< three per triangle
    std::vector<Submesh> submeshes;

    void clear();
    /// Appends two triangles, 0-1-2 and 2-3-0, for the four vertices starting at `first`.
    void add_quad_indices(std::uint32_t first);
    void mark_changed() { changed_ = indices_changed_ = true; }
    /// Call this instead of `mark_changed` if the indices are unchanged.
    void mark_vertices_changed() { changed_ = true; }

    /// Uploads changes to graphics memory and binds the mesh for drawing. Called by painters.
    void bind();

  private:
    struct Memory;
    std::unique_ptr<Memory> memory_;
    bool changed_ = true;
    bool indices_changed_ = true;
};

}  // namespace rt
