#include "effects/map_lights.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <ranges>

#include "data/engine/actors.h"
#include "effects/effect_work.h"
#include "render/colours.h"
#include "render/draw_work.h"
#include "render/shapes.h"
#include "script/scene_tint.h"
#include "state/game_system.h"
#include "state/picture_quality.h"
#include "state/save_map.h"

namespace seirinki::MapLightCtrl {
namespace {

using SYSDAT::MapLightDataTbl;

/// A character image that has a light, and the type of that light.
struct Carrier {
    int image, type;
    bool breathes = false;
};
constexpr Carrier kCarriers[] = {
    {61, 1}, {63, 4, true}, {64, 3, true}, {145, 5}, {146, 1}};  // torch, crystals, fires

/// Returns the light of a character. `type` is 0 if the character has no light.
Carrier light_of(const GameLib& app, int num) {
    constexpr int kAlive = 0x1, kOff = 0x10, kHidden = 0x20, kGlows = 0x400000, kGlow = 3;
    const bool there = (app.gchr_flg[num] & (kAlive | kOff | kHidden)) == kAlive;
    if (!there || app.gchr_alpha[num] <= 0) return {};
    const auto* light = std::ranges::find(kCarriers, app.gchr_image_num[num], &Carrier::image);
    if (light != std::end(kCarriers)) return *light;
    return {0, app.gchr_flg2[num] & kGlows ? kGlow : 0};
}

Vec2 middle(const Spot& spot) { return Vec2(spot.x, spot.y) + Vec2(spot.w, spot.h) * 0.5f; }

/// Whether a light is in the visible part of the map, or close enough to shine into it.
bool shines_into(const Spot& a, const Spot& seen) {
    constexpr int kAround = 330;
    return a.x < seen.x + seen.w + kAround && seen.x - kAround < a.x + a.w &&
           a.y < seen.y + seen.h + kAround && seen.y - kAround < a.y + a.h;
}

/// Returns how far a ray gets before it hits a wall, at most `length`. If the light is inside the
/// wall's rectangle, as in a room, the ray ends at the edge of the rectangle.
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
    if (enter > 0) return enter <= leave ? enter : length;
    return leave > 0 ? leave : length;
}

/// Returns the brightness of a flickering light. Each light flickers with a different phase.
float flicker(const GameLib& app, const Spot& spot) {
    const float time = static_cast<float>(app.sysTim) * 0.11f + static_cast<float>(spot.x + spot.y);
    return 1 + 0.03f * std::sin(time) + 0.02f * std::sin(time * 2.7f);
}

/// Returns the brightness of a crystal, which goes from 0 to 1 and back in about five seconds.
/// Neighbouring crystals brighten one after the other.
float breath(const GameLib& app, const Spot& spot) {
    constexpr int kFrames = 290;
    constexpr float kBehind = 1.0F / 700;  // phase shift per pixel
    const float turns = static_cast<float>(app.sysTim % kFrames) / kFrames -
                        static_cast<float>(spot.x + spot.y) * kBehind;
    return 0.5F - 0.5F * std::cos(turns * 2 * std::numbers::pi_v<float>);
}

MapGlow glow_of(const GameLib& app, const Spot& spot) {
    const MapLightData light = MapLightDataTbl[spot.type - 1];
    const float air = spot.breathes ? breath(app, spot) : 0;
    const float size = spot.breathes ? 0.78F + 0.34F * air : flicker(app, spot);
    const float strength = spot.breathes ? 0.6F + 0.7F * air : 1;
    return {middle(spot) + Vec2(0, light.ofY), static_cast<float>(light.radius) * size,
            colour_of(light.col, strength * static_cast<float>(light.alp) / 100)};
}

/// Returns all lights that shine into a part of the map: the lights of the map and those of
/// characters.
const std::vector<MapGlow>& glows_in(GameLib& app, const Spot& limits) {
    constexpr int kFlame = 50;  ///< pixels above the feet
    std::vector<MapGlow>& glows = app.sys->effects->map_glows;
    glows.clear();
    const auto add = [&](const Spot& spot) {
        if (spot.type > 0 && spot.type != Spot::kDepth && shines_into(spot, limits))
            glows.push_back(glow_of(app, spot));
    };
    std::ranges::for_each(app.sys->effects->map_lights, add);
    for (int num = 0; num < app.eveChrCnt; ++num) {
        const Carrier light = light_of(app, num);
        add({light.type, app.gchr_x[num], app.gchr_y[num] - app.gchr_ofy[num] - kFlame / 2,
             app.gchr_atr_size_x[num], app.gchr_atr_size_y[num], light.breathes});
    }
    return glows;
}

/// Quickly tests whether a wall can be in the path of a ray. This rules out most walls.
bool is_on_way(Vec2 from, Vec2 to, const Spot& wall) {
    const auto meet = [](float a, float b, int low, int size) {
        return std::max(a, b) >= static_cast<float>(low) &&
               std::min(a, b) <= static_cast<float>(low + size);
    };
    return meet(from.x, to.x, wall.x, wall.w) && meet(from.y, to.y, wall.y, wall.h);
}

/// Returns how far a light's ray gets before it hits the first wall, at most `most`.
float reach(const GameLib& app, const MapGlow& light, Vec2 way, float most) {
    float length = most;
    const Vec2 end = light.at + way * most;
    for (const Spot& wall : app.sys->effects->map_lights) {
        if (wall.type == 0 && is_on_way(light.at, end, wall))
            length = std::min(length, free_way(light.at, way, most, wall));
    }
    return length;
}

/// Returns the factor for the strength of a light. Lights that are close together share the
/// strength of a single light. At full strength, they would turn a character between them white.
float share_among(const std::vector<MapGlow>& lights, const MapGlow& light) {
    constexpr float kTogether = 120;
    float together = 0;
    for (const MapGlow& other : lights)
        together += std::max(0.0F, 1 - glm::length(other.at - light.at) / kTogether);
    return 1 / std::max(together, 1.0F);
}

/// Returns the angles at which the rays of a light are traced, from 0 to 2 pi: evenly spaced ones,
/// and additional ones just beside the corners of walls. Without these, light would leak around the
/// corners.
const std::vector<float>& rays_of(const GameLib& app, const MapGlow& light) {
    constexpr int kAround = 48;
    constexpr float kCircle = 2 * std::numbers::pi_v<float>, kPast = 0.002F;
    std::vector<float>& rays = app.sys->effects->map_rays;
    rays.clear();
    for (int ray = 0; ray <= kAround; ++ray)
        rays.push_back(static_cast<float>(ray) * kCircle / kAround);
    for (const Spot& wall : app.sys->effects->map_lights) {
        if (wall.type != 0) continue;
        for (const Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
            const Vec2 way = Vec2(wall.x, wall.y) + Vec2(wall.w, wall.h) * corner - light.at;
            if (glm::length(way) >= light.radius) continue;
            const float angle = std::atan2(way.y, way.x);
            for (const float past : {-kPast, kPast})
                rays.push_back(std::fmod(angle + past + kCircle, kCircle));
        }
    }
    std::ranges::sort(rays);
    return rays;
}

void draw_light(GameLib& app, const MapGlow& light, Vec2 scroll) {
    Colour centre = light.colour;
    centre.a *= share_among(app.sys->effects->map_glows, light);
    const auto end = [&](float angle) {
        const Vec2 way(std::cos(angle), std::sin(angle));
        const float length = reach(app, light, way, light.radius);
        Colour colour = centre;
        colour.a *= 1 - length / light.radius;
        return std::pair(light.at + way * length - scroll, colour);
    };
    auto last = end(0);
    for (const float ray : rays_of(app, light)) {
        const auto next = end(ray);
        fill_quad(app, {light.at - scroll, last.first, next.first, next.first},
                  {centre, last.second, next.second, next.second}, true);
        last = next;
    }
}

/// Blends one colour over another.
Colour over(const Colour& upper, const Colour& lower) {
    const float alpha = upper.a + lower.a * (1 - upper.a);
    if (alpha <= 0) return {0, 0, 0, 0};
    const auto blend = [&](float a, float b) {
        return (a * upper.a + b * lower.a * (1 - upper.a)) / alpha;
    };
    return {blend(upper.r, lower.r), blend(upper.g, lower.g), blend(upper.b, lower.b), alpha};
}

/// Returns how strongly lamps glow, from 0.3 to 1. The darker the tint of the map or scene, the
/// stronger the glow. By day lamps are weak, because they would be too bright on white walls;
/// brightening tints count as day. Without a tint, as in most rooms, lamps have their full
/// strength.
float share_of_lamps(const GameLib& app) {
    constexpr float kNight = 0.5F, kLeast = 0.3F;
    constexpr int kCovers = 1;
    const MapAir::Tint& own = app.sys->effects->air.tint;
    const int mode = get(app, place::tint_mode);
    if (own.colour.a <= 0 && mode == 0) return 1;
    const float place = own.adding ? 0 : own.colour.a * share_of_own_tint(app);
    const float scene =
        mode == kCovers ? static_cast<float>(get(app, place::tint_opacity)) / 100 : 0;
    return std::clamp(std::max(place, scene) / kNight, kLeast, 1.0F);
}

/// The radius in which a light reduces the darkness, as a multiple of the radius of its coloured
/// glow.
constexpr float kSeenFrom = 2.2F;

/// Returns how much of a light reaches a position, from 0 to 1.
float lit_at(const GameLib& app, const MapGlow& light, Vec2 place) {
    const Vec2 way = place - light.at;
    const float length = glm::length(way), radius = light.radius * kSeenFrom;
    if (length >= radius) return 0;
    // Positions directly at a wall are dark. The darkness is drawn in pieces, and a corner at a
    // wall also belongs to the pieces behind the wall, which would otherwise be lit. The leader's
    // own light, which has no colour, is an exception: it always reaches up to the leader's head,
    // even directly in front of a wall.
    constexpr float kHead = 75;
    const float always = light.colour.a > 0 ? 1 : kHead;
    if (length > always && reach(app, light, way / length, length + 2) < length + 1) return 0;
    const float near = 1 - length / radius;
    return near * near * (3 - 2 * near);
}

/// Whether a position is in a pit. The edge of the pit doesn't count.
bool is_in_depth(const GameLib& app, Vec2 place) {
    const auto within = [](float at, int low, int size) {
        return at > static_cast<float>(low) && at < static_cast<float>(low + size);
    };
    return std::ranges::any_of(app.sys->effects->map_lights, [&](const Spot& spot) {
        return spot.type == Spot::kDepth && within(place.x, spot.x, spot.w) &&
               within(place.y, spot.y, spot.h);
    });
}

/// How much lights reduce the darkness, and how much they tint it. At higher quality, their colour
/// is drawn as a separate glow on top. In this case, some darkness has to remain around the lights,
/// because the glow would otherwise overexpose white floors.
struct Clearing {
    float clears, tint;
};
Clearing clearing_of_lights(const GameLib& app) {
    if (picture_quality(app) == PictureQuality::low) return {1, 0.5F};
    return {0.55F, 0};
}

/// Returns the darkness that remains at a position after the lights have reduced it, tinted with
/// their colour. Without the tint, a lamp would only uncover the bright colours of the ground, such
/// as the green of grass.
Colour shade_at(const GameLib& app, Vec2 place, const Colour& night, const Clearing& lights) {
    const float tint = is_in_depth(app, place) ? 0 : lights.tint;
    float dark = 1;
    Colour shine{0, 0, 0, 0};
    for (const MapGlow& light : app.sys->effects->map_glows) {
        const float lit = lit_at(app, light, place);
        if (lit == 0) continue;
        dark = std::min(dark, 1 - lit * lights.clears);
        Colour colour = light.colour;
        colour.a *= tint * lit;
        shine = over(colour, shine);
    }
    return over(shine, {night.r, night.g, night.b, night.a * dark});
}

/// Interpolates between two colours like the renderer does between the corners of a shape: the more
/// transparent colour has less weight.
Colour between(const Colour& a, const Colour& b, float share) {
    const float of_a = a.a * (1 - share), of_b = b.a * share, alpha = of_a + of_b;
    if (alpha <= 0) return {0, 0, 0, 0};
    const auto mix = [&](float from, float to) { return (from * of_a + to * of_b) / alpha; };
    return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), alpha};
}

