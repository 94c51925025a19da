#pragma once

#include <utility>
#include <vector>

#include "runtime/image.h"
#include "runtime/math.h"

namespace rt {

/// Knows which blocks of a picture are empty, so that software doesn't have to draw them.
class Opacity {
  public:
    Opacity() = default;
    explicit Opacity(int width) : whole(true), width_(width) {}

    /// Looks at the next row of the picture, from the top down.
    void take(const Rgba8* row);

    /// The smallest part of the area `within` that holds everything visible there; all of it if no
    /// row was looked at. `size` is that of the picture, in its own pixels.
    Rect shown_part(const Rect& within, Vec2 size);

    bool whole = false;  ///< every pixel is opaque

  private:
    int columns() const;
    Rect find_shown_part(const Rect& within, Vec2 size) const;

    int width_ = 0, rows_ = 0;
    std::vector<bool> shows_;                   ///< by block, row after row
    std::vector<std::pair<Rect, Rect>> known_;  ///< results of `shown_part`, by area
};

}  // namespace rt
