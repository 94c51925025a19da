/*
 * Draws an iris that closes around a fixed hub: opaque black outside a shrinking circle, gold
 * rings and bars along its edge, and a turning star with a jewel at each point. Everything follows
 * from the closed fraction passed in, and no state is kept between calls. The black is drawn
 * first, because the star's points and jewels lie on the circle and overlap it.
 */
#include "effects/star_wheel.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <numbers>

#include "render/shapes.h"
#include "state/types.h"

namespace seirinki {
namespace {

constexpr Vec2 kHub{kCentreX, kCentreY};
constexpr Colour kBlack{0.02f, 0.03f, 0.09f, 1}, kGold{1, 0.85f, 0.45f, 1};
constexpr int kJewels = 6;
constexpr std::array<Colour, kJewels> kJewelColours{
    Colour{1, 0.42f, 0.25f, 1},    Colour{0.35f, 0.7f, 1, 1}, Colour{0.45f, 0.85f, 0.5f, 1},
    Colour{0.9f, 0.65f, 0.35f, 1}, Colour{1, 0.95f, 0.6f, 1}, Colour{0.7f, 0.45f, 1, 1}};

// A `fraction` of 1 is a full turn, so 0.25 gives 90 degrees. Values above 1 simply go round
// again, which the star relies on.
Vec2 point_on_circle(float radius, float fraction) {
    const float angle = fraction * 2 * std::numbers::pi_v<float>;
    return kHub + Vec2(std::cos(angle), std::sin(angle)) * radius;
}

void draw_gold_line(GameLib& app, const Vec2& from, const Vec2& to, float thickness,
                    float opacity) {
    drawLine(app, from.x, from.y, to.x, to.y, {kGold.r, kGold.g, kGold.b, opacity}, thickness);
}

void darken_outside(GameLib& app, float radius) {
    constexpr int kSegments = 40;
    // Has to reach past the furthest corner of the screen, or a gap would show outside the black.
    constexpr float kOuterRadius = 2200;
    for (int i = 0; i < kSegments; ++i) {
        const float from = static_cast<float>(i) / kSegments,
                    to = static_cast<float>(i + 1) / kSegments;
        // The black goes before the segment's gold lines, since the outer ring and the bars lie on
        // top of it.
        fill_quad(app,
                  {point_on_circle(radius, from), point_on_circle(kOuterRadius, from),
                   point_on_circle(kOuterRadius, to), point_on_circle(radius, to)},
                  {kBlack, kBlack, kBlack, kBlack}, kBlendNormally);
        // A thick ring, a thin one outside it, and short bars between them.
        draw_gold_line(app, point_on_circle(radius, from), point_on_circle(radius, to), 7, 1);
        draw_gold_line(app, point_on_circle(radius * 1.1f, from),
                       point_on_circle(radius * 1.1f, to), 2, 0.7f);
        const bool has_bar = i % 2 == 1;
        if (has_bar)
            draw_gold_line(app, point_on_circle(radius * 1.03f, from),
                           point_on_circle(radius * 1.07f, from), 5, 0.7f);
    }
}

}  // namespace

void draw_star_wheel(GameLib& app, float closed_fraction) {
    constexpr float kMaxRadius = 760, kRotations = 0.45f;
    // Beyond 1, the curve below would turn back: 1.5 gives 2.25 * (3 - 3) = 0, a fully open wheel.
    closed_fraction = std::clamp(closed_fraction, 0.0f, 1.0f);
    // Closes slowly at both ends and fastest in between: the radius is 760 at 0, about 641 at
    // 0.25, 380 at 0.5 and 0 at 1.
    const float radius =
        kMaxRadius * (1 - closed_fraction * closed_fraction * (3 - 2 * closed_fraction));
    darken_outside(app, radius);
    // The radius is 0 now, so the star and the jewels would all collapse onto the hub.
    if (closed_fraction >= 1) return;
    for (int i = 0; i < kJewels; ++i) {
        const auto at = [&](int number) {
            return static_cast<float>(number) / kJewels + closed_fraction * kRotations;
        };
        // Connects each jewel with the next but one, which gives a star of two triangles.
        draw_gold_line(app, point_on_circle(radius, at(i)), point_on_circle(radius, at(i + 2)), 3,
                       0.8f * closed_fraction);
        const Vec2 jewel = point_on_circle(radius, at(i));
        // Half the height of a jewel. At 0.5 it is 16, so the jewel is 32 high and 22.4 wide.
        const float size = 10 + 12 * closed_fraction;
        const Colour& colour = kJewelColours[i];
        fill_quad(app,
                  {jewel + Vec2(0, -size), jewel + Vec2(size * 0.7f, 0), jewel + Vec2(0, size),
                   jewel - Vec2(size * 0.7f, 0)},
                  {Colour(1), colour, colour, colour}, kBlendNormally);
    }
}

}  // namespace seirinki
