#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "runtime/material.h"
#include "runtime/mesh.h"
#include "runtime/scene.h"

namespace rt {

/// Sends everything that a camera sees to the graphics driver.
class Painter {
  public:
    virtual ~Painter() = default;
    /// Draws one part of a mesh. Parameters in `overrides` take precedence over the material's.
    virtual void draw(Mesh& mesh, const Mesh::Submesh& submesh, const Material& material,
                      const Parameters& overrides, const Mat4& to_world) = 0;

    /// The camera's axes in world space, for objects that always face the camera.
    struct View {
        Vec3 right, up, forward;
    };
    virtual View view() const = 0;
};

/// A component that draws its object. Cameras draw renderers by ascending `sort_layer`, then by
/// ascending `sort_order`, then from far to near, then in order of creation.
class Renderer : public Component {
  public:
    int sort_layer = 0;
    int sort_order = 0;

    virtual void draw(Painter& painter) = 0;
};

/// Draws everything below its object as one group. The group's layer and order determine its
/// position among other objects; the layers and orders of the renderers inside only apply within
/// the group. If groups are nested, only the topmost one has an effect.
class SortGroup : public Component {
  public:
    int sort_layer = 0;
    int sort_order = 0;
};

/// Lights models with its colour, either everywhere or up to the distance `range` from its object.
/// A model's colours are multiplied by the sum of `Scene::ambient` and all lights that reach it.
class Light : public Component {
  public:
    Colour colour;
    float intensity = 1;
    float range = 0;           ///< 0 = unlimited
    std::uint32_t mask = ~0u;  ///< for cameras whose `mask` has at least one of these bits
};

/// Draws a mesh with one material for each of its parts. A part without a material is not drawn.
class MeshRenderer : public Renderer {
  public:
    std::shared_ptr<Mesh> mesh;
    std::vector<std::shared_ptr<Material>> materials;
    Parameters overrides;  ///< parameters that override those of the materials, such as "_Color"

    void draw(Painter& painter) override;
};

}  // namespace rt
