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

/// Triangles for drawing. Fill the lists anew as often as you like (cleared lists keep their
/// memory), then call `changed`; the graphics memory gets the mesh once, just before it is drawn.
class Mesh {
  public:
    Mesh();
    ~Mesh();
    Mesh(const Mesh&) = delete;
    Mesh& operator=(const Mesh&) = delete;

    /// A stretch of indices that is drawn with one material. Parts are drawn in their order.
    struct Part {
        std::uint32_t first = 0;
        std::uint32_t count = 0;
    };

    std::vector<Vertex> vertices;
    std::vector<std::uint32_t> indices;  ///< three for a triangle
    std::vector<Part> parts;

    void clear();
    /// Appends two triangles 0-1-2 and 2-3-0 over the four vertices from `first` on.
    void add_quad_indices(std::uint32_t first);
    void changed() { changed_ = indices_changed_ = true; }
    /// Call this instead of `changed` when the indices have stayed the same.
    void vertices_changed() { changed_ = true; }

    /// For painters: brings the mesh in graphics memory up to date and selects it for drawing.
    void bind();

  private:
    struct Memory;
    std::unique_ptr<Memory> memory_;
    bool changed_ = true;
    bool indices_changed_ = true;
};

}  // namespace rt
