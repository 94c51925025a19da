/*
 * Divides an image into blocks of 16 by 16 pixels, marks those with a pixel that isn't fully
 * transparent, and uses the marks to shrink an area to its visible part. `take` has to receive all
 * rows before the first call of `shown_part`, because cached results aren't updated by later rows.
 */
#include "runtime/graphics/opacity.h"

#include <algorithm>

namespace rt {
namespace {
constexpr int kBlock = 16;  ///< width and height in pixels
}

// Rounds up to include a partial block at the right edge: 100 pixels need (100 + 15) / 16 = 7
// columns.
int Opacity::columns() const { return (width_ + kBlock - 1) / kBlock; }

void Opacity::take(const Rgba8* row) {
    const std::size_t first = static_cast<std::size_t>(rows_++ / kBlock) * columns();
    shows_.resize(first + static_cast<std::size_t>(columns()));
    for (int block = 0; block < columns(); ++block) {
        // `all` stays 255 only if each pixel is opaque, and `any` stays 0 only if each is fully
        // transparent.
        int all = 255, any = 0;
        for (int x = block * kBlock, end = std::min(x + kBlock, width_); x < end; ++x) {
            all &= row[x].a, any |= row[x].a;
        }
        whole &= all == 255;
        if (any) shows_[first + static_cast<std::size_t>(block)] = true;
    }
}

Rect Opacity::shown_part(const Rect& within, Vec2 size) {
    if (shows_.empty()) return within;
    auto known = std::ranges::find(known_, within, &std::pair<Rect, Rect>::first);
    if (known == known_.end())
        known = known_.insert(known, {within, find_shown_part(within, size)});
    return known->second;
}

Rect Opacity::find_shown_part(const Rect& within, Vec2 size) const {
    const Vec2 blocks = size / static_cast<float>(kBlock);
    const auto block = [](float at, int most) { return std::clamp(static_cast<int>(at), 0, most); };
    const int last_row = (rows_ - 1) / kBlock;
    const int left = block(within.x * blocks.x, columns() - 1),
              right = block((within.x + within.w) * blocks.x, columns() - 1),
              top = block((1 - within.y - within.h) * blocks.y, last_row),
              bottom = block((1 - within.y) * blocks.y, last_row);
    // The range starts out inverted, so that it is still recognisable as empty if no block is
    // visible.
    int low_x = right + 1, high_x = left, low_y = bottom + 1, high_y = top;
    for (int y = top; y <= bottom; ++y) {
        for (int x = left; x <= right; ++x) {
            if (!shows_[static_cast<std::size_t>(y * columns() + x)]) continue;
            low_x = std::min(low_x, x), high_x = std::max(high_x, x + 1);
            low_y = std::min(low_y, y), high_y = std::max(high_y, y + 1);
        }
    }
    if (low_x > high_x) return {within.x, within.y, 0, 0};
    const auto between = [](float at, float from, float size) {
        return std::clamp(at, from, from + size);
    };
    // Blocks are numbered downwards but y grows upwards, so `high_y` gives the lower edge.
    const float x = between(static_cast<float>(low_x) / blocks.x, within.x, within.w),
                y = between(1 - static_cast<float>(high_y) / blocks.y, within.y, within.h);
    return {x, y, between(static_cast<float>(high_x) / blocks.x, within.x, within.w) - x,
            between(1 - static_cast<float>(low_y) / blocks.y, within.y, within.h) - y};
}

}  // namespace rt
