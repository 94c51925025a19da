#include "effects/map_lights.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>
#include <ranges>

#include "data/engine/actors.h"
#include "effects/effect_state.h"
#include "effects/map_weather.h"
#include "render/colours.h"
#include "render/render_state.h"
#include "render/shapes.h"
#include "state/game_system.h"
#include "state/picture_quality.h"

namespace seirinki::MapLightCtrl {
namespace {

using SYSDAT::MapLightDataTbl;

/// A character image that has a light, and the type of that light.
struct LightSource {
    int image, type;
    bool is_pulsing = false;
};
constexpr LightSource kLightSources[] = {
    {61, 1}, {63, 4, true}, {64, 3, true}, {145, 5}, {146, 1}};  // torch, crystals, fires

/// Returns the light of a character. `type` is 0 if the character has no light.
LightSource character_light(const GameLib& app, int num) {
    constexpr int kGlow = 3;
    const bool is_present = has_flags(app, num, character_flag::in_use) &&
                            !has_flags(app, num, character_flag::off_map | character_flag::hidden);
    if (!is_present || app.gchr_alpha[num] <= 0) return {};
    const auto* light =
        std::ranges::find(kLightSources, app.gchr_image_num[num], &LightSource::image);
    if (light != std::end(kLightSources)) return *light;
    return {.image = 0, .type = app.gchr_flg2[num] & character_flag2::glows ? kGlow : 0};
}

Vec2 centre_of(const Zone& zone) { return Vec2(zone.x, zone.y) + Vec2(zone.w, zone.h) * 0.5f; }

/// Whether a light is in the visible part of the map, or close enough to shine into it.
bool shines_into_view(const Zone& a, const Zone& view) {
    constexpr int kMaxReach = 330;
    return a.x < view.x + view.w + kMaxReach && view.x - kMaxReach < a.x + a.w &&
           a.y < view.y + view.h + kMaxReach && view.y - kMaxReach < a.y + a.h;
}

/// Returns how far a ray gets before it hits a wall, at most `length`. If the light is inside the
/// wall's rectangle, as in a room, the ray ends at the edge of the rectangle.
float distance_to_wall(Vec2 from, Vec2 direction, float length, const Zone& wall) {
    float enter = 0, leave = length;  // where the ray enters and leaves the rectangle
    for (int axis = 0; axis < 2; ++axis) {
        const float low = static_cast<float>(axis == 0 ? wall.x : wall.y) - from[axis];
        const float high = low + static_cast<float>(axis == 0 ? wall.w : wall.h);
        if (direction[axis] == 0) {
            if (low > 0 || high < 0) return length;  // the ray passes beside the wall
            continue;
        }
        const float a = low / direction[axis], b = high / direction[axis];
        enter = std::max(enter, std::min(a, b));
        leave = std::min(leave, std::max(a, b));
    }
    if (enter > 0) return enter <= leave ? enter : length;
    return leave > 0 ? leave : length;
}

/// Returns the factor by which the radius of a flickering light changes. Each light flickers with a
/// different phase.
float flicker(const GameLib& app, const Zone& zone) {
    const float time = static_cast<float>(app.sysTim) * 0.11f + static_cast<float>(zone.x + zone.y);
    return 1 + 0.03f * std::sin(time) + 0.02f * std::sin(time * 2.7f);
}

/// Returns the brightness of a crystal, which goes from 0 to 1 and back in about five seconds.
/// Neighbouring crystals brighten one after the other.
float pulse(const GameLib& app, const Zone& zone) {
    constexpr int kFrames = 290;
    constexpr float kPhasePerPixel = 1.0F / 700;  // phase shift per pixel
    const float turns = static_cast<float>(app.sysTim % kFrames) / kFrames -
                        static_cast<float>(zone.x + zone.y) * kPhasePerPixel;
    return 0.5F - 0.5F * std::cos(turns * 2 * std::numbers::pi_v<float>);
}

MapGlow make_glow(const GameLib& app, const Zone& zone) {
    const MapLightData light = MapLightDataTbl[zone.type - 1];  // type 0 is a wall
    const auto glow = [&](float size, float strength) -> MapGlow {
        return {centre_of(zone) + Vec2(0, light.ofY), static_cast<float>(light.radius) * size,
                colour_of(light.col, strength * static_cast<float>(light.alp) / 100)};
    };
    if (!zone.is_pulsing) return glow(flicker(app, zone), 1);
    const float brightness = pulse(app, zone);
    return glow(0.78F + 0.34F * brightness, 0.6F + 0.7F * brightness);
}

/// Returns all lights that shine into a part of the map: the lights of the map and those of
/// characters.
const std::vector<MapGlow>& collect_glows(GameLib& app, const Zone& limits) {
    constexpr int kFlameHeight = 50;  // in pixels; the light is in the middle of the flame
    std::vector<MapGlow>& glows = app.sys->effects->map_glows;
    glows.clear();
    const auto add = [&](const Zone& zone) {
        if (zone.type != Zone::kWall && zone.type != Zone::kPit && shines_into_view(zone, limits))
            glows.push_back(make_glow(app, zone));
    };
    std::ranges::for_each(app.sys->effects->light_zones, add);
    for (int num = 0; num < app.eveChrCnt; ++num) {
        const LightSource light = character_light(app, num);
        if (light.type == 0) continue;
        add({.type = light.type,
             .x = app.gchr_x[num],
             .y = app.gchr_y[num] - app.gchr_ofy[num] - kFlameHeight / 2,
             .w = app.gchr_atr_size_x[num],
             .h = app.gchr_atr_size_y[num],
             .is_pulsing = light.is_pulsing});
    }
    return glows;
}

/// Quickly tests whether a wall can be in the path of a ray. This rules out most walls.
bool may_block_ray(Vec2 from, Vec2 to, const Zone& wall) {
    const auto overlaps = [](float a, float b, int low, int size) {
        return std::max(a, b) >= static_cast<float>(low) &&
               std::min(a, b) <= static_cast<float>(low + size);
    };
    return overlaps(from.x, to.x, wall.x, wall.w) && overlaps(from.y, to.y, wall.y, wall.h);
}

/// Returns how far a light's ray gets before it hits the first wall, at most `max_length`.
float ray_length(const GameLib& app, const MapGlow& light, Vec2 direction, float max_length) {
    float length = max_length;
    const Vec2 end = light.position + direction * max_length;
    for (const Zone& wall : app.sys->effects->light_zones) {
        if (wall.type == Zone::kWall && may_block_ray(light.position, end, wall))
            length =
                std::min(length, distance_to_wall(light.position, direction, max_length, wall));
    }
    return length;
}

/// Returns the factor for the strength of a light. Lights that are close together share the
/// strength of a single light. At full strength, they would turn a character between them white.
float shared_strength(const std::vector<MapGlow>& lights, const MapGlow& light) {
    constexpr float kSharingDistance = 120;
    float nearby_lights = 0;
    for (const MapGlow& other : lights)
        nearby_lights +=
            std::max(0.0F, 1 - glm::length(other.position - light.position) / kSharingDistance);
    return 1 / std::max(nearby_lights, 1.0F);
}

/// Returns the angles at which the rays of a light are traced, from 0 to 2 pi: evenly spaced ones,
/// and additional ones just beside the corners of walls. Without these, light would leak around the
/// corners.
const std::vector<float>& ray_angles(const GameLib& app, const MapGlow& light) {
    constexpr int kEvenRays = 48;
    constexpr float kCircle = 2 * std::numbers::pi_v<float>, kCornerOffset = 0.002F;
    std::vector<float>& rays = app.sys->effects->light_ray_angles;
    rays.clear();
    for (int ray = 0; ray <= kEvenRays; ++ray)
        rays.push_back(static_cast<float>(ray) * kCircle / kEvenRays);
    for (const Zone& wall : app.sys->effects->light_zones) {
        if (wall.type != Zone::kWall) continue;
        for (const Vec2 corner : {Vec2(0, 0), Vec2(1, 0), Vec2(0, 1), Vec2(1, 1)}) {
            const Vec2 to_corner =
                Vec2(wall.x, wall.y) + Vec2(wall.w, wall.h) * corner - light.position;
            if (glm::length(to_corner) >= light.radius) continue;
            const float angle = std::atan2(to_corner.y, to_corner.x);
            for (const float offset : {-kCornerOffset, kCornerOffset})
                rays.push_back(std::fmod(angle + offset + kCircle, kCircle));
        }
    }
    std::ranges::sort(rays);
    return rays;
}

void draw_light(GameLib& app, const MapGlow& light, Vec2 scroll) {
    Colour centre = light.colour;
    centre.a *= shared_strength(app.sys->effects->map_glows, light);
    struct RayEnd {
        Vec2 position;
        Colour colour;
    };
    const auto ray_end = [&](float angle) -> RayEnd {
        const Vec2 direction(std::cos(angle), std::sin(angle));
        const float length = ray_length(app, light, direction, light.radius);
        Colour colour = centre;
        colour.a *= 1 - length / light.radius;
        return {light.position + direction * length - scroll, colour};
    };
    RayEnd last = ray_end(0);
    for (const float ray : ray_angles(app, light)) {
        const RayEnd next = ray_end(ray);
        // A triangle: the last two corners are the same.
        fill_quad(app, {light.position - scroll, last.position, next.position, next.position},
                  {centre, last.colour, next.colour, next.colour}, kBlendAdditively);
        last = next;
    }
}

/// Blends one colour over another.
Colour blend_over(const Colour& upper, const Colour& lower) {
    const float alpha = upper.a + lower.a * (1 - upper.a);
    if (alpha <= 0) return {0, 0, 0, 0};
    const auto blend = [&](float a, float b) {
        return (a * upper.a + b * lower.a * (1 - upper.a)) / alpha;
    };
    return {blend(upper.r, lower.r), blend(upper.g, lower.g), blend(upper.b, lower.b), alpha};
}

/// Returns how strongly lamps glow. They are weaker by day, because they would be too bright on
/// white walls, most of all outdoors.
float lamp_strength(const GameLib& app, const Zone& view) {
    constexpr float kDarkestTint = 0.5F, kOutdoorsByDay = 0.3F, kIndoorsByDay = 0.7F;
    const float by_day = MapAtmosphere::is_in_building(app, view) ? kIndoorsByDay : kOutdoorsByDay;
    return std::clamp(MapAtmosphere::tint_darkness(app) / kDarkestTint, by_day, 1.0F);
}

/// The radius in which a light reduces the darkness, as a multiple of the radius of its coloured
/// glow.
constexpr float kClearingFactor = 2.2F;

/// Returns how much of a light reaches a position, from 0 to 1.
float light_at(const GameLib& app, const MapGlow& light, Vec2 position) {
    const Vec2 offset = position - light.position;
    const float length = glm::length(offset), radius = light.radius * kClearingFactor;
    if (length >= radius) return 0;
    // Positions directly at a wall are dark. The darkness is drawn in pieces, and a corner at a
    // wall also belongs to the pieces behind the wall, which would otherwise be lit. The leader's
    // own light, which has no colour, is an exception: it always reaches up to the leader's head,
    // even directly in front of a wall.
    constexpr float kHeadHeight = 75;
    const float always_lit_distance = light.colour.a > 0 ? 1 : kHeadHeight;
    if (length > always_lit_distance) {
        constexpr float kMinWallDistance = 1;
        const float needed_length = length + kMinWallDistance;
        const bool is_at_wall =  // or behind it
            ray_length(app, light, offset / length, needed_length) < needed_length;
        if (is_at_wall) return 0;
    }
    return glm::smoothstep(0.0F, 1.0F, 1 - length / radius);
}

/// Whether a position is in a pit. The edge of the pit doesn't count.
bool is_in_pit(const GameLib& app, Vec2 position) {
    const auto within = [](float at, int low, int size) {
        return at > static_cast<float>(low) && at < static_cast<float>(low + size);
    };
    return std::ranges::any_of(app.sys->effects->light_zones, [&](const Zone& zone) {
        return zone.type == Zone::kPit && within(position.x, zone.x, zone.w) &&
               within(position.y, zone.y, zone.h);
    });
}

/// How much lights reduce the darkness, and how much they tint it. At higher quality, their colour
/// is drawn as a separate glow on top. In this case, some darkness has to remain around the lights,
/// because the glow would otherwise overexpose white floors.
struct DarknessReduction {
    float strength, tint;
};
DarknessReduction darkness_reduction(const GameLib& app) {
    if (graphics_quality(app) == GraphicsQuality::low) return {.strength = 1, .tint = 0.5F};
    return {.strength = 0.55F, .tint = 0};
}

/// Returns the darkness that remains at a position after the lights have reduced it, tinted with
/// their colour. Without the tint, a lamp would only uncover the bright colours of the ground, such
/// as the green of grass.
Colour darkness_at(const GameLib& app, Vec2 position, const Colour& night,
                   const DarknessReduction& lights) {
    const float tint = is_in_pit(app, position) ? 0 : lights.tint;
    float remaining = 1;
    Colour light_colour{0, 0, 0, 0};
    for (const MapGlow& light : app.sys->effects->map_glows) {
        const float light_fraction = light_at(app, light, position);
        if (light_fraction == 0) continue;
        remaining = std::min(remaining, 1 - light_fraction * lights.strength);
        Colour colour = light.colour;
        colour.a *= tint * light_fraction;
        light_colour = blend_over(colour, light_colour);
    }
    return blend_over(light_colour, {night.r, night.g, night.b, night.a * remaining});
}

/// Interpolates between two colours like the renderer does between the corners of a shape: the more
/// transparent colour has less weight.
Colour mix_colours(const Colour& a, const Colour& b, float fraction) {
    const float weight_a = a.a * (1 - fraction), weight_b = b.a * fraction,
                alpha = weight_a + weight_b;
    if (alpha <= 0) return {0, 0, 0, 0};
    const auto mix = [&](float from, float to) {
        return (from * weight_a + to * weight_b) / alpha;
    };
    return {mix(a.r, b.r), mix(a.g, b.g), mix(a.b, b.b), alpha};
}

/// Draws the darkness over the visible part of a map. It consists of pieces of half a cell, so that
/// their edges match those of walls.
class Darkness {
  public:
    Darkness(GameLib& app, Vec2 scroll, const Zone& limits, const Colour& night)
        : app_(app),
          scroll_(scroll),
          limits_(limits),
          corner_colours_(app.sys->effects->map_darkness),
          max_darkness_(night.a) {
        set_leader_light();
        const DarknessReduction lights = darkness_reduction(app);
        corner_colours_.resize(static_cast<std::size_t>(columns_) * rows_);
        for (int y = 0; y < rows_; ++y) {
            for (int x = 0; x < columns_; ++x)
                corner_colour(x, y) = darkness_at(app, corner(x, y), night, lights);
        }
    }

