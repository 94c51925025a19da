#pragma once

#include <vector>

#include "bake/drawings.h"

namespace bake {

/// Finds places for boxes on a sheet. Each box goes as far up, and then as far left, as it fits
/// next to the previous ones. Boxes of the same size form a grid.
class Places {
  public:
    /// With height 0, the sheet becomes as high as necessary.
    Places(int width, int height);

    /// Sets the corner where the first box is placed.
    void start(int x, int y);

    /// From now on, no box crosses the border between two pages of this height.
    void pages(int height) { page_ = height; }

    /// Marks an area as taken.
    void take(const Box& box);

    /// Finds a free place for the box, moves it there and marks the area as taken. Throws if the
    /// sheet is full.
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
