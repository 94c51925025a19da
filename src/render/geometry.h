#pragma once

#include <array>

#include "state/types.h"

// Geometry of the renderer that doesn't depend on the game's state. y grows downwards.

namespace seirinki {

/// Top left, top right, bottom right, bottom left.
using Quad = std::array<Vec2, 4>;

struct Area {
    float x = 0, y = 0, w = 0, h = 0;

    bool empty() const { return w <= 0 || h <= 0; }
};

constexpr Quad corners(float left, float top, float right, float bottom) {
    return {Vec2(left, top), Vec2(right, top), Vec2(right, bottom), Vec2(left, bottom)};
}
constexpr Quad corners(const Area& a) { return corners(a.x, a.y, a.x + a.w, a.y + a.h); }

constexpr bool inside(const Area& area, const Area& limits) {
    return area.x >= limits.x && area.y >= limits.y && area.x + area.w <= limits.x + limits.w &&
           area.y + area.h <= limits.y + limits.h;
}
/// The part of an area that lies within another; empty when there is none.
Area clipped(const Area& area, const Area& limits);

/// The smallest area around a quad.
Area bounds(const Quad& quad);

constexpr Quad moved(const Quad& quad, Vec2 by) {
    return {quad[0] + by, quad[1] + by, quad[2] + by, quad[3] + by};
}
/// Returns a quad turned clockwise by `degrees` about a point.
Quad turned(const Quad& quad, float degrees, Vec2 centre);

/// Returns the texture coordinates of a cut's corners, from 0 to 1 with v upwards. `dot` is the
/// size of one dot as a share of the picture; `inset` dots are trimmed off each edge.
constexpr Quad cut_corners(Vec2 dot, const Area& cut, float inset) {
    return corners((cut.x + inset) * dot.x, 1 - (cut.y + inset) * dot.y,
                   (cut.x + cut.w - inset) * dot.x, 1 - (cut.y + cut.h - inset) * dot.y);
}

/// The same turned and mirrored by `hanten`: 0 as it is, 1 left to right, 2 top to bottom, 3 both;
/// 5 and 9 are quarter turns clockwise and counterclockwise, 4 and 8 the same mirrored. For quarter
/// turns the cut in the picture is `h` wide and `w` high.
Quad cut_corners(Vec2 dot, const Area& cut, float inset, int hanten);

/// Returns the texture coordinates for `part` of an area, when those of the `whole` area are `uv`.
Quad part_of(Quad uv, const Area& whole, const Area& part);

}  // namespace seirinki
