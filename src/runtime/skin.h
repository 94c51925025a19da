#pragma once

#include <array>
#include <memory>
#include <vector>

#include "runtime/renderer.h"

namespace rt {

/// Draws a mesh whose vertices follow bones.
class SkinRenderer : public MeshRenderer {
  public:
    struct BoneInfluence {
        std::array<std::uint16_t, 4> bones{};
        Vec4 weights{0};
    };
    struct Skin {
        std::vector<Vertex>
            rest_vertices;  ///< the vertices in the pose in which they were modelled
        std::vector<BoneInfluence>
            influences;  ///< bone weights of each vertex; bones are indices into `bones`
        /// Transforms from the model to each bone, in the pose of `rest_vertices`.
        std::vector<Mat4> to_bone;
    };

    std::shared_ptr<const Skin> skin;
    std::vector<Handle<Object>> bones;

    void draw(Painter& painter) override;

  protected:
    void relink(const CloneMap& clones) override;
    void on_created() override;
};

}  // namespace rt
