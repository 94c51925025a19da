#include "core/title_background.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "common/text.h"
#include "core/host_state.h"
#include "data/tables/menus.h"
#include "render/images.h"
#include "render/patterns.h"
#include "render/shapes.h"
#include "render/sprites.h"
#include "render/textures.h"
#include "runtime/texture.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Image slots, and the sheets that are loaded into them.
constexpr int kLogo = 2;
constexpr int kBackdrop = 3, kNightSheet = 3, kDawnSheet = 32;
constexpr int kMotto = 4, kMottoSheet = 10;
constexpr int kPrompt = 14, kPromptSheet = 9, kTapPrompt = 1049;  // the only pattern of this sheet
constexpr int kTitleFadeFrames = 40;

/// How a layer is animated once it has faded in.
enum class LayerAnimation { breathe, flicker, glow };

/// A layer of the title picture. It starts to fade in when the countdown `titleAnimTime` has fallen
/// to `fade_start`.
struct TitleLayer {
    int image, sheet;
    Cut part;      ///< only this part is loaded, because the rest of the sheet is empty
    int position;  ///< index in `titlePosData`
    int fade_start;
    LayerAnimation animation;
    /// Phase of the glow. It differs between the layers, so that the light moves round the golden
    /// ring of stars.
    float phase = 0;

    bool is_heroes() const { return animation == LayerAnimation::breathe; }
};
constexpr std::array<TitleLayer, 5> kTitleLayers{
    {{10, 1, {0, 158, 268, 158}, 4, 119, LayerAnimation::breathe},
     {21, 5, {354, 0, 606, 212}, 3, 179, LayerAnimation::flicker},
     {20, 17, {30, 0, 390, 250}, 2, 239, LayerAnimation::glow, 0.33F},
     {35, 29, {100, 40, 454, 428}, 1, 299, LayerAnimation::glow, 0.67F},
     {36, 30, {4, 0, 488, 336}, 0, 359, LayerAnimation::glow}}};
constexpr Cut kLogoPart{34, 42, 508, 196};
constexpr Vec2 kLogoSheet{1136, 380};

/// Stars bright enough to twinkle.
constexpr std::array<Vec2, 16> kStars{{{55, 27},
                                       {615, 89},
                                       {849, 54},
                                       {313, 156},
                                       {74, 3},
                                       {588, 176},
                                       {1096, 46},
                                       {219, 122},
                                       {1010, 24},
                                       {700, 130},
                                       {1110, 250},
                                       {40, 262},
                                       {356, 72},
                                       {928, 214},
                                       {470, 300},
                                       {180, 330}}};

/// Returns a sine wave from -1 to 1 with a period of `period` seconds. `phase` is in periods.
float sine_wave(const GameLib& app, float period, float phase = 0) {
    const double turns = running_seconds(app) / period + phase;
    return static_cast<float>(std::sin((turns - std::floor(turns)) * 2 * std::numbers::pi));
}

/// Returns how far the view has moved sideways, in pixels. It sways slowly, and never beyond the
/// edge of the backdrop.
float sway_offset(const GameLib& app) {
    constexpr int kMargin = 125, kMaxOffset = 8, kPeriodSeconds = 40;
    const int max_offset = std::clamp(kMargin - app.sys->screen_ofx, 0, kMaxOffset);
    return static_cast<float>(max_offset) * sine_wave(app, kPeriodSeconds);
}

/// Whether the title shows the landscape at dawn: from the ending until a new game is started.
bool is_dawn(const GameLib& app) { return get(app, saved::title_variant) != 0; }

/// Returns the opacity, in percent, of a layer that starts to fade in when the countdown has fallen
/// to `fade_start`.
int layer_opacity(int countdown, int fade_start) {
    if (countdown > fade_start) return 0;
    return std::min((fade_start + 1 - countdown) * 100 / kTitleFadeFrames, 100);
}

/// Draws a sheet, or the part of it that is loaded. `at` is the position of the upper left corner
/// of the whole sheet, even if only a part is drawn.
void draw_part(GameLib& app, int image, Cut part, Vec2 at, Vec2 zoom, int alpha, int flags = 0) {
    const Vec2 corner = at + Vec2(std::max(part.x, 0), part.y) * zoom / 100.0F;
    const Cut source = part.x < 0 ? kWholePicture : Cut{0, 0, part.w, part.h};
    SprReqSub(app, app.sys->shared_data.all_img[image], corner.x, corner.y, source,
              {.zoom = zoom, .flags = flags, .alpha = alpha});
}

