#include "effects/map_weather.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <utility>

#include "effects/bloom.h"
#include "effects/effect_state.h"
#include "render/colours.h"
#include "render/render_state.h"
#include "render/shapes.h"
#include "script/scene_tint.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_layout.h"

namespace seirinki::MapAtmosphere {
namespace {

using MapLightCtrl::Zone;

constexpr int kFadeFrames = 60;  ///< duration of a gradual change
constexpr int kFogOpacity = 36;  ///< opacity of the fog in percent

enum class Shape { dot, flake, glow, streak, leaf, ring };

/// The particles of a weather type.
struct WeatherParticles {
    Shape shape = Shape::dot;
    int count = 0;
    int colour = 0;
    float opacity = 0, size = 0;
    Vec2 speed{0};   ///< pixels per frame
    float sway = 0;  ///< pixels to each side
};

constexpr float kFullCircle = 2 * std::numbers::pi_v<float>;

/// In the order of `Weather`. Weather without particles has an empty row.
const WeatherParticles kWeatherParticles[]{
    {},
    {Shape::streak, 170, 0xd6e8fc, 0.75F, 34, {-3.2F, 15}, 0},
    {Shape::flake, 170, 0xffffff, 1, 8, {-0.5F, 1.5F}, 16},
    {Shape::dot, 120, 0x2a2630, 0.8F, 5, {0.4F, 1.1F}, 20},
    {Shape::leaf, 26, 0xc8d060, 1, 11, {-1.5F, 0.9F}, 26},
    {Shape::leaf, 44, 0xffc4da, 1, 9, {-1.1F, 0.8F}, 30},
    {Shape::dot, 70, 0xf4e4c0, 0.6F, 5, {-0.35F, 0.1F}, 14},
    {Shape::glow, 60, 0xff8a38, 1, 8, {0.3F, -1.3F}, 14},
    {Shape::glow, 40, 0x9fe8d8, 0.8F, 8, {0.1F, -0.25F}, 34},
    {Shape::ring, 24, 0xd8f4ff, 0.55F, 7, {0, -0.9F}, 9},
    {},
};
static_assert(std::size(kWeatherParticles) == std::size(kWeatherNames),
              "each weather needs a row in `kWeatherParticles`");

/// Returns the number of the current frame. It starts again before a float would become inexact.
float animation_time(const GameLib& app) { return static_cast<float>(app.sysTim % 100'000); }

enum class FlakeProperty { start_x, start_y, scale, twinkle, spin, start_angle, sway };

/// Returns a pseudo-random number from 0 to 1 that is the same for a flake in every frame. Each
/// property of a flake gets a different number.
float flake_random(int flake, FlakeProperty property) {
    auto x = static_cast<std::uint32_t>(flake * 7 + static_cast<int>(property) + 1) * 2654435761u;
    x = (x ^ (x >> 15)) * 2246822519u;
    return static_cast<float>((x ^ (x >> 13)) & 0xffff) / 65536;
}

/// Draws an octagon that fades out from its centre to its corners.
void draw_dot(GameLib& app, Vec2 at, float radius, const Colour& colour, bool is_additive) {
    const Colour rim(colour.r, colour.g, colour.b, 0);
    const auto corner = [&](int number) {
        const float angle = static_cast<float>(number) * kFullCircle / 8;
        return at + Vec2(std::cos(angle), std::sin(angle)) * radius;
    };
    for (int i = 0; i < 8; i += 2) {
        fill_quad(app, {at, corner(i), corner(i + 1), corner(i + 2)}, {colour, rim, rim, rim},
                  is_additive);
    }
}

/// Draws a diamond-shaped leaf. While `angle` changes, its width changes too, as if the leaf also
/// rolled around its long axis.
void draw_leaf(GameLib& app, Vec2 at, float size, float angle, const Colour& colour) {
    constexpr float kMaxWidth = 0.45F;  // relative to the length
    constexpr float kRollSpeed = 1.7F;  // relative to the change of `angle`
    const float width = kMaxWidth * std::cos(angle * kRollSpeed);
    const Vec2 length_axis = Vec2(std::cos(angle), std::sin(angle)) * size;
    const Vec2 width_axis = Vec2(-length_axis.y, length_axis.x) * width;
    const Colour dark(colour.r * 0.8F, colour.g * 0.8F, colour.b * 0.8F, colour.a);
    fill_quad(app, {at - length_axis, at - width_axis, at + length_axis, at + width_axis},
              {dark, colour, colour, dark}, kBlendNormally);
}

void draw_ring(GameLib& app, Vec2 at, float radius, const Colour& colour) {
    constexpr int kCorners = 10;
    const auto corner = [&](int number) {
        const float angle = static_cast<float>(number) * kFullCircle / kCorners;
        return at + Vec2(std::cos(angle), std::sin(angle)) * radius;
    };
    for (int i = 0; i < kCorners; ++i) {
        const Vec2 a = corner(i), b = corner(i + 1);
        drawLine(app, a.x, a.y, b.x, b.y, colour, 1.5F);
    }
    const Vec2 highlight = at - Vec2(radius, radius) * 0.35F;
    draw_dot(app, highlight, radius * 0.4F, colour, kBlendNormally);
}

void draw_flake(GameLib& app, const WeatherParticles& particles, int flake, Vec2 at, float scale) {
    const float time = animation_time(app);
    const float size = particles.size * scale;
    const float twinkle =
        0.5F + 0.5F * std::sin(time * 0.04F + 40 * flake_random(flake, FlakeProperty::twinkle));
    const float strength = particles.opacity * app.sys->effects->atmosphere.strength;
    switch (particles.shape) {
        case Shape::dot:
            return draw_dot(app, at, size, colour_of(particles.colour, strength), kBlendNormally);
        case Shape::flake:  // with a shadow, so that it is visible on snow
            draw_dot(app, at + Vec2(1.5F, 3), size, colour_of(0x5f88c0, strength * 0.75F),
                     kBlendNormally);
            return draw_dot(app, at, size, colour_of(particles.colour, strength), kBlendNormally);
        case Shape::glow:
            return draw_dot(app, at, size, colour_of(particles.colour, strength * twinkle),
                            kBlendAdditively);
        case Shape::ring:
            return draw_ring(app, at, size, colour_of(particles.colour, strength));
        case Shape::leaf: {
            const float spin = 0.02F + 0.03F * flake_random(flake, FlakeProperty::spin),
                        start_angle = 9 * flake_random(flake, FlakeProperty::start_angle);
            const float angle = time * spin + start_angle;
            return draw_leaf(app, at, size, angle, colour_of(particles.colour, strength));
        }
        case Shape::streak: {
            const Vec2 end = at - particles.speed * (size / glm::length(particles.speed));
            drawLine(app, at.x, at.y, end.x, end.y, colour_of(particles.colour, strength), 1.5F);
        }
    }
}

/// Whether a part of the map contains the centre of the view.
bool contains_centre(const Zone& area, const Zone& view) {
    const int x = view.x + view.w / 2, y = view.y + view.h / 2;
    return x >= area.x && x < area.x + area.w && y >= area.y && y < area.y + area.h;
}

/// Returns the last entry in the list (a tint, weather or vignette) whose part of the map contains
/// the centre of the view.
template <class Value>
Value value_at(const std::vector<std::pair<Zone, Value>>& areas, const Zone& view) {
    Value last{};
    for (const auto& [area, value] : areas)
        if (contains_centre(area, view)) last = value;
    return last;
}

/// Whether the centre of the view is in a room, where no white fog is drawn. Rooms are found by
/// the rectangles that stop light (`kWall`), because each of them covers a whole room.
bool is_in_room(const GameLib& app, const Zone& view) {
    return std::ranges::any_of(app.sys->effects->light_zones, [&](const Zone& room) {
        return room.type == Zone::kWall && contains_centre(room, view);
    });
}

void start_weather(GameLib& app, AtmosphereState& atmosphere, Weather new_weather) {
    const int fog_fade_frames = atmosphere.is_immediate ? 0 : kFadeFrames;
    if (atmosphere.weather == Weather::mist) set_white_fog(app, 0, fog_fade_frames);
    if (new_weather == Weather::mist) set_white_fog(app, kFogOpacity, fog_fade_frames);
    atmosphere.weather = new_weather;
    atmosphere.strength = atmosphere.is_immediate ? 1 : 0;
}

/// Advances the weather by one frame. The old weather fades out before the new one starts.
void update_weather(GameLib& app, AtmosphereState& atmosphere, Weather new_weather) {
    const float step = atmosphere.is_immediate ? 1 : 1.0F / kFadeFrames;
    if (new_weather == atmosphere.weather) {
        atmosphere.strength = std::min(1.0F, atmosphere.strength + step);
        return;
    }
    // Mist is a white fog, which fades in and out by itself. All other weather consists of
    // particles.
    const bool has_particles = atmosphere.weather != Weather::mist;
    atmosphere.strength = has_particles ? std::max(0.0F, atmosphere.strength - step) : 0;
    if (atmosphere.strength == 0) start_weather(app, atmosphere, new_weather);
}

/// Advances the tint by one frame. A darkening tint fades out before a brightening one starts, and
/// vice versa.
void update_tint(AtmosphereState& atmosphere, const Tint& target) {
    Tint& tint = atmosphere.tint;
    if (atmosphere.is_immediate) {
        tint = target;
        return;
    }
    if (tint.is_additive != target.is_additive && tint.colour.a > 0) {
        tint.colour.a = std::max(0.0F, tint.colour.a - 1.0F / kFadeFrames);
        return;
    }
    if (tint.colour.a <= 0) tint = {{target.colour.r, target.colour.g, target.colour.b, 0}};
    tint.is_additive = target.is_additive;
    const float fraction = 4.0F / kFadeFrames;  // of the remaining difference
    tint.colour.r += (target.colour.r - tint.colour.r) * fraction;
    tint.colour.g += (target.colour.g - tint.colour.g) * fraction;
    tint.colour.b += (target.colour.b - tint.colour.b) * fraction;
    tint.colour.a += (target.colour.a - tint.colour.a) * fraction;
}

}  // namespace

void add_tint(GameLib& app, const Zone& area, Colour colour, bool is_additive) {
    if (app.sys->effects)
        app.sys->effects->atmosphere.tints.push_back({area, {colour, is_additive}});
}

void add_weather(GameLib& app, const Zone& area, Weather weather) {
    if (app.sys->effects) app.sys->effects->atmosphere.weathers.push_back({area, weather});
}

void add_vignette(GameLib& app, const Zone& area, int row) {
    if (app.sys->effects) app.sys->effects->atmosphere.vignettes.push_back({area, row});
}

int current_vignette(const GameLib& app) {
    const Zone view{
        .x = app.scr_x, .y = app.scr_y, .w = app.scr_put_dot_size_x, .h = app.scr_put_dot_size_y};
    return app.sys->effects ? value_at(app.sys->effects->atmosphere.vignettes, view) : 0;
}

void clear(GameLib& app) {
    if (app.sys->effects) app.sys->effects->atmosphere = {};
}

void clear_areas(GameLib& app) {
    if (!app.sys->effects) return;
    app.sys->effects->atmosphere.tints.clear();
    app.sys->effects->atmosphere.weathers.clear();
    app.sys->effects->atmosphere.vignettes.clear();
}

Weather weather_at(const GameLib& app, int x, int y) {
    if (!app.sys->effects) return Weather::none;
    return value_at(app.sys->effects->atmosphere.weathers, Zone{.x = x, .y = y});
}

Weather current_weather(const GameLib& app) {
    return app.sys->effects ? app.sys->effects->atmosphere.weather : Weather::none;
}

Tint tint_at(const GameLib& app, int x, int y) {
    if (!app.sys->effects) return {};
    return value_at(app.sys->effects->atmosphere.tints, Zone{.x = x, .y = y});
}

float tint_darkness(const GameLib& app) {
    constexpr int kCoveringTint = 1;
    if (!app.sys->effects) return 0;
    const Tint& tint = app.sys->effects->atmosphere.tint;
    const float map_tint = tint.is_additive ? 0 : tint.colour.a * map_tint_fraction(app);
    const bool has_scene_tint = get(app, saved::tint_mode) == kCoveringTint;
    const int scene_opacity = has_scene_tint ? get(app, saved::tint_opacity) : 0;
    return std::max(map_tint, static_cast<float>(scene_opacity) / 100);
}

bool is_in_building(const GameLib& app, const Zone& view) {
    if (!app.sys->effects) return false;
    // Outdoor places have a tint, at least `day`. Larger buildings, such as castles, have none.
    return is_in_room(app, view) ||
           std::ranges::none_of(app.sys->effects->atmosphere.tints, [&](const auto& entry) {
               return contains_centre(entry.first, view);
           });
}

Tint update(GameLib& app, const Zone& view) {
    if (!app.sys->effects) return {};
    constexpr int kMaxDistance = 240;  // pixels; a longer distance means a door or a scene cut
    AtmosphereState& atmosphere = app.sys->effects->atmosphere;
    const Vec2 previous_corner = std::exchange(atmosphere.view_corner, Vec2(view.x, view.y));
    atmosphere.is_immediate |=
        glm::distance(previous_corner, atmosphere.view_corner) > kMaxDistance;
    update_weather(app, atmosphere, value_at(atmosphere.weathers, view));
    set_white_fog_factor(app, is_in_room(app, view) ? 0 : 1);
    update_tint(atmosphere, value_at(atmosphere.tints, view));
    atmosphere.is_immediate = false;
    return atmosphere.tint;
}

void draw_weather(GameLib& app, Vec2 scroll) {
    constexpr float kMargin = 40;
    if (!app.sys->effects || (app.sys->draw && app.sys->draw->is_frame_hidden)) return;
    const WeatherParticles& particles =
        kWeatherParticles[static_cast<std::size_t>(app.sys->effects->atmosphere.weather)];
    const Vec2 corner(-app.sys->screen_ofx - kMargin, -app.sys->screen_ofy - kMargin);
    const Vec2 size(kCanvasWidth - 2 * corner.x, kCanvasHeight - 2 * corner.y);
    const float time = animation_time(app);
    const int count =
        graphics_quality(app) == GraphicsQuality::low ? particles.count / 2 : particles.count;
    for (int i = 0; i < count; ++i) {
        const float scale = 0.6F + 0.7F * flake_random(i, FlakeProperty::scale);
        const float sway =
            particles.sway * std::sin(time * 0.02F + 50 * flake_random(i, FlakeProperty::sway));
        const Vec2 start(flake_random(i, FlakeProperty::start_x) * size.x + sway,
                         flake_random(i, FlakeProperty::start_y) * size.y);
        Vec2 at = start + particles.speed * (time * scale) - scroll;
        // Particles that leave the screen reappear on the opposite side.
        at -= glm::floor(at / size) * size;
        draw_flake(app, particles, i, corner + at, scale);
    }
}

void draw_sun_and_shade(GameLib& app, const Zone& view) {
    constexpr int kSun = 0xffb850, kShade = 0x141a4c;
    // The sun fades out while the darkness increases by `kDusk`, up to `kNight`.
    constexpr float kNight = 0.25F, kDusk = 0.05F;
    if (graphics_quality(app) != GraphicsQuality::high ||
        (app.sys->draw && app.sys->draw->is_frame_hidden))
        return;
    const float left = static_cast<float>(-app.sys->screen_ofx - kSideMargin);
    const float top = static_cast<float>(-app.sys->screen_ofy);
    const float width = kCanvasWidth - 2 * left, height = kCanvasHeight - 2 * top;
    // `strength` is for the corners: top left, top right, bottom right, bottom left.
    const auto fill = [&](int colour, std::array<float, 4> strength, bool is_additive) {
        CornerColours corners;
        for (std::size_t i = 0; i < 4; ++i) corners[i] = colour_of(colour, strength[i]);
        fillRect(app, left, top, width, height, corners, is_additive);
    };
    // The sunlight is weak, because stronger light would wash out the colours.
    const float sun = std::clamp((kNight - tint_darkness(app)) / kDusk, 0.0F, 1.0F);
    if (sun > 0 && !is_in_building(app, view))
        fill(kSun, {0.09F * sun, 0.04F * sun, 0, 0.03F * sun}, kBlendAdditively);
    fill(kShade, {0, 0.05F, 0.15F, 0.05F}, kBlendNormally);
}

}  // namespace seirinki::MapAtmosphere
