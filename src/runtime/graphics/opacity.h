#pragma once

#include <utility>
#include <vector>

#include "runtime/image.h"
#include "runtime/math.h"

namespace rt {

/// Which blocks of a picture show anything. Software would fill the others, too.
class Opacity {
  public:
    Opacity() = default;
    explicit Opacity(int width) : whole(true), width_(width) {}

    /// Looks at the next row; the upper one comes first.
    void take(const Rgba8* row);

    /// The smallest part of an area that has all that shows there; all of it for a picture that
    /// nobody has looked at. `size` is the picture's, in dots.
    Rect shown_part(const Rect& within, Vec2 size);

    bool whole = false;  ///< no pixel lets anything through

  private:
    int columns() const;
    Rect find_shown_part(const Rect& within, Vec2 size) const;

    int width_ = 0, rows_ = 0;
    std::vector<bool> shows_;                   ///< by block, row after row
    std::vector<std::pair<Rect, Rect>> known_;  ///< what `shown_part` has found, by area
};

}  // namespace rt