constexpr bool kAddsLight = true;  ///< additive blending, for `fill_quad`

/// Draws two thin crossed rays.
void draw_twinkle(GameLib& app, Vec2 at, float light) {
    constexpr float kThin = 1.2F;
    const float length = 5 + 7 * light;
    const Colour white{1, 1, 1, light};
    for (const Vec2 ray : {Vec2(length, kThin), Vec2(kThin, length)}) {
        fill_quad(
            app,
            {at + Vec2(-ray.x, 0), at + Vec2(0, -ray.y), at + Vec2(ray.x, 0), at + Vec2(0, ray.y)},
            {white, white, white, white}, kAddsLight);
    }
}

/// Draws a falling star every few seconds, each time in a different place.
void draw_falling_star(GameLib& app, float shift) {
    constexpr double kPeriod = 9, kDuration = 0.9;
    const double now = running_seconds(app), star = std::floor(now / kPeriod);
    const auto progress = static_cast<float>((now - star * kPeriod) / kDuration);
    if (progress > 1) return;
    // Multiples of the golden ratio spread the places evenly.
    const auto variation = static_cast<float>(std::fmod(star * 0.618, 1));
    const Vec2 path(300, 126), direction = path / std::hypot(path.x, path.y);
    const Vec2 start(shift + 60 + 700 * variation, 14 + 60 * (1 - variation));
    const Vec2 head = start + path * progress,
               tail = head - direction * (110 * std::min(1.0F, 3 * progress));
    const Vec2 side = Vec2(-direction.y, direction.x) * 1.6F;
    const Colour bright{1, 1, 1, 1 - progress * progress}, transparent{1, 1, 1, 0};
    fill_quad(app, {tail - side, head - side, head + side, tail + side},
              {transparent, bright, bright, transparent}, kAddsLight);
}

void draw_sky(GameLib& app, float shift) {
    constexpr float kMinLight = 0.3F;  // a darker star isn't drawn
    for (std::size_t i = 0; i < kStars.size(); ++i) {
        // Each star twinkles at its own speed and time.
        const auto number = static_cast<float>(i);
        const float period = 4 + std::fmod(number * 1.7F, 3.0F), phase = number * 0.37F;
        const float light = sine_wave(app, period, phase);
        if (light > kMinLight)
            draw_twinkle(app, kStars[i] + Vec2(shift, 0), (light - kMinLight) / 0.7F);
    }
    draw_falling_star(app, shift);
}

/// Draws the heroes. Their feet stay on the ground while they breathe. They sway further than the
/// landscape because they are nearer.
void draw_heroes(GameLib& app, const TitleLayer& layer, Vec2 at, int alpha) {
    constexpr float kHeight = 330, kBreath = 0.006F;
    const float breath = kBreath * sine_wave(app, 4.5F);
    draw_part(app, layer.image, layer.part, at + Vec2(sway_offset(app), -kHeight * breath),
              Vec2(100, 100 + 100 * breath), alpha);
}

void draw_layer(GameLib& app, const TitleLayer& layer, Vec2 at, int alpha) {
    if (layer.is_heroes()) return draw_heroes(app, layer, at, alpha);
    if (layer.animation == LayerAnimation::flicker)
        alpha = alpha *
                static_cast<int>(92 + 5 * sine_wave(app, 1.3F) + 3 * sine_wave(app, 0.47F)) / 100;
    draw_part(app, layer.image, layer.part, at, Vec2(100), alpha);
    if (layer.animation != LayerAnimation::glow) return;
    constexpr float kGlow = 24;
    const int glow_alpha = static_cast<int>(kGlow * sine_wave(app, 6, layer.phase)) * alpha / 100;
    if (glow_alpha > 0)
        draw_part(app, layer.image, layer.part, at, Vec2(100), glow_alpha, kAdditive);
}

