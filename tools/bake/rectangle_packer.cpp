#include "bake/rectangle_packer.h"

#include <algorithm>
#include <stdexcept>

namespace bake {
namespace {

constexpr int kGap = 2;  // between patterns: each may draw one pixel beyond its box

bool are_too_close(const Box& a, const Box& b) {
    return a.x < b.x + b.width + kGap && b.x < a.x + a.width + kGap &&
           a.y < b.y + b.height + kGap && b.y < a.y + a.height + kGap;
}

}  // namespace

BoxPacker::BoxPacker(int width, int height) : width_(width), height_(height) { set_origin(1, 1); }

void BoxPacker::set_origin(int x, int y) {
    left_ = x;
    corners_.assign(1, Corner{x, y});
}

void BoxPacker::reserve(const Box& box) {
    occupied_.push_back(box);
    std::erase_if(corners_, [&](const Corner& corner) {
        return are_too_close(box, {corner.x, corner.y, 1, 1});
    });
    corners_.push_back({box.x + box.width + kGap, box.y});
    corners_.push_back({box.x, box.y + box.height + kGap});
    corners_.push_back({left_, box.y + box.height + kGap});
    // If the last page is in use now, add the next one.
    if (page_height_ > 0 && box.y / page_height_ == last_page_) {
        ++last_page_;
        corners_.push_back({left_, last_page_ * page_height_ + 1});
    }
}

void BoxPacker::place(Box& box) {
    Box best;  // with a width of 0 until a place has been found
    for (const Corner& corner : corners_) {
        const bool is_better =
            best.width == 0 || corner.y < best.y || (corner.y == best.y && corner.x < best.x);
        const Box candidate{corner.x, corner.y, box.width, box.height};
        if (is_better && fits(candidate)) best = candidate;
    }
    if (best.width == 0) throw std::runtime_error("the sheet has no room for this drawing");
    box = best;
    reserve(box);
}

bool BoxPacker::fits(const Box& box) const {
    // Patterns are drawn one pixel beyond their box.
    if (page_height_ > 0 && (box.y - 1) / page_height_ != (box.y + box.height) / page_height_)
        return false;
    return box.x + box.width < width_ && (height_ == 0 || box.y + box.height < height_) &&
           std::ranges::none_of(occupied_,
                                [&](const Box& other) { return are_too_close(box, other); });
}

}  // namespace bake
