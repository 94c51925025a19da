#pragma once

#include <functional>
#include <vector>

#include "runtime/ui/scroll.h"

namespace rt::ui {

/// A long list of rows with equal heights in a scroll view. Only the visible rows exist as objects.
/// Add this component to the scroll view's object. Spacing and padding are taken from the
/// arrangement on the view's content.
class VirtualList : public Component {
  public:
    /// An object that shows a row of the list. When the object is reused for another row of the
    /// list, `index` changes, but the object's position in `rows` stays the same.
    struct Row {
        int index = -1;  ///< −1 while the row is unused
        Handle<Object> object;
    };
    /// Fills the row at `slot` of `rows` with the content for its new index.
    using Fill = std::function<void(int slot)>;

    VirtualList() = default;
    VirtualList(const VirtualList&) = delete;

    /// Rebuilds the list with copies of `original`, which is then hidden.
    void rebuild(Object& original, int count, Fill fill);
    /// Removes all rows immediately.
    void clear();
    /// Updates the visible rows immediately instead of before the next frame.
    void refresh();

    int count() const { return count_; }
    const std::vector<Row>& rows() const { return rows_; }
    /// Returns the distance from the top of one row to the top of the next.
    float row_step() const { return row_step_; }

  protected:
    void late_update() override { refresh(); }

  private:
    Row& get_or_add_free_row();
    void show_row(Row& row);

    Handle<Object> original_;
    Fill fill_;
    std::vector<Row> rows_;
    int count_ = 0;
    float row_height_ = 0, row_step_ = 0, top_padding_ = 0;
};

}  // namespace rt::ui
