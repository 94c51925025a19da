#pragma once

#include <functional>

#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

/// A list with a cursor. Fingers drag, flick and tap it, the wheel turns it, keys walk through it.
class PickList {
  public:
    static constexpr int kRowHeight = 52;
    /// What happened to the list in a frame.
    enum class Answer { nothing, moved, tapped, chosen };  ///< tapped: a row without the cursor

    /// Places a list of so many rows, with its cursor on one of them.
    void scroll_init(GameLib& app, int x, int y, int width, int rows, int cursor = 0);
    Answer scroll_list_ctrl(GameLib& app);
    /// Calls `row` with each row in view and its place.
    void draw(GameLib& app, const std::function<void(int row, const Box& place)>& row) const;

    int cursor() const { return cursor_; }
    int height() const;

  private:
    void show_cursor(GameLib& app) const;

    int x_ = 0, y_ = 0, width_ = 0, rows_ = 0, cursor_ = 0, first_ = 0;
};

}  // namespace seirinki
