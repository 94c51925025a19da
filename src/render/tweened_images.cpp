/*
 * Moves, scales and recolours named images gradually. `reqImgCtrl` stores a start state, a target
 * and a start time; each call of `execImgCtrl` then applies the state for the current scene time,
 * which callers read through `getClassImgCtrl`. An empty name marks an unused element.
 */
#include "render/tweened_images.h"

#include <algorithm>

#include "common/easing.h"
#include "render/colours.h"
#include "render/render_state.h"

namespace seirinki {
namespace {

TweenedImage* find_image(const GameLib& app, std::string_view name) {
    if (!app.sys->draw) return nullptr;
    auto& images = app.sys->draw->tweened_images;
    const auto found = std::ranges::find(images, name, &TweenedImage::name);
    return found == images.end() ? nullptr : &*found;
}

// Needs `draw`, so callers must have checked it or have found an image.
double scene_time(const GameLib& app) { return app.sys->draw->scene->clock.now; }

}  // namespace

// Packs the colour as 0xAARRGGBB. Clamping keeps a channel from spilling into its neighbour;
// fractions are cut off, so 0.5 becomes 127.
std::uint32_t ImgCtrl::GetRGBA() const {
    const auto channel_bits = [](float value, int shift) {
        return static_cast<std::uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255) << shift;
    };
    return channel_bits(color.a, 24) | channel_bits(color.r, 16) | channel_bits(color.g, 8) |
           channel_bits(color.b, 0);
}

void reqImgCtrl(GameLib& app, std::string_view name, const ImgTarget& target, float time) {
    TweenedImage* image = find_image(app, name);
    const bool is_new = !image;
    if (is_new) image = find_image(app, "");  // an unused element
    // If all elements are in use, a new image is dropped.
    if (!image || name.empty()) return;
    const TweenedImage::State target_state{
        target.pos, target.sca, colour_of(target.rgb, static_cast<float>(target.alp) / 100)};
    image->name = name;
    image->alpDst = target.alp;
    // Starting from the current state lets a new request in the middle of a movement continue
    // without a jump.
    image->from = {image->pos, image->sca, image->color};
    image->to = target_state;
    image->start_time = scene_time(app);
    // A new image has no earlier state to move from, so it appears at its target at once.
    image->duration = is_new ? 0 : time;
    if (image->duration <= 0) image->apply(target_state);
}

const ImgCtrl* getClassImgCtrl(const GameLib& app, std::string_view name) {
    return name.empty() ? nullptr : find_image(app, name);
}

void offImgCtrl(GameLib& app, std::string_view name) {
    if (TweenedImage* image = find_image(app, name)) *image = {};
}

void initImgCtrl(GameLib& app) {
    if (app.sys->draw) app.sys->draw->tweened_images.fill({});
}

void execImgCtrl(GameLib& app) {
    if (!app.sys->draw) return;
    for (TweenedImage& image : app.sys->draw->tweened_images) {
        if (image.name.empty() || image.duration <= 0) continue;
        const auto elapsed = static_cast<float>(scene_time(app) - image.start_time);
        if (elapsed >= image.duration) {
            // A duration of 0 marks the image as at rest, and later calls skip it. The target is
            // applied directly, so the end state is exact.
            image.duration = 0;
            image.apply(image.to);
            continue;
        }
        const float progress = Easing::ExpOut(elapsed, image.duration, 0, 1);
        // At progress 0.75, a value going from 100 to 200 is 175.
        const auto interpolate = [&](auto a, auto b) { return a + (b - a) * progress; };
        image.apply({interpolate(image.from.pos, image.to.pos),
                     interpolate(image.from.sca, image.to.sca),
                     interpolate(image.from.color, image.to.color)});
    }
}

}  // namespace seirinki
