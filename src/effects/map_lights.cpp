#include "effects/map_lights.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "data/table.h"
#include "effects/effect_work.h"
#include "render/colours.h"
#include "render/shapes.h"
#include "state/game_system.h"
#include "state/save_map.h"

namespace seirinki::MapLightCtrl {
namespace {

struct MapLightData {
    int col;  ///< 0xRRGGBB
    int alp;  ///< percent
    int radius;
    int ofY = 0;  ///< from the middle of its spot
};

// clang-format off

constexpr List<MapLightData> MapLightDataTbl{"MapLightDataTbl", {
    {0xd88351, 50, 150}, {0x51d8c3, 50, 50, -5}, {0xffb87e, 35, 80}, {0x51d8c3, 50, 100},
    {0xe75b08, 50, 80},
}};

// clang-format on

Vec2 middle(const Spot& spot) { return Vec2(spot.x, spot.y) + Vec2(spot.w, spot.h) * 0.5f; }

bool touches(const Spot& a, const Spot& b) {
    return a.x < b.x + b.w && b.x < a.x + a.w && a.y < b.y + b.h && b.y < a.y + a.h;
}

/// How far a ray gets before it meets a wall, at most `length`. A light inside a wall shines.
float free_way(Vec2 from, Vec2 way, float length, const Spot& wall) {
    float enter = 0, leave = length;
    for (int axis = 0; axis < 2; ++axis) {
        const float low = static_cast<float>(axis == 0 ? wall.x : wall.y) - from[axis];
        const float high = low + static_cast<float>(axis == 0 ? wall.w : wall.h);
        if (way[axis] == 0) {
            if (low > 0 || high < 0) return length;
            continue;
        }
        const float a = low / way[axis], b = high / way[axis];
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    return enter > 0 && enter < leave ? enter : length;
}

/// Lights flicker a little, each in its own time.
float flicker(const GameLib& app, const Spot& spot) {
    const float time = static_cast<float>(app.sysTim) * 0.11f + static_cast<float>(spot.x + spot.y);
    return 1 + 0.03f * std::sin(time) + 0.02f * std::sin(time * 2.7f);
}

void draw_light(GameLib& app, const Spot& spot, Vec2 scroll) {
    constexpr int kRays = 48;
    const MapLightData light = MapLightDataTbl[spot.type - 1];
    const Vec2 from = middle(spot) + Vec2(0, light.ofY);
    const float radius = static_cast<float>(light.radius) * flicker(app, spot);
    const Colour bright = colour_of(light.col, static_cast<float>(light.alp) / 100);
    const auto end = [&](int ray) {
        const float angle = static_cast<float>(ray) * 2 * std::numbers::pi_v<float> / kRays;
        const Vec2 way(std::cos(angle), std::sin(angle));
        float length = radius;
        for (const Spot& wall : app.sys->effects->map_lights) {
            if (wall.type == 0) length = std::min(length, free_way(from, way, radius, wall));
        }
        Colour colour = bright;
        colour.a *= 1 - length / radius;
        return std::pair(from + way * length - scroll, colour);
    };
    auto last = end(0);
    for (int ray = 1; ray <= kRays; ++ray) {
        const auto next = end(ray);
        fill_quad(app, {from - scroll, last.first, next.first, next.first},
                  {bright, last.second, next.second, next.second}, true);
        last = next;
    }
}

}  // namespace

void Create(GameLib& app, const Spot& spot) {
    if (!app.sys->effects || spot.type < 0 || spot.type > MapLightDataTbl.size()) return;
    app.sys->effects->map_lights.push_back(spot);
}

void Clear(GameLib& app) {
    if (app.sys->effects) app.sys->effects->map_lights.clear();
}

bool IsActive(const GameLib& app) {
    return app.sys->effects && !app.sys->effects->map_lights.empty();
}

void Draw(GameLib& app, Vec2 scroll, const Spot& limits) {
    if (!IsActive(app) || get(app, place::option_quality) == 0) return;
    for (const Spot& spot : app.sys->effects->map_lights) {
        if (spot.type > 0 && touches(spot, limits)) draw_light(app, spot, scroll);
    }
}

}  // namespace seirinki::MapLightCtrl
