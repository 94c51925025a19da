/*
 * Moves a mesh's vertices on the CPU. Each draw blends the rest vertices by up to four bone
 * transforms, writes the results into the instance's own mesh and leaves the drawing to
 * `MeshRenderer`. The mesh's vertices, `rest_vertices` and `influences` are parallel, as are
 * `bones` and `to_bone`.
 */
#include "runtime/skin.h"

namespace rt {

void SkinRenderer::relink(const CloneMap& clones) {
    for (Handle<Object>& bone : bones) clones.remap(bone);
}

/// Gives each instance its own mesh, because `draw` moves the vertices.
void SkinRenderer::on_created() {
    if (!mesh) return;
    auto own_mesh = std::make_shared<Mesh>();
    own_mesh->vertices = skin->rest_vertices;
    own_mesh->indices = mesh->indices;
    own_mesh->submeshes = mesh->submeshes;
    mesh = own_mesh;
}

void SkinRenderer::draw(Painter& painter) {
    if (!mesh) return;
    const Mat4 from_world = glm::inverse(object().to_world());
    std::vector<Mat4> bone_matrices(bones.size(), Mat4(1));
    for (std::size_t i = 0; i < bones.size(); ++i) {
        // Read from right to left: model to bone, bone to world, world to this object. A missing
        // bone keeps the identity, which leaves its vertices in the rest pose.
        if (bones[i]) bone_matrices[i] = from_world * bones[i]->to_world() * skin->to_bone[i];
    }
    for (std::size_t i = 0; i < skin->rest_vertices.size(); ++i) {
        const BoneInfluence& influence = skin->influences[i];
        Vec3 position{0};
        for (int k = 0; k < 4; ++k) {
            // An unused slot is skipped before its bone index is looked up.
            if (influence.weights[k] == 0) continue;
            position += Vec3(bone_matrices[influence.bones[static_cast<std::size_t>(k)]] *
                             Vec4(skin->rest_vertices[i].position, 1)) *
                        influence.weights[k];
        }
        mesh->vertices[i].position = position;
    }
    mesh->mark_vertices_changed();
    MeshRenderer::draw(painter);
}

}  // namespace rt
