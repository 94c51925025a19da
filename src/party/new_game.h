#pragma once

namespace seirinki {
struct GameLib;

/// Begins a new game: one character, 1,000 gold and a few things to start with. Data that all save
/// slots share stays as it is.
void game_data_init(GameLib& app);

}  // namespace seirinki
