#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string>

#include "runtime/scene.h"

namespace rt {

class Resources;

/// A glTF 2.0 binary file as a template: `scene.clone(model.root())` adds an instance to a scene.
///
/// The file's nodes become objects below one root and keep their names. Meshes are drawn by a
/// `MeshRenderer` or, if they have bones, by a `SkinRenderer`. An `Animator` on the root plays the
/// file's animations according to the plan named in the scene's extras ("animator": resource name).
/// Without a plan, it plays the first animation in a loop.
class Model {
  public:
    /// Throws std::runtime_error if the bytes are not a valid model.
    Model(std::span<const std::byte> bytes, const std::string& name, Resources& resources);

    const Object& root() const { return *root_; }

  private:
    Scene template_scene_{Scene::Kind::templates};
    Object* root_;
};

}  // namespace rt
