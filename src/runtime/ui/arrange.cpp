/*
 * Sizes a box to its children and places them in a row, column or grid, starting at the upper
 * left. Both steps measure the same filtered list of children with `content_size`, but fitting
 * uses their fixed sizes and placing their current ones. The spare space left by that measurement
 * decides where the contents start, and `place` then writes each child's size and position.
 */
#include "runtime/ui/arrange.h"

#include <algorithm>

namespace rt::ui {
namespace {

void place(Box& box, Vec2 upper_left, Vec2 size) {
    box.set_anchor({0, 0});
    box.size_offset = size;
    // `position` is where the pivot lies, so the pivot's share of the size is added to the corner.
    // With the corner at (10, 200), size (100, 40) and pivot (0.5, 0.5), it is (60, 180).
    box.position = {upper_left.x + size.x * box.pivot.x, upper_left.y - size.y * (1 - box.pivot.y)};
}

}  // namespace

std::vector<Box*> Arrangement::boxes() const {
    std::vector<Box*> boxes;
    for (Object* child : object().children()) {
        Box* box = child->active() ? child->get<Box>() : nullptr;
        if (box && box->can_be_arranged) boxes.push_back(box);
    }
    return boxes;
}

int Arrangement::columns_for(std::size_t count) const {
    if (columns > 0) return columns;
    const float left = padding.x, right = padding.z;
    // One extra spacing is added because n columns have only n − 1 gaps. With 320 units inside the
    // padding, cells of 100 and spacing of 10, 330 / 110 gives 3 columns; 320 / 110 would give 2.
    const float room = box().size().x - left - right + spacing.x;
    const int max_columns = static_cast<int>(room / std::max(1.0f, cell.x + spacing.x));
    // At least one column is needed because callers divide by the result. No more columns than
    // boxes are counted, so that empty ones don't shift the alignment.
    return std::clamp(max_columns, 1, std::max(1, static_cast<int>(count)));
}

/// Returns the total size needed by the boxes, without padding.
Vec2 Arrangement::content_size(const std::vector<Box*>& boxes, Vec2 (Box::*size_of)() const) const {
    if (boxes.empty()) return Vec2(0);
    if (kind == Kind::grid) {
        const int column_count = columns_for(boxes.size());
        // Rounds up, so that a partly filled last row counts: 7 boxes in 3 columns need (7 + 2) /
        // 3 = 3 rows.
        const int row_count = (static_cast<int>(boxes.size()) + column_count - 1) / column_count;
        return Vec2(column_count, row_count) * (cell + spacing) - spacing;
    }
    const int axis = kind == Kind::row ? 0 : 1;
    Vec2 total(0);
    for (const Box* box : boxes) {
        const Vec2 size = (box->*size_of)();
        total[axis] += size[axis] + spacing[axis];
        // Across the line, only the largest box counts.
        total[1 - axis] = std::max(total[1 - axis], size[1 - axis]);
    }
    total[axis] -= spacing[axis];
    return total;
}

void Arrangement::fit_to_contents() {
    if (!fits_contents) return;
    const float left = padding.x, bottom = padding.y, right = padding.z, top = padding.w;
    // Without boxes, this is the padding alone. A grid with `columns` at 0 takes its column count
    // from the width the box has before this call.
    const Vec2 needed = content_size(boxes(), &Box::fixed_size) + Vec2(left + right, bottom + top);
    // A width or height that depends on the parent is not changed.
    for (const int axis : {0, 1}) {
        if (box().anchor_min[axis] == box().anchor_max[axis])
            box().size_offset[axis] = needed[axis];
    }
}

void Arrangement::arrange_children() {
    const std::vector<Box*> all = boxes();
    if (all.empty()) return;
    const Vec2 size = box().size();
    const float left = padding.x, bottom = padding.y, right = padding.z, top = padding.w;
    const Vec2 low(left, bottom), high = size - Vec2(right, top);
    const Vec2 spare = high - low - content_size(all, &Box::size);
    // `align.y` counts from the bottom but contents start at the top, hence 1 − `align.y`: at 0,
    // all spare height lies above them. Contents that are too large make `spare` negative and, at
    // 1, run past the bottom.
    const Vec2 start(low.x + spare.x * align.x, high.y - spare.y * (1 - align.y));
    if (kind == Kind::grid) {
        arrange_grid(all, start);
    } else {
        arrange_line(all, start, low, high);
    }
}

/// Places boxes in a grid whose upper left corner is at `start`.
void Arrangement::arrange_grid(const std::vector<Box*>& boxes, Vec2 start) const {
    const int column_count = columns_for(boxes.size());
    for (int i = 0; i < static_cast<int>(boxes.size()); ++i) {
        // Fills row by row: with 3 columns, box 4 goes to column 1 of row 1. The factor −1 below
        // makes later rows go down.
        const Vec2 step(i % column_count, i / column_count);
        place(*boxes[static_cast<std::size_t>(i)], start + step * (cell + spacing) * Vec2(1, -1),
              cell);
    }
}

/// Places boxes in a row or column that begins at `start`, within the area from `low` to `high`.
void Arrangement::arrange_line(const std::vector<Box*>& boxes, Vec2 start, Vec2 low,
                               Vec2 high) const {
    const int cross_axis = kind == Kind::row ? 1 : 0;
    Vec2 pen = start;  // upper left corner of the next box
    for (Box* box : boxes) {
        Vec2 size = box->size();
        if (stretches_boxes) size[cross_axis] = high[cross_axis] - low[cross_axis];
        const float free_space = high[cross_axis] - low[cross_axis] - size[cross_axis];
        // Replaces the start value across the line, so each box is aligned by its own size. A
        // stretched box has no free space and fills the area.
        pen[cross_axis] =
            cross_axis == 0 ? low.x + free_space * align.x : high.y - free_space * (1 - align.y);
        place(*box, pen, size);
        if (kind == Kind::row) pen.x += size.x + spacing.x;
        if (kind == Kind::column) pen.y -= size.y + spacing.y;
    }
}

}  // namespace rt::ui