    void draw() {
        for (int y = 0; y + 1 < rows_; ++y) {
            for (int x = 0; x + 1 < columns_; ++x) {
                const Vec2 from = corner(x, y), to = corner(x + 1, y + 1);
                const CornerColours colours{corner_colour(x, y), corner_colour(x + 1, y),
                                            corner_colour(x + 1, y + 1), corner_colour(x, y + 1)};
                if (is_near_leader((from + to) * 0.5F) || needs_splitting(colours))
                    fill_split(from, to, colours);
                else
                    fill(from, to, colours);
            }
        }
    }

  private:
    static constexpr int kPieceSize = 30;

    /// Sets the strength of the light that makes the leader visible in the dark: strong at night,
    /// weak at dusk, and off while a scene hides the leader. Next to a fire it has no effect.
    void set_leader_light() {
        const auto num = app_.plyIdx;
        const Zone feet{.x = app_.gchr_x[num], .y = app_.gchr_y[num], .w = 60, .h = 30};
        const int leader_alpha = std::clamp<int>(app_.gchr_alpha[num], 0, 100);
        leader_.position = centre_of(feet);
        constexpr float kDusk = 0.3F, kMinStrength = 0.25F, kMaxStrength = 0.7F;
        const float strength =
            std::clamp((max_darkness_ - kDusk) / kDusk, kMinStrength, kMaxStrength);
        leader_light_strength_ = static_cast<float>(leader_alpha) / 100 * strength;
    }

