#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "runtime/material.h"
#include "runtime/mesh.h"
#include "runtime/scene.h"

namespace rt {

/// Takes what a camera sees to the graphics driver.
class Painter {
  public:
    virtual ~Painter() = default;
    /// Draws one part of a mesh. `own` wins over the material's parameters of the same name.
    virtual void draw(Mesh& mesh, const Mesh::Part& part, const Material& material,
                      const Parameters& own, const Mat4& to_world) = 0;

    /// Where the camera's right, up and forward point, for what always shows it its face.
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

/// Paints everything below its object as one thing: the group has its place among the others, and
/// the renderers' own orders count inside. The topmost group of an object is the one that holds.
class SortGroup : public Component {
  public:
    int sort_layer = 0;
    int sort_order = 0;
};

/// Lends its colour to models: everywhere, or as far as `range` around its object. A model shows
/// its own colours under `Scene::ambient` and the lights that reach it.
class Light : public Component {
  public:
    Colour colour;
    float intensity = 1;
    float range = 0;           ///< 0: everywhere
    std::uint32_t mask = ~0u;  ///< bit n: for cameras that see layer n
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
