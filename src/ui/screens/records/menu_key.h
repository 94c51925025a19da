#pragma once

namespace seirinki {
struct GameLib;
}

// The key "メニューへ" of screens that may lie over the field; it is hidden where the menu lies
// below.

namespace seirinki::XdGUI {

bool lies_over_field(const GameLib& app);
/// Puts the menu in the place of all that lies over the field.
void change_to_menu(GameLib& app);

}  // namespace seirinki::XdGUI
