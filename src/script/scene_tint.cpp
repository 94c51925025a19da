/*
 * Tints the whole picture and changes the tint's opacity over a number of frames. `set_scene_tint`
 * stores mode, colour and opacity in the save and sets up the fade in `app`; `draw_scene_tint`
 * then paints the tint and advances the fade by one step per call. The place's own tint isn't
 * drawn here, but `map_tint_fraction` derives its share from the same fade, so that one gives way
 * to the other smoothly. Only the final opacity of a fade is in the save, so
 * `finish_scene_tint_fade` has to complete it after loading.
 */
#include "script/scene_tint.h"

#include <algorithm>
#include <optional>

#include "field/map/map_drawing.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

// Opacities are whole percents, but a step is often a fraction of one. The fade therefore counts
// in 1/4096 of a percent.
constexpr int kFixedPointOne = 4096;

/// Values of `saved::tint_mode`. All modes except 0 are a value of `alpha_mode`, plus 1.
enum TintMode { kTintOff = 0, kNormalBlending = 1 };

/// Returns the final opacity of a running fade.
std::optional<int> fade_target(const GameLib& app) {
    // The offset keeps a fade to 0 %, stored as 1, distinct from no fade, stored as 0.
    const int opacity_plus_one = get(app, tint_fade_target);
    if (opacity_plus_one == 0) return std::nullopt;
    return opacity_plus_one - 1;
}
void set_fade_target(GameLib& app, std::optional<int> opacity) {
    set(app, tint_fade_target, opacity ? *opacity + 1 : 0);
}

// Sets up the counters but leaves the saved opacity alone. From 0 to 50 in 20 frames, the step is
// 50 * 4096 / 20 = 10240, or 2.5 %. With no frames, there is no target and no step, which is how
// `hold_tint` stops a fade.
void start_tint_fade(GameLib& app, int from, int to, int frames) {
    set_fade_target(app, frames > 0 ? std::optional(to) : std::nullopt);
    app.data_FlgHalfDrawAlphaObj = to;
    app.data_FlgHalfDrawAlphaWait = app.tint_fade_frames = std::max(frames, 0);
    app.data_FlgHalfDrawAlphaWork = from * kFixedPointOne;
    app.data_FlgHalfDrawAlphaAdd = frames > 0 ? (to - from) * kFixedPointOne / frames : 0;
}

/// Keeps the tint at an opacity, without a fade.
void hold_tint(GameLib& app, int opacity) { start_tint_fade(app, opacity, opacity, 0); }

// Falls from 1 to 0 during a fade. The test also avoids a division by zero when no fade was set
// up.
float remaining_fade_fraction(const GameLib& app) {
    return app.tint_fade_frames > 0 ? static_cast<float>(app.data_FlgHalfDrawAlphaWait) /
                                          static_cast<float>(app.tint_fade_frames)
                                    : 0;
}

void end_tint_fade(GameLib& app) {
    const std::optional<int> opacity = fade_target(app);
    if (!opacity) return;
    set_fade_target(app, std::nullopt);
    set(app, saved::tint_opacity, *opacity);
    // A tint that has faded out is switched off, so that drawing stops and the place's own tint
    // counts fully again.
    if (*opacity == 0) set(app, saved::tint_mode, kTintOff);
}

void update_tint_fade(GameLib& app) {
    if (app.data_FlgHalfDrawAlphaWait <= 0) return;
    --app.data_FlgHalfDrawAlphaWait;
    // The last frame doesn't add a step but takes the stored target in `end_tint_fade`. Rounding
    // in the step therefore can't leave the tint slightly off its final opacity.
    if (app.data_FlgHalfDrawAlphaWait > 0) {
        app.data_FlgHalfDrawAlphaWork += app.data_FlgHalfDrawAlphaAdd;
        set(app, saved::tint_opacity, app.data_FlgHalfDrawAlphaWork / kFixedPointOne);
        return;
    }
    end_tint_fade(app);
}

// Paints one layer. `alpha_mode` is shared with other drawing, so it is put back at the end. 50 %
// becomes an alpha of 127, because the division rounds down.
void fill_with_tint(GameLib& app, int mode, int colour, int percent) {
    std::int8_t& alpha_mode = app.sys->shared_data.alpha_mode;
    const std::int8_t before = alpha_mode;
    alpha_mode = static_cast<std::int8_t>(mode - 1);  // see `TintMode`
    const auto alpha = static_cast<std::uint32_t>(percent * 255 / 100);
    colour &= 0xffffff;
    const Colour tint = colour_of(colour, static_cast<float>(alpha) / 255);
    // With normal blending, `draw_map_darkness` gets the first chance; the plain rectangle is
    // drawn only if it returns false. Other modes go straight to the rectangle.
    if (mode != kNormalBlending || !draw_map_darkness(app, tint))
        fillRectRGB(app, 0, 0, kCanvasWidth, kCanvasHeight,
                    alpha << 24 | static_cast<std::uint32_t>(colour));
    alpha_mode = before;
}

