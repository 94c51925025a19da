#pragma once

#include <vector>

#include "bake/drawings.h"

namespace bake {

/// Finds places for boxes on a sheet: each goes as high, then as far left, as it fits beside those
/// before it. Boxes of one size form a grid.
class Places {
  public:
    /// With height 0 the sheet gets as high as is needed.
    Places(int width, int height);

    /// The corner where the first box goes.
    void start(int x, int y);

    /// From now on no box reaches across the border between two pages of this height.
    void pages(int height) { page_ = height; }

    /// Marks an area as taken.
    void take(const Box& box);

    /// Moves the box to its place and takes it. Throws when the sheet is full.
    void place(Box& box);

  private:
    struct Corner {
        int x, y;
    };
    bool fits(const Box& box) const;

    int width_, height_;
    int left_ = 1;
    int page_ = 0, last_page_ = 0;
    std::vector<Box> taken_;
    std::vector<Corner> corners_;
};

}  // namespace bake
