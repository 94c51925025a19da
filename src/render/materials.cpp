#include "render/draw_work.h"
#include "runtime/material.h"
#include "runtime/texture.h"

namespace seirinki {
namespace {

std::shared_ptr<rt::Material> make(const gameSystem& sys, const RunKey& key) {
    std::string shader = key.style ? "db1bi" : "db0bi";
    shader += key.kind == RunKey::picture ? "1co0" : "0";
    auto material = std::make_shared<rt::Material>(shader);
    if (key.kind == RunKey::picture) material->set_texture(sys.draw->textures[key.texture]);
    return material;
}

}  // namespace

std::shared_ptr<rt::Material> material_of(gameSystem& sys, const RunKey& key) {
    auto& material = sys.draw->materials[key];
    if (!material) material = make(sys, key);
    return material;
}

}  // namespace seirinki
