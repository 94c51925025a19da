#pragma once

namespace seirinki {
struct GameLib;

/// Queues everything that a battler and its neighbours gain at the start of its turn: regeneration
/// and bonuses from equipment. Returns whether there is anything to show.
bool queue_turn_gains(GameLib& app, int idx);

}  // namespace seirinki
