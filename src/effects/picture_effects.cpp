#include "effects/picture_effects.h"

#include <algorithm>

#include "effects/shaders.h"
#include "runtime/camera.h"
#include "runtime/texture.h"

namespace seirinki {

PictureEffect::PictureEffect(std::string_view shader) : material_((add_effect_shaders(), shader)) {}

bool PictureEffect::on_image(const std::shared_ptr<rt::Texture>& source,
                             const std::shared_ptr<rt::Texture>& target) {
    tell(material_.parameters);
    rt::blit(source, target, material_);
    return true;
}

bool Dissolve::on_image(const std::shared_ptr<rt::Texture>& source,
                        const std::shared_ptr<rt::Texture>& target) {
    constexpr int kFading = 30;  // frames; there is no fade from an image older than this
    const std::int64_t now = object().scene().clock.frame;
    set_on(false);
    const bool fits =
        last_ && last_->width() == source->width() && last_->height() == source->height();
    if (fits && share > 0 && now - taken_ < kFading) return PictureEffect::on_image(source, target);
    if (!fits) last_ = rt::Texture::target(source->width(), source->height());
    taken_ = now;
    rt::blit(source, last_, copy_);
    return false;
}

void Dissolve::tell(rt::Parameters& values) {
    values.set("_Last", last_);
    values.set("_Share", share);
    values.set("_Moved", moved);
    values.set("_Leader", leader);
    values.set("_Body", rt::Vec4(body.x, body.y, 0, 0));
    // Only fade within the view, and leave out its outermost pixels, because the image covers them
    // only partly.
    const rt::Rect& view = object().get<rt::Camera>()->viewport;
    const rt::Vec2 edge(1.5F / last_->width(), 1.5F / last_->height()), low(view.x, view.y);
    const rt::Vec2 high = low + rt::Vec2(view.w, view.h) - edge;
    values.set("_View", rt::Vec4(low + edge, high));
}

bool Trail::on_image(const std::shared_ptr<rt::Texture>& source,
                     const std::shared_ptr<rt::Texture>& target) {
    const int width = std::max(source->width() / 2, 1), height = std::max(source->height() / 2, 1);
    if (!last_ || last_->width() != width || last_->height() != height) {
        last_ = rt::Texture::target(width, height);
        rt::blit(source, last_, copy_);
    }
    PictureEffect::on_image(source, target);
    rt::blit(target, last_, copy_);
    return true;
}

void Trail::tell(rt::Parameters& values) {
    constexpr float kLongest = 0.95F;  // at 1 the image would freeze
    values.set("_Last", last_);
    values.set("_Share", strength * kLongest);
    values.set("_Angle", turn);
}

Bloom::Bloom() : PictureEffect("bloom"), bright_("bloom bright"), blur_("bloom blur") {}

bool Bloom::on_image(const std::shared_ptr<rt::Texture>& source,
                     const std::shared_ptr<rt::Texture>& target) {
    const int width = std::max(source->width() / 4, 1), height = std::max(source->height() / 4, 1);
    if (!glow_ || glow_->width() != width || glow_->height() != height) {
        glow_ = rt::Texture::target(width, height);
        blurred_ = rt::Texture::target(width, height);
    }
    rt::blit(source, glow_, bright_);
    blur_.parameters.set("_Step", rt::Vec4(2.0f / width, 0, 0, 0));
    rt::blit(glow_, blurred_, blur_);
    blur_.parameters.set("_Step", rt::Vec4(0, 2.0f / height, 0, 0));
    rt::blit(blurred_, glow_, blur_);
    return PictureEffect::on_image(source, target);
}

void Bloom::tell(rt::Parameters& values) {
    values.set("_Glow", glow_);
    values.set("_Strength", strength);
    values.set("_Color", tint);
    values.set("_Colours", colours);
    values.set("_Extra", rt::Vec4(extra.r, extra.g, extra.b, 0));
}

}  // namespace seirinki
