/*
 * Draws each submesh with the material at the same index; with three submeshes and two materials,
 * the third isn't drawn.
 */
#include "runtime/renderer.h"

#include <algorithm>
#include <limits>

namespace rt {

void MeshRenderer::draw(Painter& painter) {
    if (!mesh) return;
    const std::size_t count = std::min(mesh->submeshes.size(), materials.size());
    for (std::size_t i = 0; i < count; ++i) {
        if (materials[i])
            painter.draw(*mesh, mesh->submeshes[i], *materials[i], overrides, object().to_world());
    }
}

}  // namespace rt
