/*
 * Collects the classes of the screens and registers them with the game.
 */
#include "ui/screens/screens.h"

#include "ui/screens/screen.h"

namespace seirinki {

std::vector<XdGUI::ScreenClasses>& XdGUI::ScreenClasses::all() {
    // Created at the first call, because `Screen` objects in other files use it during static
    // initialization.
    static std::vector<ScreenClasses> all;
    return all;
}

void add_game_screens(GameLib& app) {
    for (const auto& [name, make] : XdGUI::ScreenClasses::all()) XdGUI::add_screen(app, name, make);
}

}  // namespace seirinki
