#pragma once

namespace seirinki {
struct GameLib;

// Phases of the title, which every way out of the game leads back to.

int title_entry(GameLib& app);
int title_set_up(GameLib& app);  ///< resets the whole state of play and loads the pictures
int title_again(GameLib& app);   ///< looks for saved games and places the cursor
int title(GameLib& app);

}  // namespace seirinki
