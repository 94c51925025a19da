#pragma once

namespace seirinki {
struct GameLib;

// The load menu, the options and the help, which the title opens over its background. When they
// close, the title returns with the cursor on the same choice.

int open_title_menu(GameLib& app);
int run_title_menu(GameLib& app);
/// Shows the settings for a new game, then starts the game.
int run_new_game_settings(GameLib& app);

}  // namespace seirinki
