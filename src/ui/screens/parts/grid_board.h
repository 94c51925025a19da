#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "ui/framework/elements.h"
#include "ui/framework/ui_button.h"

namespace seirinki::XdGUI {

class ControllerBase;

/// The party as small figures on the grid on which it fights: the player picks one and then the
/// cell that it goes to. Lanes lie one below the other, the three rows side by side.
class GridBoard {
  public:
    /// On the block `grid_board`, with as many lanes as the party fills.
    GridBoard(GameLib& app, const Mapper& screen, int lanes);

    std::function<int(int cell)> who;                     ///< the character in a cell, or -1
    std::function<bool(int from, int to)> empties_front;  ///< such a move can't be
    std::function<void(int from, int to)> move;
    bool only_swaps = false;  ///< free cells stay free
    bool only_shows = false;  ///< nobody can be moved
    int layer = 0;
    int first = 0;  ///< where keys begin: with the member of this lane

    void Refresh();
    void TakeFocus();
    /// While the keys are in the tabs no cell has the cursor.
    void ShowCursor(bool shown);
    /// Puts back whom the player holds; false when it is nobody.
    bool PutBack();
    void Run();

  private:
    int cell_at(int button) const { return button % 3 * 6 + button / 3; }
    void press(int button);
    void hold(int button);

    GameLib& app;
    Handle<rt::ui::Text> prompt_;
    std::vector<std::unique_ptr<UiButtonImgOnly>> buttons_;
    int picked_ = -1, focused_ = 0;
};

}  // namespace seirinki::XdGUI
