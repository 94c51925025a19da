#include "script/scene_tint.h"

#include <algorithm>

#include "field/map/map_drawing.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "state/game_system.h"
#include "state/save_layout.h"

namespace seirinki {
namespace {

constexpr int kFixedPointOne = 4096, kNormalBlending = 1;

void start_tint_fade(GameLib& app, int from, int to, int frames) {
    constexpr int kNoFade = 0;
    set(app, tint_fade_target, frames > 0 ? to + 1 : kNoFade);
    app.data_FlgHalfDrawAlphaObj = to;
    app.data_FlgHalfDrawAlphaWait = app.tint_fade_frames = std::max(frames, 0);
    app.data_FlgHalfDrawAlphaWork = from * kFixedPointOne;
    app.data_FlgHalfDrawAlphaAdd = frames > 0 ? (to - from) * kFixedPointOne / frames : 0;
}

float remaining_fade_fraction(const GameLib& app) {
    return app.tint_fade_frames > 0 ? static_cast<float>(app.data_FlgHalfDrawAlphaWait) /
                                          static_cast<float>(app.tint_fade_frames)
                                    : 0;
}

void end_tint_fade(GameLib& app) {
    const int opacity = get(app, tint_fade_target) - 1;
    if (opacity < 0) return;
    set(app, tint_fade_target, 0);
    set(app, saved::tint_opacity, opacity);
    if (opacity == 0) set(app, saved::tint_mode, 0);
}

void update_tint_fade(GameLib& app) {
    if (app.data_FlgHalfDrawAlphaWait <= 0) return;
    --app.data_FlgHalfDrawAlphaWait;
    if (app.data_FlgHalfDrawAlphaWait > 0) {
        app.data_FlgHalfDrawAlphaWork += app.data_FlgHalfDrawAlphaAdd;
        set(app, saved::tint_opacity, app.data_FlgHalfDrawAlphaWork / kFixedPointOne);
        return;
    }
    end_tint_fade(app);
}

void fill_with_tint(GameLib& app, int mode, int colour, int percent) {
    auto& blend = app.sys->shared_data.alpha_mode;
    const auto before = blend;
    blend = static_cast<std::remove_reference_t<decltype(blend)>>(mode - 1);  // mode 0 = no tint
    const auto alpha = static_cast<std::uint32_t>(percent * 255 / 100);
    colour &= 0xffffff;
    const Colour tint = colour_of(colour, static_cast<float>(alpha) / 255);
    if (mode != kNormalBlending || !draw_map_darkness(app, tint))
        fillRectRGB(app, 0, 0, kCanvasWidth, kCanvasHeight,
                    alpha << 24 | static_cast<std::uint32_t>(colour));
    blend = before;
}

/// Fades the tint out over a number of frames, or removes it at once if `frames` is 0.
void remove_tint(GameLib& app, int frames) {
    app.old_tint_opacity = 0;
    start_tint_fade(app, get(app, saved::tint_opacity), 0, frames);
    if (frames < 1) set(app, saved::tint_mode, 0);
}

}  // namespace

void set_scene_tint(GameLib& app, std::span<const int> parameters) {
    const auto parameter = [&](std::size_t i) { return i < parameters.size() ? parameters[i] : 0; };
    const int mode = parameter(0), old_mode = get(app, saved::tint_mode);
    if (mode == 0) {
        if (old_mode != 0) remove_tint(app, parameter(1));
        return;
    }
    const int colour = parameter(1), opacity = parameter(2), final_opacity = parameter(3),
              frames = parameter(4);
    const bool has_opacity = parameters.size() >= 3, has_final_opacity = parameters.size() >= 4,
               fades = parameters.size() >= 5;
    const int old_colour = get(app, saved::tint_colour),
              old_opacity = get(app, saved::tint_opacity);
    const bool is_same_colour = mode == old_mode && colour == old_colour;
    if (is_same_colour && (!has_final_opacity || final_opacity == old_opacity)) return;

    const bool starts_from_current = opacity < 0;
    const bool blends_colours = starts_from_current && old_mode != 0 && !is_same_colour;
    app.old_tint_opacity = blends_colours ? old_opacity : 0;
    if (blends_colours) app.old_tint_colour = old_colour;
    int start_opacity = std::clamp(opacity, 0, 100);
    if (!has_opacity) start_opacity = mode == kNormalBlending ? 50 : 100;
    if (starts_from_current && is_same_colour) start_opacity = old_opacity;
    app.fades_from_map_tint = old_mode == 0 && start_opacity == 0;
    set(app, saved::tint_mode, mode);
    set(app, saved::tint_colour, colour);
    set(app, saved::tint_opacity, start_opacity);
    if (fades)
        start_tint_fade(app, start_opacity, std::clamp(final_opacity, 0, 100), frames);
    else
        start_tint_fade(app, start_opacity, start_opacity, 0);
}

void draw_scene_tint(GameLib& app) {
    const int mode = get(app, saved::tint_mode);
    if (mode == 0) return;
    if (const float old_opacity =
            static_cast<float>(app.old_tint_opacity) * remaining_fade_fraction(app);
        old_opacity >= 1)
        fill_with_tint(app, kNormalBlending, app.old_tint_colour, static_cast<int>(old_opacity));
    fill_with_tint(app, mode, get(app, saved::tint_colour), get(app, saved::tint_opacity));
    update_tint_fade(app);
}

void finish_scene_tint_fade(GameLib& app) {
    end_tint_fade(app);
    const int opacity = get(app, saved::tint_opacity);
    start_tint_fade(app, opacity, opacity, 0);
    app.old_tint_opacity = 0;
    app.fades_from_map_tint = false;
}

float map_tint_fraction(const GameLib& app) {
    if (!get(app, saved::tint_mode)) return 1;
    if (app.data_FlgHalfDrawAlphaObj == 0) return 1 - remaining_fade_fraction(app);
    return app.fades_from_map_tint ? remaining_fade_fraction(app) : 0;
}

}  // namespace seirinki
