#pragma once

namespace seirinki {
struct GameLib;

/// A menu that the engine draws itself, without the screen framework.
struct Menu {
    using Step = void (*)(GameLib& app);
    Step control;  ///< hears the player
    Step draw;
    Step go_back;  ///< leaves the menu, or one of its own steps
};

/// Opens a menu over those that are open; ten find room.
void add_menu(GameLib& app, const Menu& menu);
/// Closes the one on top. Keys reach the game again in the next frame.
void kill_menu(GameLib& app);
/// Closes all.
void menu_work_init(GameLib& app);

/// Runs a step of the menu on top, if one is open: `menu_exec(app, &Menu::draw)`.
void menu_exec(GameLib& app, Menu::Step Menu::*step);

}  // namespace seirinki
