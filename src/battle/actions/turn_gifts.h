#pragma once

namespace seirinki {
struct GameLib;

/// Files what a battler and its friends gain when its turn begins: regeneration, and what equipment
/// gives in each turn. Whether there is anything to show.
bool file_turn_gifts(GameLib& app, int idx);

}  // namespace seirinki
