/*
 * Packs boxes by trying a short list of corners instead of each pixel. A taken box removes the
 * corners it covers and adds new ones beside and below it. The next box goes to the highest, then
 * leftmost corner where it fits.
 */
#include "bake/places.h"

#include <algorithm>
#include <stdexcept>

namespace bake {
namespace {

constexpr int kGap = 2;  // between patterns: each may draw one pixel beyond its box

// For boxes side by side: if one has x 1 and width 8, a neighbour at x 10 still touches it, but
// one at x 11 doesn't.
bool touch(const Box& a, const Box& b) {
    return a.x < b.x + b.width + kGap && b.x < a.x + a.width + kGap &&
           a.y < b.y + b.height + kGap && b.y < a.y + a.height + kGap;
}

}  // namespace

Places::Places(int width, int height) : width_(width), height_(height) { start(1, 1); }

void Places::start(int x, int y) {
    left_ = x;
    corners_.assign(1, Corner{x, y});
}

void Places::take(const Box& box) {
    taken_.push_back(box);
    std::erase_if(corners_, [&](const Corner& corner) {
        return touch(box, {corner.x, corner.y, 1, 1});
    });
    corners_.push_back({box.x + box.width + kGap, box.y});
    corners_.push_back({box.x, box.y + box.height + kGap});
    corners_.push_back({left_, box.y + box.height + kGap});
    // The first box on the newest page opens the next one: with a height of 256, a corner at y
    // 257.
    if (page_ > 0 && box.y / page_ == last_page_)
        corners_.push_back({left_, ++last_page_ * page_ + 1});
}

void Places::place(Box& box) {
    Box best;
    for (const Corner& corner : corners_) {
        const bool better =
            best.width == 0 || corner.y < best.y || (corner.y == best.y && corner.x < best.x);
        const Box here{corner.x, corner.y, box.width, box.height};
        if (better && fits(here)) best = here;
    }
    if (best.width == 0) throw std::runtime_error("the sheet has no room for this drawing");
    box = best;
    take(box);
}

bool Places::fits(const Box& box) const {
    // The rows just above and below the box must be on its page too, so a page of 256 holds at
    // most a height of 254.
    if (page_ > 0 && (box.y - 1) / page_ != (box.y + box.height) / page_) return false;
    return box.x + box.width < width_ && (height_ == 0 || box.y + box.height < height_) &&
           std::ranges::none_of(taken_, [&](const Box& other) { return touch(box, other); });
}

}  // namespace bake
