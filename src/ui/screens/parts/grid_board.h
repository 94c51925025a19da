#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "ui/framework/elements.h"
#include "ui/framework/ui_button.h"

namespace seirinki::XdGUI {

class ControllerBase;

/// The battle grid, with the party members as small figures. The player picks up a figure and then
/// chooses the cell to move it to. On the screen, the front, middle and back row are vertical and
/// side by side. The lanes are horizontal, one below the other.
class GridBoard {
  public:
    /// Uses the template's block `grid_board`. The grid has `lanes` lanes, each with three cells:
    /// one in the front, middle and back row.
    GridBoard(GameLib& app, const Mapper& screen, int lanes);

    std::function<int(int cell)> character_at;  ///< returns the character in a cell, or -1
    /// Whether a move would leave the front row empty, which isn't allowed.
    std::function<bool(int from, int to)> would_empty_front;
    std::function<void(int from, int to)> on_move;
    bool can_only_swap = false;  ///< members can only swap places; empty cells stay empty
    bool is_read_only = false;   ///< view only: no member can be moved
    int layer = 0;
    int first_lane = 0;  ///< the lane whose member has the focus at first

    void Refresh();
    void TakeFocus();
    /// Shows or hides the cursor. It is hidden while the keys control the tabs.
    void ShowCursor(bool shown);
    /// Puts back the figure that the player has picked up. Returns false if no figure is held.
    bool PutBack();
    void Run();

  private:
    static constexpr int kRows = 3, kMaxLanes = 6, kNoButton = -1;

    /// Returns the cell of a button. Buttons are numbered lane by lane, as they are arranged on the
    /// screen; cells are numbered row by row.
    int cell_at(int button) const {
        const int row = button % kRows, lane = button / kRows;
        return row * kMaxLanes + lane;
    }
    bool can_press(int button) const;
    void on_cell_pressed(int button);
    void set_picked_button(int button);

    GameLib& app;
    Handle<rt::ui::Text> prompt_;
    std::vector<std::unique_ptr<UiButtonImgOnly>> buttons_;
    int picked_button_ = kNoButton, focused_button_ = 0;
};

}  // namespace seirinki::XdGUI
