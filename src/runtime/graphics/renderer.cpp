#include "runtime/renderer.h"

#include <algorithm>
#include <limits>

namespace rt {

MeshRenderer::Bounds MeshRenderer::bounds() const {
    const Mat4& to_world = object().to_world();
    Bounds bounds{Vec3(to_world[3]), Vec3(to_world[3])};
    if (!mesh || mesh->vertices.empty()) return bounds;
    bounds = {Vec3(std::numeric_limits<float>::max()), Vec3(std::numeric_limits<float>::lowest())};
    for (const Vertex& vertex : mesh->vertices) {
        const Vec3 place(to_world * Vec4(vertex.position, 1));
        bounds.low = glm::min(bounds.low, place);
        bounds.high = glm::max(bounds.high, place);
    }
    return bounds;
}

void MeshRenderer::draw(Painter& painter) {
    if (!mesh) return;
    const std::size_t count = std::min(mesh->parts.size(), materials.size());
    for (std::size_t i = 0; i < count; ++i) {
        if (materials[i])
            painter.draw(*mesh, mesh->parts[i], *materials[i], own, object().to_world());
    }
}

}  // namespace rt
