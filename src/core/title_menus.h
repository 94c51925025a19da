#pragma once

namespace seirinki {
struct GameLib;

// Saved games, options and help, as the title opens them over its picture. When they close, the
// title comes back with its cursor on the same choice.

int open_title_menu(GameLib& app);
int title_menu(GameLib& app);
/// Asks for the settings of a new game, then begins it.
int start_settings(GameLib& app);

}  // namespace seirinki
