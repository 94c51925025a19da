/*
 * Shows a long list with a small pool of row objects that are reused as the view scrolls.
 * `rebuild` measures the original row, sizes the content for the whole list and calls `refresh`,
 * which also runs in each late update. `refresh` frees rows that left the view and gives free or
 * newly cloned ones to the indices that entered it.
 */
#include "runtime/ui/list.h"

#include <algorithm>
#include <cmath>

#include "runtime/ui/arrange.h"

namespace rt::ui {

void VirtualList::rebuild(Object& original, int count, Fill fill) {
    clear();
    ScrollView* view = object().get<ScrollView>();
    if (!view || !view->content) return;
    original_ = original;
    original.set_active(false);
    fill_ = std::move(fill);
    count_ = count;
    const auto* arrangement = view->content->object().get<Arrangement>();
    const float spacing = arrangement ? std::trunc(arrangement->spacing.y) : 0;
    const float bottom = arrangement ? arrangement->padding.y : 0;
    top_padding_ = arrangement ? arrangement->padding.w : 0;
    row_height_ = box_of(original).size().y;
    // `refresh` divides by this step, so it must stay above zero.
    row_step_ = std::max(1.0f, row_height_ + spacing);
    view->content->anchor_min.y = view->content->anchor_max.y = 1;
    view->content->size_offset.y =
        top_padding_ + bottom + (count > 0 ? static_cast<float>(count) * row_step_ - spacing : 0);
    view->set_scroll_position(view->scroll_position());  // limits it to the new height
    refresh();
}

void VirtualList::clear() {
    for (Row& row : rows_) {
        if (row.object) row.object->destroy_now();
    }
    rows_.clear();
    count_ = 0;
}

VirtualList::Row& VirtualList::get_or_add_free_row() {
    for (Row& row : rows_) {
        if (row.index < 0) return row;
    }
    Box& content = *object().get<ScrollView>()->content;
    Object& copy = original_->clone(&content.object());
    copy.name = original_->name + "(Clone)";
    return rows_.emplace_back(Row{-1, copy});
}

void VirtualList::show_row(Row& row) {
    row.object->set_active(true);
    Box& box = box_of(*row.object);
    box.anchor_min.y = box.anchor_max.y = 1;
    // Row 2 with a step of 50, top padding 5, height 40 and pivot 0.5 is placed at -5 - 100 - 20 =
    // -125.
    box.position.y =
        -top_padding_ - static_cast<float>(row.index) * row_step_ - row_height_ * (1 - box.pivot.y);
}

void VirtualList::refresh() {
    ScrollView* view = object().get<ScrollView>();
    if (!view || !view->content || !original_) return;
    const float above = view->content->position.y - top_padding_;
    const float view_height = box_of(object()).size().y;
    const int first = std::max(0, static_cast<int>(std::floor(above / row_step_)));
    constexpr float kTolerance = 0.001f;  // a rounding error must not add a row
    // With a step of 50, `above` at 100 and a view height of 100, `first` is 2 and `end` is 4, so
    // rows 2 and 3 are shown.
    const int end = std::min(
        count_, static_cast<int>(std::ceil((above + view_height) / row_step_ - kTolerance)));
    // Rows are freed before the next loop so that it can reuse them instead of cloning more.
    for (Row& row : rows_) {
        if (row.index >= 0 && (row.index < first || row.index >= end)) row.index = -1;
    }
    for (int index = first; index < end; ++index) {
        if (std::ranges::find(rows_, index, &Row::index) != rows_.end()) continue;
        Row& row = get_or_add_free_row();
        row.index = index;
        show_row(row);
        fill_(static_cast<int>(&row - rows_.data()));
    }
    // Hiding waits until here so that a reused row isn't switched off and on again.
    for (Row& row : rows_) {
        if (row.index < 0) row.object->set_active(false);
    }
}

}  // namespace rt::ui
