#pragma once

#include <array>

#include "state/types.h"

// Geometry functions that don't depend on the game's state. The y axis points down.

namespace seirinki {

/// The corners of a quadrilateral: top left, top right, bottom right, bottom left.
using Quad = std::array<Vec2, 4>;

struct Area {
    float x = 0, y = 0, w = 0, h = 0;

    bool empty() const { return w <= 0 || h <= 0; }
};

constexpr Quad corners(float left, float top, float right, float bottom) {
    return {Vec2(left, top), Vec2(right, top), Vec2(right, bottom), Vec2(left, bottom)};
}
constexpr Quad corners(const Area& a) { return corners(a.x, a.y, a.x + a.w, a.y + a.h); }

constexpr bool is_inside(const Area& area, const Area& limits) {
    return area.x >= limits.x && area.y >= limits.y && area.x + area.w <= limits.x + limits.w &&
           area.y + area.h <= limits.y + limits.h;
}
/// Returns the intersection of two areas, which is empty if they don't overlap.
Area intersection(const Area& area, const Area& limits);

/// Returns the bounding box of a quad.
Area bounds(const Quad& quad);

constexpr Quad translated(const Quad& quad, Vec2 by) {
    return {quad[0] + by, quad[1] + by, quad[2] + by, quad[3] + by};
}
/// Returns a quad rotated clockwise by `degrees` around `centre`.
Quad rotated(const Quad& quad, float degrees, Vec2 centre);

/// Returns the texture coordinates of a cut's corners, from 0 to 1, with v pointing up.
/// `texel_size` is the size of one unit of `cut` as a fraction of the texture. `inset` units are
/// trimmed off each edge.
constexpr Quad cut_uv(Vec2 texel_size, const Area& cut, float inset) {
    return corners((cut.x + inset) * texel_size.x, 1 - (cut.y + inset) * texel_size.y,
                   (cut.x + cut.w - inset) * texel_size.x,
                   1 - (cut.y + cut.h - inset) * texel_size.y);
}

/// Values for `hanten`: how a cut is mirrored or turned.
namespace flip {
enum : int {
    none,
    left_to_right,
    top_to_bottom,
    both,
    clockwise_mirrored,  ///< a quarter turn, and mirrored
    clockwise,           ///< a quarter turn
    also_none,
    counterclockwise_mirrored = 8,
    counterclockwise,
};
}
/// Like the overload above, but mirrored and turned by `hanten`. For quarter turns, the cut is `h`
/// wide and `w` high in the texture.
Quad cut_uv(Vec2 texel_size, const Area& cut, float inset, int hanten);

/// Returns the texture coordinates of `part`, given that the `whole` area has the texture
/// coordinates `uv`.
Quad uv_of_part(Quad uv, const Area& whole, const Area& part);

}  // namespace seirinki
