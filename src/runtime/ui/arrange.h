#pragma once

#include "runtime/ui/box.h"

namespace rt::ui {

/// Arranges the boxes directly below its object in a row, column or grid. Hidden boxes take no
/// space. When it is off, it doesn't move any boxes, but other components (such as `VirtualList`)
/// still use its values.
class Arrangement : public BoxComponent {
  public:
    enum class Kind { row, column, grid };

    Arrangement() = default;
    explicit Arrangement(Kind kind) : kind(kind) {}

    Kind kind = Kind::column;
    Vec4 padding{0};  ///< left, bottom, right, top
    Vec2 spacing{0};
    Vec2 cell{100};   ///< size of a grid's cells
    int columns = 0;  ///< number of columns in a grid; 0 = as many as fit
    /// Alignment of the contents if there is spare space: fractions from the lower left.
    Vec2 align{0, 1};
    /// Whether boxes fill the height of a row or the width of a column.
    bool stretches_boxes = false;
    bool fits_contents = false;  ///< whether the box takes the size of its contents

    void fit_to_contents() override;
    void arrange_children() override;

  private:
    std::vector<Box*> boxes() const;
    Vec2 content_size(const std::vector<Box*>& boxes, Vec2 (Box::*size_of)() const) const;
    int columns_for(std::size_t count) const;
    void arrange_grid(const std::vector<Box*>& boxes, Vec2 start) const;
    void arrange_line(const std::vector<Box*>& boxes, Vec2 start, Vec2 low, Vec2 high) const;
};

}  // namespace rt::ui
