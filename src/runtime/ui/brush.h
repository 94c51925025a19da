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

/// Collects what the parts of a canvas draw, in painter's order, and joins it into as few batches
/// as possible.
class Brush {
  public:
    /// Quads that are drawn in one go.
    struct Batch {
        std::shared_ptr<Material> material;
        std::shared_ptr<Texture> texture;
        std::vector<std::uint32_t> indices;
        Rect bounds;
    };

    void clear();
    /// Sets where the next quads lie in the canvas, and their opacity and clipping.
    void set_place(const Mat4& to_world, const Sight& sight);
    /// Sets the material and texture of the next quads.
    void use(const std::shared_ptr<Material>& material, const std::shared_ptr<Texture>& texture);
    /// Draws a part of the texture into a rectangle, which is relative to the pivot of the box.
    void quad(const Rect& place, const Rect& uv, const Colour& colour);
    /// Writes everything into a mesh, with one part for each batch. A mesh that has it already
    /// stays as it is.
    void fill(Mesh& mesh);

    const std::vector<Batch>& batches() const { return batches_; }
    std::size_t batch_count() const { return used_; }

  private:
    void add(std::span<const Vertex> polygon, const Rect& bounds);
    Batch& batch_for(const Rect& bounds);

    std::vector<Vertex> vertices_;
    std::vector<std::uint32_t> indices_;
    std::vector<Mesh::Part> parts_;
    std::vector<Batch> batches_;  ///< the first `used_` count; the others keep their memory
    std::size_t used_ = 0;
    std::shared_ptr<Material> material_;
    std::shared_ptr<Texture> texture_;
    Vec2 across_{1, 0}, up_{0, 1}, origin_{0};
    Sight sight_;
};

}  // namespace rt::ui
