#pragma once

namespace seirinki {
struct GameLib;

// Phases of the title. Every exit from the game leads to the title.

int title_entry(GameLib& app);
int title_set_up(GameLib& app);  ///< resets the state of the game and loads the images
int title_again(GameLib& app);   ///< looks for saves and places the cursor
int title(GameLib& app);

}  // namespace seirinki
