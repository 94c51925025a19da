/*
 * Supplies the material for a batch and keeps it in the render state under the batch's key, so
 * later batches with an equal key share it. Text gets the font's atlas and the parameters of its
 * style. Shapes and pictures get a normal or an additive shader, and pictures also their texture.
 */
#include "render/render_state.h"
#include "render/text.h"
#include "runtime/material.h"
#include "runtime/text/font.h"
#include "runtime/texture.h"

namespace seirinki {
namespace {

std::shared_ptr<rt::Material> loadMaterial(const gameSystem& sys, const BatchKey& key) {
    // These names are explained in runtime/graphics/shaders.cpp.
    constexpr std::string_view kShapeShader = "db0bi0", kAdditiveShapeShader = "db1bi0",
                               kPictureShader = "db0bi1co0", kAdditivePictureShader = "db1bi1co0";
    // For shapes and pictures, any style other than 0 means additive; text styles are handled
    // separately below.
    const bool is_additive = key.style;
    if (key.kind == BatchKey::plain)
        return std::make_shared<rt::Material>(is_additive ? kAdditiveShapeShader : kShapeShader);
    auto material =
        std::make_shared<rt::Material>(is_additive ? kAdditivePictureShader : kPictureShader);
    material->set_texture(find_picture(*sys.draw, key.texture));
    return material;
}

std::shared_ptr<rt::Material> make_text_material(const rt::Font& font, const BatchKey& key) {
    auto material = std::make_shared<rt::Material>("text");
    material->set_texture(font.atlas());
    rt::Parameters& parameters = material->parameters;
    parameters.set("_GradientScale", rt::Font::kGradient);
    if (key.style == kBold) parameters.set("_FaceDilate", 0.1f);
    if (key.style != kOutlined && key.style != kShadowed) return material;
    // Outline and shadow both use the underlay: the outline widens it in place, the shadow shifts
    // it. The top byte is forced to ff for full opacity, so 0x00203040 becomes 0xff203040.
    parameters.set("_UnderlayColor", rt::colour_of_argb(0xff000000u | key.text_colour()));
    if (key.style == kOutlined) {
        parameters.set("_UnderlayDilate", 0.5f);
        parameters.set("_UnderlaySoftness", 0.1f);
    } else {
        parameters.set("_UnderlayOffset", rt::Vec4(2, -2, 0, 0));
    }
    return material;
}

}  // namespace

std::shared_ptr<rt::Material> makeMaterial(gameSystem& sys, const BatchKey& key) {
    // A new key gets an empty entry here, which the code below fills through the reference.
    auto& material = sys.draw->materials[key];
    if (!material) {
        material = key.kind == BatchKey::text ? make_text_material(*sys.draw->font, key)
                                              : loadMaterial(sys, key);
    }
    return material;
}

}  // namespace seirinki
