/*
 * Reduces an image to a grid of marks, one for each block of 16 by 16 pixels, and finds the
 * smallest rectangle of marked blocks within an area. Rows are added first, which fills the grid
 * and updates `is_opaque`; the search then reads the grid and its result is cached. Adding rows
 * after a search would leave outdated results in the cache.
 */
#include "runtime/graphics/opacity_map.h"

#include <algorithm>

namespace rt {
namespace {
constexpr int kBlockSize = 16;  ///< width and height in pixels
}

int OpacityMap::columns() const { return (width_ + kBlockSize - 1) / kBlockSize; }

void OpacityMap::add_row(const Rgba8* row) {
    const int block_row = rows_ / kBlockSize;
    const std::size_t first = static_cast<std::size_t>(block_row) * columns();
    const bool begins_block_row = rows_ % kBlockSize == 0;
    // The new marks start as false. Rows 0 to 15 share the first block row, and row 16 adds the
    // next.
    if (begins_block_row) visible_blocks_.resize(first + static_cast<std::size_t>(columns()));
    ++rows_;
    for (int block = 0; block < columns(); ++block) {
        int all = 255, any = 0;  // the opacities of the block's pixels, combined with & and |
        for (int x = block * kBlockSize, end = std::min(x + kBlockSize, width_); x < end; ++x) {
            all &= row[x].a;
            any |= row[x].a;
        }
        is_opaque &= all == 255;
        if (any) visible_blocks_[first + static_cast<std::size_t>(block)] = true;
    }
}

Rect OpacityMap::visible_bounds(const Rect& within, Vec2 size) {
    const bool is_image_unknown = visible_blocks_.empty();
    if (is_image_unknown) return within;
    // Only `within` is compared, not `size`, so one map has to be queried with the same size each
    // time.
    auto cached = std::ranges::find(cached_bounds_, within, &std::pair<Rect, Rect>::first);
    if (cached == cached_bounds_.end())
        cached = cached_bounds_.insert(cached, {within, find_visible_bounds(within, size)});
    return cached->second;
}

Rect OpacityMap::find_visible_bounds(const Rect& within, Vec2 size) const {
    const Vec2 blocks_per_unit = size / static_cast<float>(kBlockSize);
    const auto block_index = [](float at, int max_index) {
        return std::clamp(static_cast<int>(at), 0, max_index);
    };
    // Rows are counted from the top, but `within` is measured from the bottom.
    const int max_row = (rows_ - 1) / kBlockSize;
    // For an image 100 pixels wide there are 6.25 blocks per unit, so an area from 0.5 to 0.75
    // covers 3.125 to 4.6875, which is columns 3 to 4. The clamp matters at the right edge: with
    // 64 pixels, 1.0 gives 4, but the last column is 3.
    const int first_column = block_index(within.x * blocks_per_unit.x, columns() - 1),
              last_column = block_index((within.x + within.w) * blocks_per_unit.x, columns() - 1),
              top_row = block_index((1 - within.y - within.h) * blocks_per_unit.y, max_row),
              bottom_row = block_index((1 - within.y) * blocks_per_unit.y, max_row);
    // The visible blocks: the first column and row, and the ones after the last.
    int low_x = last_column + 1, high_x = first_column, low_y = bottom_row + 1, high_y = top_row;
    for (int y = top_row; y <= bottom_row; ++y) {
        for (int x = first_column; x <= last_column; ++x) {
            if (!visible_blocks_[static_cast<std::size_t>(y * columns() + x)]) continue;
            low_x = std::min(low_x, x);
            high_x = std::max(high_x, x + 1);
            low_y = std::min(low_y, y);
            high_y = std::max(high_y, y + 1);
        }
    }
    const bool is_invisible = low_x > high_x;
    if (is_invisible) return {within.x, within.y, 0, 0};
    // Convert the blocks back to fractions of the image. They may extend beyond `within`.
    const auto x_of = [&](int column) {
        // With 6.25 blocks per unit, column 3 starts at 0.48, which becomes 0.5 if the area starts
        // there.
        return std::clamp(static_cast<float>(column) / blocks_per_unit.x, within.x,
                          within.x + within.w);
    };
    const auto y_of = [&](int row) {
        return std::clamp(1 - static_cast<float>(row) / blocks_per_unit.y, within.y,
                          within.y + within.h);
    };
    const float left = x_of(low_x), right = x_of(high_x), top = y_of(low_y), bottom = y_of(high_y);
    return {left, bottom, right - left, top - bottom};
}

}  // namespace rt
