#pragma once

#include <cstddef>
#include <memory>
#include <span>
#include <string>

#include "runtime/scene.h"

namespace rt {

class Resources;

/// A glTF 2.0 binary as a template: `scene.clone(model.root())` puts one into a scene.
///
/// Its nodes are objects below one root, with their names; meshes are drawn by a `MeshRenderer` or,
/// with bones, a `SkinRenderer`. An `Animator` on the root plays the file's animations by the plan
/// that the scene's extras name ("animator": its resource name), or without one just the first
/// animation in a loop.
class Model {
  public:
    /// Throws std::runtime_error when the bytes are no valid model.
    Model(std::span<const std::byte> bytes, const std::string& name, Resources& resources);

    const Object& root() const { return *root_; }

  private:
    Scene shelf_{Scene::Kind::shelf};
    Object* root_;
};

}  // namespace rt
