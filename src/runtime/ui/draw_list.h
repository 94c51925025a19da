#pragma once

#include <memory>
#include <span>
#include <vector>

#include "runtime/mesh.h"
#include "runtime/ui/box.h"

namespace rt {
class Material;
class Texture;
}  // namespace rt

namespace rt::ui {

/// Collects everything that the parts of a canvas draw, from back to front, and combines it into as
/// few batches as possible.
class DrawList {
  public:
    /// Quads that are drawn with a single draw call.
    struct Batch {
        std::shared_ptr<Material> material;
        std::shared_ptr<Texture> texture;
        std::vector<std::uint32_t> indices;
        Rect bounds;
    };

    void clear();
    /// Sets the position, opacity and clipping of the next quads.
    void set_transform_and_state(const Mat4& to_world, const InheritedState& state);
    /// Sets the material and texture of the next quads.
    void set_material(const std::shared_ptr<Material>& material,
                      const std::shared_ptr<Texture>& texture);
    /// Draws a part of the texture into a rectangle. The rectangle is relative to the pivot of the
    /// box.
    void add_quad(const Rect& area, const Rect& uv, const Colour& colour);
    /// Writes all quads into a mesh, with one part per batch. If the mesh already contains the same
    /// quads, it is left unchanged.
    void write_to(Mesh& mesh);

    const std::vector<Batch>& batches() const { return batches_; }
    std::size_t batch_count() const { return used_batches_; }

  private:
    void add_polygon(std::span<const Vertex> polygon, const Rect& bounds);
    Batch& batch_for(const Rect& bounds);

    std::vector<Vertex> vertices_;
    std::vector<std::uint32_t> indices_;
    std::vector<Mesh::Submesh> parts_;
    /// Only the first `used_batches_` batches are in use; the others keep their memory for reuse.
    std::vector<Batch> batches_;
    std::size_t used_batches_ = 0;
    std::shared_ptr<Material> material_;
    std::shared_ptr<Texture> texture_;
    Vec2 right_{1, 0}, up_{0, 1}, origin_{0};
    InheritedState state_;
};

}  // namespace rt::ui
