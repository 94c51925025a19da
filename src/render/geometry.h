#pragma once

#include <array>

#include "state/types.h"

// Sums of the renderer that need no game around them. y grows downwards.

namespace seirinki {

/// Top left, top right, bottom right, bottom left.
using Quad = std::array<Vec2, 4>;

struct Area {
    float x = 0, y = 0, w = 0, h = 0;

    bool empty() const { return w <= 0 || h <= 0; }
};

constexpr Quad corners(const Area& a) {
    return {Vec2(a.x, a.y), Vec2(a.x + a.w, a.y), Vec2(a.x + a.w, a.y + a.h), Vec2(a.x, a.y + a.h)};
}

/// The part of an area that lies within another; empty when there is none.
Area clipped(const Area& area, const Area& limits);

/// The smallest area around a quad.
Area bounds(const Quad& quad);

/// Turned clockwise by `degrees` about a point.
Quad turned(const Quad& quad, float degrees, Vec2 centre);

/// Where the corners of a cut lie in a picture whose dots have the given size, from 0 to 1 with v
/// upwards. `inset` is left out at each edge. `hanten` turns and mirrors: 0 as it is, 1 left to
/// right, 2 top to bottom, 3 both; 5 and 9 are quarter turns clockwise and back, 4 and 8 the same
/// mirrored, for which the cut is h wide and w high.
Quad cut_corners(Vec2 dot, const Area& cut, float inset, int hanten);

}  // namespace seirinki