/// Draws the darkness over the visible part of a map. It consists of pieces of half a cell, so that
/// their edges match those of walls.
class Darkness {
  public:
    Darkness(GameLib& app, Vec2 scroll, const Spot& limits, const Colour& night)
        : app_(app),
          scroll_(scroll),
          limits_(limits),
          shades_(app.sys->effects->map_darkness),
          night_(night.a) {
        see_around_leader();
        const Clearing lights = clearing_of_lights(app);
        shades_.resize(static_cast<std::size_t>(across_) * down_);
        for (int y = 0; y < down_; ++y) {
            for (int x = 0; x < across_; ++x)
                shade(x, y) = shade_at(app, corner(x, y), night, lights);
        }
    }

    void draw() {
        for (int y = 0; y + 1 < down_; ++y) {
            for (int x = 0; x + 1 < across_; ++x) {
                const Vec2 from = corner(x, y), to = corner(x + 1, y + 1);
                const Corners shades{shade(x, y), shade(x + 1, y), shade(x + 1, y + 1),
                                     shade(x, y + 1)};
                if (is_near_leader((from + to) * 0.5F) || is_bent(shades))
                    fill_finely(from, to, shades);
                else
                    fill(from, to, shades);
            }
        }
    }

  private:
    static constexpr int kPiece = 30;

