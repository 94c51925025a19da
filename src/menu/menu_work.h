#pragma once

#include <string>
#include <vector>

#include "menu/menu_list.h"
#include "menu/menu_stack.h"

namespace seirinki {

/// What is written over a menu until the player has read it; nothing while there are no lines.
struct DialogData {
    std::vector<std::string> str_tbl;
};

/// What the engine's own menus keep while they are open.
struct MenuWork {
    std::vector<Menu> open;
    MenuList list;
    DialogData dialog;
};

MenuWork& menu_work(GameLib& app);

}  // namespace seirinki