    /// Returns how far the outermost pieces extend beyond an edge of the visible part.
    static int overhang(int edge) { return (edge % kPieceSize + kPieceSize) % kPieceSize; }
    Vec2 corner(int x, int y) const {
        return Vec2(limits_.x + std::clamp(x * kPieceSize - left_overhang_, 0, limits_.w),
                    limits_.y + std::clamp(y * kPieceSize - top_overhang_, 0, limits_.h));
    }
    Colour& corner_colour(int x, int y) { return corner_colours_[std::size_t(y) * columns_ + x]; }

    /// Whether a position is near the leader. The darkness there is drawn in smaller pieces, so
    /// that the small circle of light looks round.
    bool is_near_leader(Vec2 at) const {
        return glm::length(at - leader_.position) < leader_.radius * kClearingFactor + kPieceSize;
    }
    /// Whether a piece has to be split into smaller ones. A piece is drawn as two triangles. If
    /// only one of its corners is lit, as at a wall that stops the light, the line between the
    /// triangles would be visible.
    static bool needs_splitting(const CornerColours& colours) {
        constexpr float kVisibleDifference = 0.06F;
        return std::abs(colours[0].a - colours[1].a + colours[2].a - colours[3].a) >
               kVisibleDifference;
    }

    void fill(Vec2 from, Vec2 to, const CornerColours& colours) {
        fill_quad(app_,
                  {from - scroll_, Vec2(to.x, from.y) - scroll_, to - scroll_,
                   Vec2(from.x, to.y) - scroll_},
                  colours, kBlendNormally);
    }
    void fill_split(Vec2 from, Vec2 to, const CornerColours& colours) {
        constexpr int kSplits = 3;
        const auto corner_at = [&](int x, int y) {
            return from + (to - from) * Vec2(x, y) / float{kSplits};
        };
        const auto colour_at = [&](int x, int y) {
            const float column_fraction = static_cast<float>(x) / kSplits,
                        row_fraction = static_cast<float>(y) / kSplits;
            Colour colour =
                mix_colours(mix_colours(colours[0], colours[1], column_fraction),
                            mix_colours(colours[3], colours[2], column_fraction), row_fraction);
            const float light = light_at(app_, leader_, corner_at(x, y)) * leader_light_strength_;
            colour.a = std::min(colour.a, max_darkness_ * (1 - light));
            return colour;
        };
        for (int i = 0; i < kSplits * kSplits; ++i) {
            const int x = i % kSplits, y = i / kSplits;
            fill(corner_at(x, y), corner_at(x + 1, y + 1),
                 {colour_at(x, y), colour_at(x + 1, y), colour_at(x + 1, y + 1),
                  colour_at(x, y + 1)});
        }
    }

