#pragma once

#include <utility>
#include <vector>

#include "runtime/image.h"
#include "runtime/math.h"

namespace rt {

/// Records which blocks of an image are fully transparent, so that the software renderer can skip
/// them.
class OpacityMap {
  public:
    OpacityMap() = default;
    explicit OpacityMap(int width) : is_opaque(true), width_(width) {}

    /// Adds the next row of the image, from the top down.
    void add_row(const Rgba8* row);

    /// Returns the part of the area `within` that contains all its visible pixels, accurate to 16
    /// pixels, or the whole area if no rows were added. `size` is the size of the image in pixels.
    Rect visible_bounds(const Rect& within, Vec2 size);

    bool is_opaque = false;  ///< whether every pixel is opaque

  private:
    int columns() const;
    Rect find_visible_bounds(const Rect& within, Vec2 size) const;

    int width_ = 0, rows_ = 0;
    std::vector<bool> visible_blocks_;  ///< whether each block has visible pixels, row by row
    std::vector<std::pair<Rect, Rect>>
        cached_bounds_;  ///< cached results of `visible_bounds`, by area
};

}  // namespace rt
