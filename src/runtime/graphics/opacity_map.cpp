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
    if (visible_blocks_.empty()) return within;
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
    const int last_row = (rows_ - 1) / kBlockSize;
    const int left = block_index(within.x * blocks_per_unit.x, columns() - 1),
              right = block_index((within.x + within.w) * blocks_per_unit.x, columns() - 1),
              top = block_index((1 - within.y - within.h) * blocks_per_unit.y, last_row),
              bottom = block_index((1 - within.y) * blocks_per_unit.y, last_row);
    int low_x = right + 1, high_x = left, low_y = bottom + 1, high_y = top;
    for (int y = top; y <= bottom; ++y) {
        for (int x = left; x <= right; ++x) {
            if (!visible_blocks_[static_cast<std::size_t>(y * columns() + x)]) continue;
            low_x = std::min(low_x, x);
            high_x = std::max(high_x, x + 1);
            low_y = std::min(low_y, y);
            high_y = std::max(high_y, y + 1);
        }
    }
    const bool is_invisible = low_x > high_x;
    if (is_invisible) return {within.x, within.y, 0, 0};
    const auto clamp_to_span = [](float at, float from, float size) {
        return std::clamp(at, from, from + size);
    };
    const float x = clamp_to_span(static_cast<float>(low_x) / blocks_per_unit.x, within.x,
                                  within.w),
                y = clamp_to_span(1 - static_cast<float>(high_y) / blocks_per_unit.y, within.y,
                                  within.h);
    return {
        x, y, clamp_to_span(static_cast<float>(high_x) / blocks_per_unit.x, within.x, within.w) - x,
        clamp_to_span(1 - static_cast<float>(low_y) / blocks_per_unit.y, within.y, within.h) - y};
}

}  // namespace rt
