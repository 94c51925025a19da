#pragma once

namespace seirinki {
struct GameLib;

/// When the story has ended: the game as it stands now is what its clear data will be made of.
/// `count` tells how often it has ended.
void keep_clear_data(GameLib& app, int count);
/// After the ending: the game as it was, now in the place where the next round begins.
void clear_save_make(GameLib& app);

}  // namespace seirinki