void draw_logo(GameLib& app, int countdown) {
    constexpr int kFadeStart = 59, kMiddleY = 190;
    if (app.sys->shared_data.all_img[kLogo] < 0 || countdown > kFadeStart) return;
    draw_part(app, kLogo, kLogoPart,
              Vec2(kCentreX, kMiddleY + 2 * sine_wave(app, 7)) - kLogoSheet / 2.0F, Vec2(100),
              layer_opacity(countdown, kFadeStart));
}

void draw_tap_prompt(GameLib& app, int countdown) {
    constexpr int kFadeStart = 9, kMaxDimming = 31;
    if (!app.tapStartFlg || countdown > kFadeStart) return;
    // Becomes darker and brighter again within 182 frames.
    const float degrees = static_cast<float>(app.sysTim / 2 % 91) * 2;
    const float dimming = std::sin(degrees * std::numbers::pi_v<float> / 180);
    const int light = 100 - static_cast<int>(kMaxDimming * dimming);
    draw_ptn_sub2(app, kTapPrompt,
                  kCentreX - static_cast<float>(get_ptn_width(app, kTapPrompt)) / 2,
                  static_cast<float>(app.sys->screen_ofy + 440),
                  {.alpha = 100 - 4 * countdown, .brightness = light});
}

void draw_motto(GameLib& app, int countdown) {
    const int slot = app.sys->shared_data.all_img[kMotto];
    constexpr int kFadeStart = 9;
    if (slot < 0 || countdown > kFadeStart) return;
    const Vec2 size(app.sys->tex_width[slot], app.sys->tex_height[slot]);
    draw_part(app, kMotto, kWholePicture, Vec2(kCentreX, app.sys->screen_ofy + 608) - size / 4.0F,
              Vec2(50), 100 - 5 * countdown);
}

}  // namespace

void load_title_pictures(GameLib& app) {
    const auto load = [&app](int image, int sheet) {
        image_ptn_set_name_png(app, "set", image, "", -1, sheet);
        if (const auto texture = texture_of(app, image)) texture->read_in_background();
    };
    load(kBackdrop, is_dawn(app) ? kDawnSheet : kNightSheet);
    for (const TitleLayer& layer : kTitleLayers)
        load_image_part(app, "set_" + ZeroFill(layer.sheet, 3), layer.image, layer.part);
    load(kMotto, kMottoSheet);
    load_image_part(app, "logo", kLogo, kLogoPart);
    if (app.tapStartFlg)
        image_ptn_set_name_png(app, "set", kPrompt, "tap_start_ptn", kTapPrompt, kPromptSheet);
}

void delete_title_pictures(GameLib& app) {
    if (app.sys->shared_data.all_img[kBackdrop] < 0) return;  // the slots contain other images now
    for (const int image : {kLogo, kBackdrop, kMotto, kPrompt}) image_delete(app, image);
    for (const TitleLayer& layer : kTitleLayers) image_delete(app, layer.image);
}

void draw_title(GameLib& app) {
    constexpr int kDawnOffset = 60, kHeroesFadeStart = 119, kLogoFadeStart = 60;
    const Vec2 shift(sway_offset(app), 0);
    const Vec2 backdrop_corner(-125, -64);  // the backdrop is larger than the screen
    draw_part(app, kBackdrop, kWholePicture, backdrop_corner + shift, Vec2(100), 100);
    draw_sky(app, shift.x);
    app.logo_cnt = -1;
    int countdown = app.titleAnimTime;
    const bool dawn = is_dawn(app);
    // At dawn the heroes are gone, so the time in which they would fade in is skipped.
    if (dawn && countdown > kLogoFadeStart && countdown <= kHeroesFadeStart)
        countdown = kLogoFadeStart;
    for (const TitleLayer& layer : kTitleLayers) {
        const int alpha = layer_opacity(countdown, layer.fade_start);
        if (!alpha || (dawn && layer.is_heroes())) continue;
        const Point2 at = GDAT::titlePosData[layer.position];
        draw_layer(app, layer, Vec2(at.x - (dawn ? kDawnOffset : 0), at.y) + shift, alpha);
    }
    draw_logo(app, countdown);
    draw_tap_prompt(app, countdown);
    draw_motto(app, countdown);
}

}  // namespace seirinki
