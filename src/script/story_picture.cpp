#include "script/story_picture.h"

#include <algorithm>
#include <array>
#include <utility>

#include "render/images.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kImageSlot = 4, kFirstSheet = 12;

/// Fills the sides of a screen that is wider than the picture, so that the map isn't visible there.
/// The picture continues there as a mirror image that fades to black.
void draw_sides(GameLib& app, int width, int height, float alpha) {
    if (app.sys->screen_ofx <= 0) return;
    constexpr int kFadeWidth = 110, kOverhang = 5;  // beyond the edge of the screen
    const int side_width = app.sys->screen_ofx + kOverhang;
    const auto fill_width = static_cast<float>(side_width);
    const Colour clear{0, 0, 0, 0}, dark{0, 0, 0, alpha * std::min(fill_width / kFadeWidth, 1.F)};
    auto& mirrored = app.sys->shared_data.sprite_hanten_flg;
    const auto before = std::exchange(mirrored, 1);
    const auto draw = [&](int from, int to, const CornerColours& shade) {
        const auto left = static_cast<float>(to);
        IdrawImageNumCut(app, kImageSlot, left, 0, {from, 0, side_width, height}, {.alpha = alpha});
        fillRect(app, left, 0, fill_width, static_cast<float>(height), shade);
    };
    draw(0, -side_width, {dark, clear, clear, dark});
    draw(width - side_width, width, {clear, dark, dark, clear});
    mirrored = before;
}

}  // namespace

bool is_story_picture_fullscreen(const GameLib& app) {
    constexpr int kFirstPersonPicture = 35, kLastPersonPicture = 53;
    constexpr std::array kMorePersonPictures{67, 71};
    const int picture = app.story_image;
    const bool shows_person =
        (picture >= kFirstPersonPicture && picture <= kLastPersonPicture) ||
        std::ranges::find(kMorePersonPictures, picture) != kMorePersonPictures.end();
    return picture && !shows_person;
}

void show_story_picture(GameLib& app, int num, int frames) {
    if (num && num != app.story_image) {
        // A picture that replaces another one doesn't fade in. This allows sudden changes, such as
        // a jewel that stops glowing.
        const float before = app.story_image ? app.story_image_opacity : 0;
        image_ptn_set_name_png(app, "set1", kImageSlot, "", -1, num + kFirstSheet);
        app.story_image = num;
        app.story_image_opacity = before;
    }
    const float step = 100 / static_cast<float>(std::max(frames, 1));
    app.story_image_opacity_step = num ? step : -step;
}

void finish_story_picture_fade(GameLib& app) {
    app.story_image_opacity = app.story_image_opacity_step > 0 ? 100 : 0;
}

void draw_story_picture(GameLib& app, bool is_somebody_speaking) {
    if (!app.story_image) return;
    constexpr float kSkippingFactor = 100;  // fades are much faster while text is skipped
    const float fade = get(app, saved::is_skipping_text)
                           ? kSkippingFactor * app.story_image_opacity_step
                           : app.story_image_opacity_step;
    app.story_image_opacity = std::clamp(app.story_image_opacity + fade, 0.f, 100.f);
    if (app.story_image_opacity <= 0) return end_story_picture(app);
    if (!is_somebody_speaking && !is_story_picture_fullscreen(app)) {
        // Nobody speaks, so this picture is hidden. It fades in again when the next person speaks,
        // unless it was fading out.
        app.story_image_opacity = 0;
        return;
    }
    const int width = app.sys->tex_width[kImageSlot], height = app.sys->tex_height[kImageSlot];
    const float alpha = app.story_image_opacity / 100;
    auto left = static_cast<float>(kCanvasWidth - width) / 2;
    if (is_story_picture_fullscreen(app))
        draw_sides(app, width, height, alpha);
    else
        left -= static_cast<float>(app.sys->screen_ofx);  // where the party's portraits are shown
    IdrawImageNumCut(app, kImageSlot, left, 0, kWholePicture, {.alpha = alpha});
}

void end_story_picture(GameLib& app) {
    if (app.story_image) image_delete(app, kImageSlot);
    app.story_image = 0;
}

}  // namespace seirinki
