#pragma once

namespace seirinki {
struct GameLib;

/// Begins a new game: one character, 1,000 gold and a few things to start with. What all save slots
/// share stays.
void game_data_init(GameLib& app);

}  // namespace seirinki
