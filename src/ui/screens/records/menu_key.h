#pragma once

namespace seirinki {
struct GameLib;
}

// The button "メニューへ" of screens that may lie over the field. It is hidden where the main menu
// lies below.

namespace seirinki::XdGUI {

bool lies_over_field(const GameLib& app);
/// Replaces all screens over the field by the main menu.
void change_to_menu(GameLib& app);

}  // namespace seirinki::XdGUI