    GameLib& app_;
    Vec2 scroll_;
    Zone limits_;
    std::vector<Colour>& corner_colours_;  ///< at the corners of all pieces
    float max_darkness_;                   ///< darkness where no light shines
    int left_overhang_ = overhang(limits_.x), top_overhang_ = overhang(limits_.y);
    int columns_ = (limits_.w + left_overhang_) / kPieceSize + 2;
    int rows_ = (limits_.h + top_overhang_) / kPieceSize + 2;
    MapGlow leader_{.position = {}, .radius = 50, .colour = {0, 0, 0, 0}};
    float leader_light_strength_ = 0;
};

}  // namespace

void Create(GameLib& app, const Zone& zone) {
    const bool is_valid_type = zone.type >= 0 && zone.type <= MapLightDataTbl.size();
    if (!app.sys->effects || (!is_valid_type && zone.type != Zone::kPit)) return;
    app.sys->effects->light_zones.push_back(zone);
}

void Clear(GameLib& app) {
    if (app.sys->effects) app.sys->effects->light_zones.clear();
}

bool IsActive(const GameLib& app) {
    if (!app.sys->effects) return false;
    const auto characters = std::views::iota(0, int{app.eveChrCnt});
    return !app.sys->effects->light_zones.empty() || std::ranges::any_of(characters, [&](int num) {
        return character_light(app, num).type > 0;
    });
}

void Draw(GameLib& app, Vec2 scroll, const Zone& limits) {
    if (!IsActive(app) || graphics_quality(app) == GraphicsQuality::low) return;
    if (app.sys->draw && app.sys->draw->is_frame_hidden) return;
    const float strength = lamp_strength(app, limits);
    for (MapGlow light : collect_glows(app, limits)) {
        light.colour.a *= strength;
        draw_light(app, light, scroll);
    }
}

void DrawDarkness(GameLib& app, Vec2 scroll, const Zone& limits, const Zone& area, Colour colour) {
    if (app.sys->draw && app.sys->draw->is_frame_hidden) return;
    collect_glows(app, limits);
    Darkness(app, scroll, area, colour).draw();
}

}  // namespace seirinki::MapLightCtrl
