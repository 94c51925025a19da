#pragma once

#include <vector>

#include "ui/framework/config.h"

namespace seirinki {
struct GameLib;
}

/// Pages of menus. A page is a screen together with the screens beside it, such as its tabs and the
/// party's panels. They are opened together, and closed together when the player leaves the page.
namespace seirinki::XdGUI {

/// What happens to the screens below a new page.
enum class LowerScreens {
    hidden,   ///< they are hidden until the page is closed
    visible,  ///< they stay visible, but take no input
};

/// The layers below a page, one bit per layer. `lower_layers`: all layers that hold a screen.
/// `hidden_layers`: layers that the page has put to sleep. `locked_layers`: layers whose input the
/// page has locked.
struct OpenPage {
    unsigned lower_layers = 0, hidden_layers = 0, locked_layers = 0;
};

namespace Bridge {

/// Opens a page together with the screens `side_screens`. If `page` has no layer, it is placed
/// above all open screens. The last frame stays visible while the page is created.
void open_page(GameLib& app, ScreenRequest page, std::vector<ScreenRequest> side_screens = {},
               LowerScreens lower_screens = LowerScreens::hidden);
/// Closes the top page and shows the screens below it again, which update themselves in
/// `WakeupEnd`. Returns false if no page is open.
bool leave_page(GameLib& app);

/// Replaces the top page with another page.
void change_page(GameLib& app, ScreenRequest page);

/// Closes all pages and replaces the screen below them.
void change_all_pages(GameLib& app, ScreenRequest screen);

/// Handles a press of the back key. It calls `ControllerBase::Back` on the screens from the top
/// layer down, until one of them handles the press. If none does and the player uses keys, the
/// focus moves from a list to its tabs. Otherwise, the top page is closed or, if no page is open,
/// the menu. Battles handle the key themselves.
void go_back(GameLib& app);

}  // namespace Bridge
}  // namespace seirinki::XdGUI
