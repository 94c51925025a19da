#pragma once

namespace seirinki {
struct GameLib;

/// Files what a battler and its neighbours gain when its turn begins: regeneration, and what
/// equipment gives in each turn. Returns whether there is anything to show.
bool file_turn_gifts(GameLib& app, int idx);

}  // namespace seirinki
