#include "runtime/skin.h"

namespace rt {

void SkinRenderer::relink(const Clones& clones) {
    for (Handle<Object>& bone : bones) clones.follow(bone);
}

/// Gives each instance its own mesh, because `draw` moves the vertices.
void SkinRenderer::created() {
    if (!mesh) return;
    auto own_mesh = std::make_shared<Mesh>();
    own_mesh->vertices = skin->rest;
    own_mesh->indices = mesh->indices;
    own_mesh->parts = mesh->parts;
    mesh = own_mesh;
}

void SkinRenderer::draw(Painter& painter) {
    if (!mesh) return;
    const Mat4 from_world = glm::inverse(object().to_world());
    std::vector<Mat4> moves(bones.size(), Mat4(1));
    for (std::size_t i = 0; i < bones.size(); ++i) {
        if (bones[i]) moves[i] = from_world * bones[i]->to_world() * skin->to_bone[i];
    }
    for (std::size_t i = 0; i < skin->rest.size(); ++i) {
        const Pull& pull = skin->pulls[i];
        Vec3 place{0};
        for (int k = 0; k < 4; ++k) {
            if (pull.weights[k] == 0) continue;
            place += Vec3(moves[pull.bones[static_cast<std::size_t>(k)]] *
                          Vec4(skin->rest[i].position, 1)) *
                     pull.weights[k];
        }
        mesh->vertices[i].position = place;
    }
    mesh->vertices_changed();
    MeshRenderer::draw(painter);
}

}  // namespace rt
