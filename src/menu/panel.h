#pragma once

#include <string>
#include <vector>

namespace seirinki {
struct GameLib;

/// A plain window with centred lines and a column of buttons below.
struct Panel {
    int y = 239, h = 134;
    std::vector<std::string> lines;
    int text_y = 254, line_height = 28;
    std::vector<std::string> buttons{};
    int button_y = 406, button_step = 60;
    int x = 226, w = 684;
    int font_size = 18;
};

/// Draws a night sky as the background of a panel that isn't shown over a screen.
void draw_panel_background(GameLib& app);

/// Puts the cursor on a button. Call before the panel is shown.
void set_panel_cursor(GameLib& app, int button);

/// Draws a panel for one frame. Returns the button that was chosen, or -1. Going back chooses the
/// last button.
int run_panel(GameLib& app, const Panel& panel);

}  // namespace seirinki
