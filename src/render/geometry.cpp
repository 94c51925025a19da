/*
 * Calculates areas, quads and texture coordinates from its arguments alone. Corner order carries
 * the meaning throughout: index 0 is the top left on the screen and the rest follow clockwise, so
 * a picture is mirrored or turned by reordering its texture corners while the screen quad stays
 * the same.
 */
#include "render/geometry.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace seirinki {

// Without an overlap, the width or height is zero or negative, which `Area::empty` reports. For
// example, x ranges 0 to 10 and 15 to 20 give a width of -5.
Area intersection(const Area& area, const Area& limits) {
    const float left = std::max(area.x, limits.x), top = std::max(area.y, limits.y);
    const float right = std::min(area.x + area.w, limits.x + limits.w);
    const float bottom = std::min(area.y + area.h, limits.y + limits.h);
    return {left, top, right - left, bottom - top};
}

Area bounds(const Quad& quad) {
    const auto [left, right] = std::minmax({quad[0].x, quad[1].x, quad[2].x, quad[3].x});
    const auto [top, bottom] = std::minmax({quad[0].y, quad[1].y, quad[2].y, quad[3].y});
    return {left, top, right - left, bottom - top};
}

Quad rotated(const Quad& quad, float degrees, Vec2 centre) {
    const double angle = degrees * std::numbers::pi / 180;
    const float c = static_cast<float>(std::cos(angle)), s = static_cast<float>(std::sin(angle));
    Quad result;
    for (std::size_t i = 0; i < quad.size(); ++i) {
        const Vec2 d = quad[i] - centre;
        // Because y points down, this matrix turns clockwise: at 90 degrees, an offset of (1, 0)
        // becomes (0, 1), from right to below.
        result[i] = centre + Vec2(c * d.x - s * d.y, s * d.x + c * d.y);
    }
    return result;
}

Quad cut_uv(Vec2 texel_size, const Area& cut, float inset, int hanten) {
    const bool is_quarter_turn = hanten == flip::clockwise || hanten == flip::clockwise_mirrored ||
                                 hanten == flip::counterclockwise ||
                                 hanten == flip::counterclockwise_mirrored;
    // `cut` has the size as seen on the screen. A quarter turn exchanges the sides, so the texture
    // is read with width and height swapped.
    const Area source = is_quarter_turn ? Area{cut.x, cut.y, cut.h, cut.w} : cut;
    // The corners, clockwise from the top left.
    const auto [a, b, c, d] = cut_uv(texel_size, source, inset);
    // Each result lists which texture corner appears at the top left, top right, bottom right and
    // bottom left. For `clockwise`, the picture's top left corner `a` lands at the top right.
    switch (hanten) {
        case flip::none:
        case flip::also_none:
            return {a, b, c, d};
        case flip::top_to_bottom:
            return {d, c, b, a};
        case flip::both:
            return {c, d, a, b};
        case flip::clockwise_mirrored:
            return {c, b, a, d};
        case flip::clockwise:
            return {d, a, b, c};
        case flip::counterclockwise_mirrored:
            return {a, d, c, b};
        case flip::counterclockwise:
            return {b, c, d, a};
        default:  // `flip::left_to_right` and all unknown values
            return {b, a, d, c};
    }
}

Quad uv_of_part(Quad uv, const Area& whole, const Area& part) {
    // Texture movement per unit along the top and left edges. Working with vectors keeps this
    // correct for mirrored and turned `uv`; `whole` must not have a zero width or height. If u
    // runs from 0.2 to 0.6 over a width of 100, a part at 25 with width 50 gets 0.3 to 0.5.
    const Vec2 x_step = (uv[1] - uv[0]) / whole.w, y_step = (uv[3] - uv[0]) / whole.h;
    const Vec2 first = uv[0] + x_step * (part.x - whole.x) + y_step * (part.y - whole.y);
    const Vec2 right = x_step * part.w, bottom = y_step * part.h;
    return {first, first + right, first + right + bottom, first + bottom};
}

}  // namespace seirinki