    /// Sets the strength of the light that makes the leader visible in the dark: strong at night,
    /// weak at dusk, and off while a scene hides the leader. Next to a fire it has no effect.
    void see_around_leader() {
        const auto num = app_.plyIdx;
        const Spot feet{1, app_.gchr_x[num], app_.gchr_y[num], 60, 30};
        const int there = std::clamp<int>(app_.gchr_alpha[num], 0, 100);
        leader_.at = middle(feet);
        leader_sees_ =
            static_cast<float>(there) / 100 * std::clamp((night_ - 0.3F) / 0.3F, 0.25F, 0.7F);
    }

    static int beyond_edge(int edge) { return (edge % kPiece + kPiece) % kPiece; }
    Vec2 corner(int x, int y) const {
        return Vec2(limits_.x + std::clamp(x * kPiece - left_out_, 0, limits_.w),
                    limits_.y + std::clamp(y * kPiece - top_out_, 0, limits_.h));
    }
    Colour& shade(int x, int y) { return shades_[std::size_t(y) * across_ + x]; }

    /// Whether a position is near the leader. The darkness there is drawn in smaller pieces, so
    /// that the small circle of light looks round.
    bool is_near_leader(Vec2 at) const {
        return glm::length(at - leader_.at) < leader_.radius * kSeenFrom + kPiece;
    }
    /// Whether a piece has to be split into smaller ones. A piece is drawn as two triangles. If
    /// only one of its corners is lit, as at a wall that stops the light, the line between the
    /// triangles would be visible.
    static bool is_bent(const Corners& shades) {
        constexpr float kSeen = 0.06F;
        return std::abs(shades[0].a - shades[1].a + shades[2].a - shades[3].a) > kSeen;
    }

