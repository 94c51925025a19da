#pragma once

#include <vector>

#include "ui/framework/config.h"

namespace seirinki {
struct GameLib;
}

/// Pages of menus: a screen with those that stand beside it, such as its tabs and the party's
/// panels. They open together, and the way back ends them together.
namespace seirinki::XdGUI {

/// What becomes of the screens that are open already.
enum class Below {
    sleeps,  ///< they are hidden until the page is left
    shows,   ///< they stay in sight, and take no input
};

/// What one page has covered, as bits of layers.
struct OpenPage {
    unsigned ran = 0, slept = 0, locked = 0;
};

namespace Bridge {

/// Opens a page, without a layer above all that is open. The last picture stands still while it is
/// built.
void open_page(GameLib& app, Opening page, std::vector<Opening> with = {},
               Below below = Below::sleeps);
/// Ends the page on top and wakes what it has covered, which shows in `WakeupEnd` what is new.
/// False when no page is open.
bool leave_page(GameLib& app);

/// Puts another page in the place of the one on top.
void change_page(GameLib& app, Opening page);

/// Ends all pages and puts another screen in the place of the one over which they lay.
void change_all_pages(GameLib& app, Opening screen);

/// A press of the back key. Screens are asked from the top layer down whether they take it
/// (`ControllerBase::Back`); if none does, it leads from a list to its tabs when keys are in use,
/// then out of the page, and from the last one out of the menu. Battles have their own way back.
void go_back(GameLib& app);

}  // namespace Bridge
}  // namespace seirinki::XdGUI
