#pragma once

namespace seirinki {
struct GameLib;

/// Starts a new game with one character, 1,000 gold and a few items. Data that all save slots share
/// is kept.
void game_data_init(GameLib& app);

}  // namespace seirinki
