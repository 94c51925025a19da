#pragma once

namespace seirinki {
struct GameLib;

/// Stores a copy of the game at the end of the story, from which `clear_save_make` creates the save
/// for the next playthrough. `count` is the number of times the player has finished the story.
void keep_clear_data(GameLib& app, int count);
/// Restores the copy stored by `keep_clear_data` and moves the party to the starting point of the
/// next playthrough. Called after the ending.
void clear_save_make(GameLib& app);

}  // namespace seirinki
