#include "script/scene_tint.h"

#include <algorithm>

#include "field/map/map_drawing.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki {
namespace {

constexpr int kOne = 4096, kCovers = 1;

void fade(GameLib& app, int from, int to, int frames) {
    set(app, tint_fades_to, frames > 0 ? to + 1 : 0);
    app.data_FlgHalfDrawAlphaObj = to;
    app.data_FlgHalfDrawAlphaWait = app.tint_fade_frames = std::max(frames, 0);
    app.data_FlgHalfDrawAlphaWork = from * kOne;
    app.data_FlgHalfDrawAlphaAdd = frames > 0 ? (to - from) * kOne / frames : 0;
}

float fade_left(const GameLib& app) {
    return app.tint_fade_frames > 0 ? static_cast<float>(app.data_FlgHalfDrawAlphaWait) /
                                          static_cast<float>(app.tint_fade_frames)
                                    : 0;
}

void end_fade(GameLib& app) {
    const int opacity = get(app, tint_fades_to) - 1;
    if (opacity < 0) return;
    set(app, tint_fades_to, 0);
    set(app, place::tint_opacity, opacity);
    if (opacity == 0) set(app, place::tint_mode, 0);
}

void step_fade(GameLib& app) {
    if (app.data_FlgHalfDrawAlphaWait <= 0) return;
    if (--app.data_FlgHalfDrawAlphaWait > 0) {
        app.data_FlgHalfDrawAlphaWork += app.data_FlgHalfDrawAlphaAdd;
        set(app, place::tint_opacity, app.data_FlgHalfDrawAlphaWork / kOne);
        return;
    }
    end_fade(app);
}

void cover(GameLib& app, int mode, int colour, int percent) {
    auto& blend = app.sys->shared_data.alpha_mode;
    const auto before = blend;
    blend = static_cast<std::remove_reference_t<decltype(blend)>>(mode - 1);
    const auto alpha = static_cast<std::uint32_t>(percent * 255 / 100);
    colour &= 0xffffff;
    const Colour dark = colour_of(colour, static_cast<float>(alpha) / 255);
    if (mode != kCovers || !draw_map_darkness(app, dark))
        fillRectRGB(app, 0, 0, kPictureWidth, kPictureHeight,
                    alpha << 24 | static_cast<std::uint32_t>(colour));
    blend = before;
}

}  // namespace

void set_scene_tint(GameLib& app, std::span<const int> numbers) {
    const auto n = [&](std::size_t i) { return i < numbers.size() ? numbers[i] : 0; };
    const int mode = n(0), colour = n(1), now = get(app, place::tint_mode);
    const int opacity = get(app, place::tint_opacity), old_colour = get(app, place::tint_colour);
    const bool same_colour = mode == now && old_colour == colour;
    const bool same =
        mode == now && (mode < 1 || (same_colour && (numbers.size() < 4 || opacity == n(3))));
    if (same) return;
    app.old_tint_opacity = 0;
    if (mode == 0) {
        fade(app, opacity, 0, colour);
        if (colour < 1) set(app, place::tint_mode, 0);
        return;
    }
    const bool grows = n(2) < 0;
    if (grows && now != 0 && !same_colour) {
        app.old_tint_colour = old_colour;
        app.old_tint_opacity = opacity;
    }
    const int begin = numbers.size() < 3     ? (mode == kCovers ? 50 : 100)
                      : grows && same_colour ? opacity
                                             : std::clamp(n(2), 0, 100);
    app.tint_comes_from_place = now == 0 && begin == 0;
    set(app, place::tint_mode, mode);
    set(app, place::tint_colour, colour);
    set(app, place::tint_opacity, begin);
    const bool fades = numbers.size() >= 5;
    fade(app, begin, fades ? std::clamp(n(3), 0, 100) : begin, fades ? n(4) : 0);
}

void draw_scene_tint(GameLib& app) {
    const int mode = get(app, place::tint_mode);
    if (mode == 0) return;
    if (const float old = static_cast<float>(app.old_tint_opacity) * fade_left(app); old >= 1)
        cover(app, kCovers, app.old_tint_colour, static_cast<int>(old));
    cover(app, mode, get(app, place::tint_colour), get(app, place::tint_opacity));
    step_fade(app);
}

void settle_scene_tint(GameLib& app) {
    end_fade(app);
    const int opacity = get(app, place::tint_opacity);
    fade(app, opacity, opacity, 0);
    app.old_tint_opacity = 0;
    app.tint_comes_from_place = false;
}

float share_of_own_tint(const GameLib& app) {
    if (!get(app, place::tint_mode)) return 1;
    if (app.data_FlgHalfDrawAlphaObj == 0) return 1 - fade_left(app);
    return app.tint_comes_from_place ? fade_left(app) : 0;
}

}  // namespace seirinki
