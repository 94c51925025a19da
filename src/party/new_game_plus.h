#pragma once

namespace seirinki {
struct GameLib;

/// Stores a copy of the game at the end of the story, from which `clear_save_make` creates the save
/// in which the game continues after the ending. `count` is stored in it as `saved::clear_count`.
void store_clear_data(GameLib& app, int count);
/// Restores the copy stored by `store_clear_data` and moves the party to the place where the game
/// continues after the ending. The story doesn't start again: the party keeps all its progress.
void clear_save_make(GameLib& app);

}  // namespace seirinki
