#include "effects/map_air.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <utility>

#include "effects/effect_work.h"
#include "effects/map_look.h"
#include "render/colours.h"
#include "render/draw_work.h"
#include "render/shapes.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_map.h"

namespace seirinki::MapAir {
namespace {

using MapLightCtrl::Spot;

constexpr int kSoftly = 60;  ///< duration of a gradual change in frames
constexpr int kMist = 36;    ///< opacity of the fog in percent

enum class Shape { dot, flake, glow, streak, leaf, ring };

/// The particles of a weather type.
struct Flakes {
    Shape shape = Shape::dot;
    int count = 0;
    int colour = 0;
    float opacity = 0, size = 0;
    Vec2 speed{0};   ///< pixels per frame
    float sway = 0;  ///< pixels to each side
};

constexpr float kTurn = 2 * std::numbers::pi_v<float>;

const Flakes kFlakes[]{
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
static_assert(std::size(kFlakes) == std::size(kWeathers), "each weather needs a row in `kFlakes`");

/// Returns a pseudo-random number from 0 to 1 that is the same for a flake in every frame. Use
/// different values of `what` to get several numbers for one flake.
float chance(int flake, int what) {
    auto x = static_cast<std::uint32_t>(flake * 7 + what + 1) * 2654435761u;
    x = (x ^ (x >> 15)) * 2246822519u;
    return static_cast<float>((x ^ (x >> 13)) & 0xffff) / 65536;
}

/// Draws an octagon that fades out from its centre to its corners.
void draw_dot(GameLib& app, Vec2 at, float radius, const Colour& colour, bool adding) {
    const Colour rim(colour.r, colour.g, colour.b, 0);
    const auto corner = [&](int number) {
        const float angle = static_cast<float>(number) * kTurn / 8;
        return at + Vec2(std::cos(angle), std::sin(angle)) * radius;
    };
    for (int i = 0; i < 8; i += 2) {
        fill_quad(app, {at, corner(i), corner(i + 1), corner(i + 2)}, {colour, rim, rim, rim},
                  adding);
    }
}

void draw_leaf(GameLib& app, Vec2 at, float size, float angle, const Colour& colour) {
    const Vec2 along = Vec2(std::cos(angle), std::sin(angle)) * size;
    const Vec2 across = Vec2(-along.y, along.x) * (0.45F * std::cos(angle * 1.7F));
    const Colour dark(colour.r * 0.8F, colour.g * 0.8F, colour.b * 0.8F, colour.a);
    fill_quad(app, {at - along, at - across, at + along, at + across}, {dark, colour, colour, dark},
              false);
}

void draw_ring(GameLib& app, Vec2 at, float radius, const Colour& colour) {
    constexpr int kCorners = 10;
    const auto corner = [&](int number) {
        const float angle = static_cast<float>(number) * kTurn / kCorners;
        return at + Vec2(std::cos(angle), std::sin(angle)) * radius;
    };
    for (int i = 0; i < kCorners; ++i) {
        const Vec2 a = corner(i), b = corner(i + 1);
        drawLine(app, a.x, a.y, b.x, b.y, colour, 1.5F);
    }
    draw_dot(app, at - Vec2(radius, radius) * 0.35F, radius * 0.4F, colour, false);
}

void draw_flake(GameLib& app, const Flakes& kind, int flake, Vec2 at, float near) {
    const float time = static_cast<float>(app.sysTim % 100000);
    const float size = kind.size * near;
    const float twinkle = 0.5F + 0.5F * std::sin(time * 0.04F + 40 * chance(flake, 3));
    const float strength = kind.opacity * app.sys->effects->air.strength;
    switch (kind.shape) {
        case Shape::dot:
            return draw_dot(app, at, size, colour_of(kind.colour, strength), false);
        case Shape::flake:  // with a shadow, so that it is visible on snow
            draw_dot(app, at + Vec2(1.5F, 3), size, colour_of(0x5f88c0, strength * 0.75F), false);
            return draw_dot(app, at, size, colour_of(kind.colour, strength), false);
        case Shape::glow:
            return draw_dot(app, at, size, colour_of(kind.colour, strength * twinkle), true);
        case Shape::ring:
            return draw_ring(app, at, size, colour_of(kind.colour, strength));
        case Shape::leaf: {
            const float angle = time * (0.02F + 0.03F * chance(flake, 4)) + 9 * chance(flake, 5);
            return draw_leaf(app, at, size, angle, colour_of(kind.colour, strength));
        }
        case Shape::streak: {
            const Vec2 end = at - kind.speed * (size / glm::length(kind.speed));
            drawLine(app, at.x, at.y, end.x, end.y, colour_of(kind.colour, strength), 1.5F);
        }
    }
}

/// Returns the last entry in the list (a tint, weather or vignette) whose part of the map contains
/// the centre of the view.
template <class Air>
Air air_of(const std::vector<std::pair<Spot, Air>>& all, const Spot& seen) {
    const int x = seen.x + seen.w / 2, y = seen.y + seen.h / 2;
    Air found{};
    for (const auto& [place, air] : all) {
        if (x >= place.x && x < place.x + place.w && y >= place.y && y < place.y + place.h)
            found = air;
    }
    return found;
}

/// Whether the centre of the view is in a room, where no white fog is drawn. Rooms are found by
/// the rectangles that stop light (`type` 0), because each of them covers a whole room.
bool is_indoors(const GameLib& app, const Spot& seen) {
    const int x = seen.x + seen.w / 2, y = seen.y + seen.h / 2;
    return std::ranges::any_of(app.sys->effects->map_lights, [&](const Spot& wall) {
        return wall.type == 0 && x >= wall.x && x < wall.x + wall.w && y >= wall.y &&
               y < wall.y + wall.h;
    });
}

/// Advances the weather by one frame. The old weather fades out before the new one starts.
void step_weather(GameLib& app, AirWork& air, Weather wanted) {
    if (wanted == air.weather) {
        air.strength = air.fresh ? 1 : std::min(1.0F, air.strength + 1.0F / kSoftly);
        return;
    }
    const bool mist = air.weather == Weather::mist;
    air.strength = air.fresh || mist ? 0 : std::max(0.0F, air.strength - 1.0F / kSoftly);
    if (air.strength > 0) return;
    if (mist) set_white_fog(app, 0, air.fresh ? 0 : kSoftly);
    if (wanted == Weather::mist) set_white_fog(app, kMist, air.fresh ? 1 : kSoftly);
    air.weather = wanted;
    air.strength = air.fresh ? 1 : 0;
}

}  // namespace

void add_tint(GameLib& app, const Spot& where, Colour colour, bool adding) {
    if (app.sys->effects) app.sys->effects->air.tints.push_back({where, {colour, adding}});
}

void add_weather(GameLib& app, const Spot& where, Weather weather) {
    if (app.sys->effects) app.sys->effects->air.weathers.push_back({where, weather});
}

void add_edges(GameLib& app, const Spot& where, int row) {
    if (app.sys->effects) app.sys->effects->air.edges.push_back({where, row});
}

int edges_now(const GameLib& app) {
    const Spot seen{0, app.scr_x, app.scr_y, app.scr_put_dot_size_x, app.scr_put_dot_size_y};
    return app.sys->effects ? air_of(app.sys->effects->air.edges, seen) : 0;
}

void clear(GameLib& app) {
    if (app.sys->effects) app.sys->effects->air = {};
}

void change(GameLib& app) {
    if (!app.sys->effects) return;
    app.sys->effects->air.tints.clear();
    app.sys->effects->air.weathers.clear();
    app.sys->effects->air.edges.clear();
}

Weather weather_at(const GameLib& app, int x, int y) {
    if (!app.sys->effects) return Weather::none;
    return air_of(app.sys->effects->air.weathers, Spot{.x = x, .y = y});
}

Weather weather_now(const GameLib& app) {
    return app.sys->effects ? app.sys->effects->air.weather : Weather::none;
}

Tint tint_at(const GameLib& app, int x, int y) {
    if (!app.sys->effects) return {};
    return air_of(app.sys->effects->air.tints, Spot{.x = x, .y = y});
}

Tint step(GameLib& app, const Spot& seen) {
    if (!app.sys->effects) return {};
    constexpr int kFarthest = 240;  // pixels; a longer distance means a door or a scene cut
    AirWork& air = app.sys->effects->air;
    const Vec2 from = std::exchange(air.seen, Vec2(seen.x, seen.y));
    air.fresh |= glm::distance(from, air.seen) > kFarthest;
    step_weather(app, air, air_of(air.weathers, seen));
    thin_white_fog(app, is_indoors(app, seen) ? 0 : 1);
    const Tint wanted = air_of(air.tints, seen);
    Tint& now = air.tint;
    const auto leaves = [&] { return now.adding != wanted.adding && now.colour.a > 0; };
    if (air.fresh) {
        now = wanted;
    } else if (leaves()) {  // a darkening tint has to fade out before a brightening one can start
        now.colour.a = std::max(0.0F, now.colour.a - 1.0F / kSoftly);
    } else {
        if (now.colour.a <= 0) now = {{wanted.colour.r, wanted.colour.g, wanted.colour.b, 0}};
        now.adding = wanted.adding;
        const float part = 4.0F / kSoftly;
        now.colour.r += (wanted.colour.r - now.colour.r) * part;
        now.colour.g += (wanted.colour.g - now.colour.g) * part;
        now.colour.b += (wanted.colour.b - now.colour.b) * part;
        now.colour.a += (wanted.colour.a - now.colour.a) * part;
    }
    air.fresh = false;
    return now;
}

void draw_weather(GameLib& app, Vec2 scroll) {
    constexpr float kAround = 40;
    if (!app.sys->effects || (app.sys->draw && app.sys->draw->unseen)) return;
    const Flakes& kind = kFlakes[static_cast<std::size_t>(app.sys->effects->air.weather)];
    const Vec2 corner(-app.sys->screen_ofx - kAround, -app.sys->screen_ofy - kAround);
    const Vec2 size(kPictureWidth - 2 * corner.x, kPictureHeight - 2 * corner.y);
    const auto time = static_cast<float>(app.sysTim % 100000);
    const int count = picture_quality(app) == PictureQuality::low ? kind.count / 2 : kind.count;
    for (int i = 0; i < count; ++i) {
        const float near = 0.6F + 0.7F * chance(i, 2);
        const float sway = kind.sway * std::sin(time * 0.02F + 50 * chance(i, 6));
        Vec2 at = Vec2(chance(i, 0) * size.x + sway, chance(i, 1) * size.y) +
                  kind.speed * (time * near) - scroll;
        // Particles that leave the screen reappear on the opposite side.
        at -= glm::floor(at / size) * size;
        draw_flake(app, kind, i, corner + at, near);
    }
}

void draw_rich_light(GameLib& app, bool dark) {
    constexpr int kSun = 0xffb850, kShade = 0x141a4c;
    if (picture_quality(app) != PictureQuality::high || (app.sys->draw && app.sys->draw->unseen))
        return;
    const float left = static_cast<float>(-app.sys->screen_ofx - 5);
    const float top = static_cast<float>(-app.sys->screen_ofy);
    const float wide = kPictureWidth - 2 * left, high = kPictureHeight - 2 * top;
    const auto fill = [&](int colour, std::array<float, 4> strength, bool adds) {
        Corners corners;
        for (std::size_t i = 0; i < 4; ++i) corners[i] = colour_of(colour, strength[i]);
        fillRect(app, left, top, wide, high, corners, adds);
    };
    // Places without a tint are rooms, which get no sunlight. The light is weak, because stronger
    // light would wash out the colours.
    const bool inside = !app.sys->effects || app.sys->effects->air.tint.colour.a <= 0;
    if (!dark && !inside) fill(kSun, {0.09F, 0.04F, 0, 0.03F}, true);
    fill(kShade, {0, 0.05F, 0.15F, 0.05F}, false);
}

}  // namespace seirinki::MapAir
