#pragma once

#include <vector>

#include "bake/drawings.h"

namespace bake {

/// Finds places for boxes on a sheet. Each box goes as far up, and then as far left, as it fits
/// next to the previous ones. Boxes of the same size form a grid.
class BoxPacker {
  public:
    /// With height 0, the sheet becomes as high as necessary.
    BoxPacker(int width, int height);

    /// Sets the corner where the first box is placed.
    void set_origin(int x, int y);

    /// From now on, no box crosses the border between two pages of this height.
    void set_page_height(int height) { page_height_ = height; }

    /// Marks an area as taken.
    void reserve(const Box& box);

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
    int page_height_ = 0, last_page_ = 0;
    std::vector<Box> occupied_;
    std::vector<Corner> corners_;  ///< possible positions of the next box
};

}  // namespace bake
