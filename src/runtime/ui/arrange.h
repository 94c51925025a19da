#pragma once

#include "runtime/ui/box.h"

namespace rt::ui {

/// Arranges the boxes directly below its object in a row, column or grid; hidden ones take no room.
/// When it is off, it places nothing, but others (such as `VirtualList`) still use its values.
class Arrangement : public BoxPart {
  public:
    enum class Kind { row, column, grid };

    Arrangement() = default;
    explicit Arrangement(Kind kind) : kind(kind) {}

    Kind kind = Kind::column;
    Vec4 padding{0};  ///< left, bottom, right, top
    Vec2 spacing{0};
    Vec2 cell{100};          ///< of a grid
    int columns = 0;         ///< of a grid; 0 for as many as fit
    Vec2 align{0, 1};        ///< where the contents lie in spare room: shares from the lower left
    bool stretches = false;  ///< across a row or column, boxes fill the room
    bool fits = false;       ///< the box becomes as large as what is in it

    void fit() override;
    void arrange() override;

  private:
    std::vector<Box*> boxes() const;
    Vec2 room_for(const std::vector<Box*>& boxes, Vec2 (Box::*size_of)() const) const;
    int columns_for(std::size_t count) const;
};

}  // namespace rt::ui
