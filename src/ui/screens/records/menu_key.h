#pragma once

namespace seirinki {
struct GameLib;
}

// The button "メニューへ" of screens that can be opened over the field. It is hidden if the main
// menu is below the screen.

namespace seirinki::XdGUI {

bool is_over_field(const GameLib& app);
/// Replaces all screens over the field with the main menu.
void change_to_menu(GameLib& app);

}  // namespace seirinki::XdGUI
