/*
 * Draws a camera's image through a shader with parameters from the effect's fields.
 * PostEffect::on_image() asks the subclass for its parameters and blits; Dissolve, Trail and Bloom
 * prepare their own textures before they call it, so set_parameters() can rely on them. These
 * textures are created on first use and again when the image size changes.
 */
#include "effects/picture_effects.h"

#include <algorithm>

#include "effects/shaders.h"
#include "runtime/camera.h"
#include "runtime/texture.h"

namespace seirinki {

namespace {

/// Creates a material for one of the effects' shaders, which have to be registered before.
rt::Material effect_material(std::string_view shader) {
    add_effect_shaders();
    return rt::Material(shader);
}

}  // namespace

PostEffect::PostEffect(std::string_view shader) : material_(effect_material(shader)) {}

// The parameters are read right before the blit, so changes to an effect's fields show in the same
// image. True means that the result is in `target`.
bool PostEffect::on_image(const std::shared_ptr<rt::Texture>& source,
                          const std::shared_ptr<rt::Texture>& target) {
    set_parameters(material_.parameters);
    rt::blit(source, target, material_);
    return true;
}

bool Dissolve::on_image(const std::shared_ptr<rt::Texture>& source,
                        const std::shared_ptr<rt::Texture>& target) {
    constexpr int kMaxAgeFrames = 30;  // there is no fade from an image older than this
    const std::int64_t now = object().scene().clock.frame;
    set_enabled(false);  // until the field switches it on for the next frame
    const bool is_same_size = previous_frame_ && previous_frame_->width() == source->width() &&
                              previous_frame_->height() == source->height();
    // An image captured in frame 100 is used up to frame 129; in frame 130 the current image
    // replaces it. The size check also covers the missing texture at the start, which
    // set_parameters() would dereference.
    if (is_same_size && previous_opacity > 0 && now - capture_frame_ < kMaxAgeFrames)
        return PostEffect::on_image(source, target);
    if (!is_same_size)
        previous_frame_ = rt::Texture::create_render_target(source->width(), source->height());
    capture_frame_ = now;
    rt::blit(source, previous_frame_, copy_material_);
    return false;  // the displayed image is unchanged
}

void Dissolve::set_parameters(rt::Parameters& values) {
    values.set("_Last", previous_frame_);
    values.set("_PreviousOpacity", previous_opacity);
    values.set("_Moved", view_change);
    values.set("_Leader", leader);
    values.set("_LeaderHalfSize", rt::Vec4(leader_half_size.x, leader_half_size.y, 0, 0));
    // Only fade within the view, and leave out its outermost pixels, because the image covers them
    // only partly.
    constexpr float kEdgePixels = 1.5F;
    const rt::Rect& view = object().get<rt::Camera>()->viewport;
    // Pixels become fractions of the texture: at a width of 300 the edge is 0.005, so a view from
    // 0 to 1 fades from 0.005 to 0.995.
    const rt::Vec2 edge(kEdgePixels / previous_frame_->width(),
                        kEdgePixels / previous_frame_->height()),
        low(view.x, view.y);
    const rt::Vec2 high = low + rt::Vec2(view.w, view.h) - edge;
    values.set("_View", rt::Vec4(low + edge, high));
}

bool Trail::on_image(const std::shared_ptr<rt::Texture>& source,
                     const std::shared_ptr<rt::Texture>& target) {
    const int width = std::max(source->width() / 2, 1), height = std::max(source->height() / 2, 1);
    if (!previous_frame_ || previous_frame_->width() != width ||
        previous_frame_->height() != height) {
        previous_frame_ = rt::Texture::create_render_target(width, height);
        // Without this copy, the first blend would read a texture that nothing has been drawn to.
        rt::blit(source, previous_frame_, copy_material_);
    }
    PostEffect::on_image(source, target);
    // The result is stored, not the source, so that it carries the remains of older frames into
    // the next one.
    rt::blit(target, previous_frame_, copy_material_);
    return true;
}

void Trail::set_parameters(rt::Parameters& values) {
    constexpr float kMaxStrength = 0.95F;  // at 1 the image would freeze
    values.set("_Last", previous_frame_);
    values.set("_PreviousOpacity", strength * kMaxStrength);
    values.set("_Angle", rotation);
}

Bloom::Bloom()
    : PostEffect("bloom"), bright_material_("bloom bright"), blur_material_("bloom blur") {}

bool Bloom::on_image(const std::shared_ptr<rt::Texture>& source,
                     const std::shared_ptr<rt::Texture>& target) {
    const int width = std::max(source->width() / 4, 1), height = std::max(source->height() / 4, 1);
    if (!glow_ || glow_->width() != width || glow_->height() != height) {
        glow_ = rt::Texture::create_render_target(width, height);
        blurred_ = rt::Texture::create_render_target(width, height);
    }
    rt::blit(source, glow_, bright_material_);
    // The blur runs across and then down, swapping the two textures so that no pass reads the one
    // it writes. For a source 1280 pixels wide, the glow is 320 wide and the step 0.00625: two of
    // its pixels or eight of the source.
    blur_material_.parameters.set("_Step", rt::Vec4(2.0f / width, 0, 0, 0));
    rt::blit(glow_, blurred_, blur_material_);
    blur_material_.parameters.set("_Step", rt::Vec4(0, 2.0f / height, 0, 0));
    rt::blit(blurred_, glow_, blur_material_);
    return PostEffect::on_image(source, target);
}

void Bloom::set_parameters(rt::Parameters& values) {
    values.set("_Glow", glow_);
    values.set("_Strength", strength);
    values.set("_Color", tint);
    values.set("_Saturation", saturation);
    values.set("_AddedLight", rt::Vec4(added_light.r, added_light.g, added_light.b, 0));
}

}  // namespace seirinki
