#pragma once

namespace seirinki {
struct GameLib;

/// Keeps the game as it stands at the end of the story; `clear_save_make` makes the clear data from
/// it. `count` tells how often the story has ended.
void keep_clear_data(GameLib& app, int count);
/// Called after the ending: restores the game that `keep_clear_data` kept, and puts the party in
/// the place where the next round begins.
void clear_save_make(GameLib& app);

}  // namespace seirinki
