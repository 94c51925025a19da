#pragma once

#include <vector>

#include "ui/framework/config.h"

namespace seirinki {
struct GameLib;
}

/// Pages of menus. A page is a screen together with the screens beside it, such as its tabs and the
/// party's panels. They open together, and leaving the page ends them together.
namespace seirinki::XdGUI {

/// What happens to the screens below a new page.
enum class Below {
    sleeps,  ///< they are hidden until the page is left
    shows,   ///< they stay in sight, and take no input
};

/// The layers below one page, one bit for each: those that held a screen, those that the page has
/// put to sleep, and those whose input it has locked.
struct OpenPage {
    unsigned ran = 0, slept = 0, locked = 0;
};

namespace Bridge {

/// Opens a page together with the screens `with`. If `page` has no layer, it lies above all that is
/// open. The last picture stays on the screen while the page is built.
void open_page(GameLib& app, Opening page, std::vector<Opening> with = {},
               Below below = Below::sleeps);
/// Ends the page on top and shows the screens below it again, which update themselves in
/// `WakeupEnd`. Returns false if no page is open.
bool leave_page(GameLib& app);

/// Replaces the page on top with another one.
void change_page(GameLib& app, Opening page);

/// Ends all pages and replaces the screen that lay below them.
void change_all_pages(GameLib& app, Opening screen);

/// Handles a press of the back key. Screens are asked from the top layer down whether they use it
/// (`ControllerBase::Back`). If none does and keys are in use, it moves the focus from a list to
/// its tabs. Otherwise it leaves the page on top or, if no page is open, the menu. Battles handle
/// the key themselves.
void go_back(GameLib& app);

}  // namespace Bridge
}  // namespace seirinki::XdGUI