/// Fades the tint out over a number of frames, or removes it at once if `frames` is 0.
void remove_tint(GameLib& app, int frames) {
    // Otherwise the colour left from an earlier change would be painted again during this fade.
    app.old_tint_opacity = 0;
    start_tint_fade(app, get(app, saved::tint_opacity), 0, frames);
    // Without a fade, `end_tint_fade` has no target and wouldn't switch the mode off.
    if (frames < 1) set(app, saved::tint_mode, kTintOff);
}

}  // namespace

void set_scene_tint(GameLib& app, std::span<const int> parameters) {
    const auto parameter = [&](std::size_t i, int fallback = 0) {
        return i < parameters.size() ? parameters[i] : fallback;
    };
    const int mode = parameter(0), old_mode = get(app, saved::tint_mode);
    if (mode == kTintOff) {
        if (old_mode != kTintOff) remove_tint(app, parameter(1));
        return;
    }
    const int old_colour = get(app, saved::tint_colour),
              old_opacity = get(app, saved::tint_opacity);
    const int colour = parameter(1), opacity = parameter(2, mode == kNormalBlending ? 50 : 100),
              final_opacity = parameter(3, old_opacity), fade_frames = parameter(4);
    const bool is_same_colour = mode == old_mode && colour == old_colour;
    if (is_same_colour && final_opacity == old_opacity) return;

    // A negative opacity starts from what is visible. With the same mode and colour, the fade
    // continues from the current opacity. Otherwise the new colour starts at 0 while the old one
    // fades out: going from 60 % red to 50 % blue, the halfway point shows 30 % red under 25 %
    // blue.
    const bool starts_from_current = opacity < 0;
    const bool blends_colours = starts_from_current && old_mode != kTintOff && !is_same_colour;
    app.old_tint_opacity = blends_colours ? old_opacity : 0;
    if (blends_colours) app.old_tint_colour = old_colour;
    const int start_opacity =
        starts_from_current && is_same_colour ? old_opacity : std::clamp(opacity, 0, 100);
    // With no scene tint before and a start at 0 %, the place's own tint fades out during the fade
    // instead of vanishing at once.
    app.fades_from_map_tint = old_mode == kTintOff && start_opacity == 0;
    set(app, saved::tint_mode, mode);
    set(app, saved::tint_colour, colour);
    set(app, saved::tint_opacity, start_opacity);
    // The number of frames is the fifth parameter. Without it, the start opacity is held, even if
    // a final opacity is given.
    const bool fades = parameters.size() >= 5;
    if (fades)
        start_tint_fade(app, start_opacity, std::clamp(final_opacity, 0, 100), fade_frames);
    else
        hold_tint(app, start_opacity);
}

void draw_scene_tint(GameLib& app) {
    const int mode = get(app, saved::tint_mode);
    if (mode == kTintOff) return;
    // The old colour goes below the new one and is left out once it falls under 1 %.
    if (const float old_opacity =
            static_cast<float>(app.old_tint_opacity) * remaining_fade_fraction(app);
        old_opacity >= 1)
        fill_with_tint(app, kNormalBlending, app.old_tint_colour, static_cast<int>(old_opacity));
    fill_with_tint(app, mode, get(app, saved::tint_colour), get(app, saved::tint_opacity));
    // Advancing after drawing lets the first frame show the start opacity.
    update_tint_fade(app);
}

void finish_scene_tint_fade(GameLib& app) {
    end_tint_fade(app);
    // Also clears the counters, which may still belong to a fade from before the save was loaded.
    hold_tint(app, get(app, saved::tint_opacity));
    app.old_tint_opacity = 0;
    app.fades_from_map_tint = false;
}

// Gives 1 without a scene tint. While the scene's tint fades out, the share grows: with 15 of 60
// frames left, it is 0.75. While a tint fades in over the place's own, it shrinks instead; under
// other scene tints it is 0.
float map_tint_fraction(const GameLib& app) {
    if (!get(app, saved::tint_mode)) return 1;
    if (app.data_FlgHalfDrawAlphaObj == 0) return 1 - remaining_fade_fraction(app);
    return app.fades_from_map_tint ? remaining_fade_fraction(app) : 0;
}

}  // namespace seirinki
