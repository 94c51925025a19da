#pragma once

#include <functional>
#include <vector>

#include "runtime/ui/scroll.h"

namespace rt::ui {

/// A long list of equal rows in a scroll view, of which only those in view exist. It belongs on the
/// scroll view's object. Spacing and padding come from the arrangement on the view's content.
class VirtualList : public Component {
  public:
    /// A row that exists now. It keeps its place in `rows` as long as it lives.
    struct Row {
        int index = -1;  ///< −1 while the row isn't needed
        Handle<Object> object;
    };
    /// Fills the row at `slot` of `rows` with what belongs to its new index.
    using Fill = std::function<void(int slot)>;

    VirtualList() = default;
    VirtualList(const VirtualList&) = delete;

    /// Starts anew with copies of `original`, which is hidden.
    void make(Object& original, int count, Fill fill);
    /// Removes all rows at once.
    void clear();
    /// Shows the rows that are in view now at once, instead of before the next picture.
    void refresh();

    int count() const { return count_; }
    const std::vector<Row>& rows() const { return rows_; }
    /// The distance from the top of one row to that of the next.
    float step() const { return step_; }

  protected:
    void late_update() override { refresh(); }

  private:
    Row& free_row();
    void place(Row& row);

    Handle<Object> original_;
    Fill fill_;
    std::vector<Row> rows_;
    int count_ = 0;
    float height_ = 0, step_ = 0, top_ = 0;
};

}  // namespace rt::ui
