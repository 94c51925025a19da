#pragma once

#include <utility>
#include <vector>

#include "runtime/image.h"
#include "runtime/math.h"

namespace rt {

/// Records which blocks of an image are fully transparent, so that the software renderer can skip
/// them.
class Opacity {
  public:
    Opacity() = default;
    explicit Opacity(int width) : whole(true), width_(width) {}

    /// Adds the next row of the image, from the top down.
    void take(const Rgba8* row);

    /// Returns the part of the area `within` that contains all its visible pixels, accurate to 16
    /// pixels, or the whole area if no rows were added. `size` is the size of the image in pixels.
    Rect shown_part(const Rect& within, Vec2 size);

    bool whole = false;  ///< whether every pixel is opaque

  private:
    int columns() const;
    Rect find_shown_part(const Rect& within, Vec2 size) const;

    int width_ = 0, rows_ = 0;
    std::vector<bool> shows_;  ///< whether each block has visible pixels, row by row
    std::vector<std::pair<Rect, Rect>> known_;  ///< cached results of `shown_part`, by area
};

}  // namespace rt
