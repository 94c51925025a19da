#pragma once

#include <functional>

#include "state/engine_input.h"

namespace seirinki {
struct GameLib;

/// A list with a cursor. The player can drag, flick and tap it, scroll it with the mouse wheel, or
/// move the cursor with keys.
class PickList {
  public:
    static constexpr int kRowHeight = 52;
    /// What happened to the list in a frame. `tapped` means that the player tapped a row that the
    /// cursor wasn't on.
    enum class Event { nothing, moved, tapped, chosen };

    /// Sets up a list of `rows` rows, with the cursor on row `cursor`.
    void scroll_init(GameLib& app, int x, int y, int width, int rows, int cursor = 0);
    Event scroll_list_ctrl(GameLib& app);
    /// Calls `row` for each visible row, with the row's number and position.
    void draw(GameLib& app, const std::function<void(int row, const Box& area)>& row) const;

    int cursor() const { return cursor_; }
    int height() const;

  private:
    void scroll_to_cursor(GameLib& app) const;
    void draw_scroll_bar(GameLib& app, int first_row) const;

    int x_ = 0, y_ = 0, width_ = 0, rows_ = 0, cursor_ = 0, first_row_ = 0;
};

}  // namespace seirinki
