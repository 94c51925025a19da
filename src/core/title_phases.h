#pragma once

namespace seirinki {
struct GameLib;

// Phases of the title. Every exit from the game leads to the title.

int enter_title(GameLib& app);
int init_title(GameLib& app);        ///< resets the state of the game and loads the images
int reset_title_menu(GameLib& app);  ///< looks for saves and places the cursor
int run_title(GameLib& app);

}  // namespace seirinki
