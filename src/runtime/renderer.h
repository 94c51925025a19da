#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "runtime/material.h"
#include "runtime/mesh.h"
#include "runtime/scene.h"

namespace rt {

/// Sends what a camera sees to the graphics driver.
class Painter {
  public:
    virtual ~Painter() = default;
    /// Draws one part of a mesh. `own` wins over the material's parameters of the same name.
    virtual void draw(Mesh& mesh, const Mesh::Part& part, const Material& material,
                      const Parameters& own, const Mat4& to_world) = 0;

    /// The camera's directions in the world, for things that always face it.
    struct View {
        Vec3 right, up, forward;
    };
    virtual View view() const = 0;
};

/// A component that draws its object. A camera paints lower `sort_layer` first, then lower
/// `sort_order`, then what is farther away, then what was made earlier.
class Renderer : public Component {
  public:
    int sort_layer = 0;
    int sort_order = 0;

    virtual void draw(Painter& painter) = 0;
};

/// Has everything below its object painted together. The group's layer and order decide when it is
/// painted among other objects; those of the renderers inside only count among themselves. Of
/// groups within groups, only the topmost counts.
class SortGroup : public Component {
  public:
    int sort_layer = 0;
    int sort_order = 0;
};

/// Lights models with its colour: everywhere, or up to the distance `range` from its object. A
/// model's own colours are multiplied by the sum of `Scene::ambient` and all lights that reach it.
class Light : public Component {
  public:
    Colour colour;
    float intensity = 1;
    float range = 0;           ///< 0: everywhere
    std::uint32_t mask = ~0u;  ///< bit n: shines for cameras that see layer n
};

/// Draws a mesh with one material for each of its parts; a part without one is not drawn.
class MeshRenderer : public Renderer {
  public:
    std::shared_ptr<Mesh> mesh;
    std::vector<std::shared_ptr<Material>> materials;
    Parameters own;  ///< this renderer's own values for its materials, such as "_Color"

    void draw(Painter& painter) override;
};

}  // namespace rt