    void fill(Vec2 from, Vec2 to, const Corners& shades) {
        fill_quad(app_,
                  {from - scroll_, Vec2(to.x, from.y) - scroll_, to - scroll_,
                   Vec2(from.x, to.y) - scroll_},
                  shades, false);
    }
    void fill_finely(Vec2 from, Vec2 to, const Corners& shades) {
        constexpr int kFiner = 3;
        const auto place = [&](int x, int y) {
            return from + (to - from) * Vec2(x, y) / float{kFiner};
        };
        const auto fine = [&](int x, int y) {
            const float right = static_cast<float>(x) / kFiner,
                        low = static_cast<float>(y) / kFiner;
            Colour colour = between(between(shades[0], shades[1], right),
                                    between(shades[3], shades[2], right), low);
            const float seen = lit_at(app_, leader_, place(x, y)) * leader_sees_;
            colour.a = std::min(colour.a, night_ * (1 - seen));
            return colour;
        };
        for (int i = 0; i < kFiner * kFiner; ++i) {
            const int x = i % kFiner, y = i / kFiner;
            fill(place(x, y), place(x + 1, y + 1),
                 {fine(x, y), fine(x + 1, y), fine(x + 1, y + 1), fine(x, y + 1)});
        }
    }

    GameLib& app_;
    Vec2 scroll_;
    Spot limits_;
    std::vector<Colour>& shades_;  ///< at the corners of all pieces
    float night_;                  ///< darkness where no light shines
    int left_out_ = beyond_edge(limits_.x), top_out_ = beyond_edge(limits_.y);
    int across_ = (limits_.w + left_out_) / kPiece + 2;
    int down_ = (limits_.h + top_out_) / kPiece + 2;
    MapGlow leader_{{}, 50, {0, 0, 0, 0}};
    float leader_sees_ = 0;
};

}  // namespace

void Create(GameLib& app, const Spot& spot) {
    const bool known = spot.type >= 0 && spot.type <= MapLightDataTbl.size();
    if (!app.sys->effects || (!known && spot.type != Spot::kDepth)) return;
    app.sys->effects->map_lights.push_back(spot);
}

void Clear(GameLib& app) {
    if (app.sys->effects) app.sys->effects->map_lights.clear();
}

bool IsActive(const GameLib& app) {
    if (!app.sys->effects) return false;
    const auto everybody = std::views::iota(0, int{app.eveChrCnt});
    return !app.sys->effects->map_lights.empty() ||
           std::ranges::any_of(everybody, [&](int num) { return light_of(app, num).type > 0; });
}

void Draw(GameLib& app, Vec2 scroll, const Spot& limits) {
    if (!IsActive(app) || picture_quality(app) == PictureQuality::low) return;
    if (app.sys->draw && app.sys->draw->unseen) return;
    const float share = share_of_lamps(app);
    for (MapGlow light : glows_in(app, limits)) {
        light.colour.a *= share;
        draw_light(app, light, scroll);
    }
}

void DrawDarkness(GameLib& app, Vec2 scroll, const Spot& limits, const Spot& covered,
                  Colour colour) {
    if (app.sys->draw && app.sys->draw->unseen) return;
    glows_in(app, limits);
    Darkness(app, scroll, covered, colour).draw();
}

}  // namespace seirinki::MapLightCtrl
