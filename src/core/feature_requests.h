#pragma once

namespace seirinki {
struct GameLib;

/// Opens what an event has asked for (`feature_kind`): a battle, a shop, the arena, the review
/// page … and runs it until it has ended. Called once a field frame. Returns false when only the
/// messages are to be drawn over the map.
bool msg_game_ctrl(GameLib& app);

/// Whether the party is in the thaw room. As after a shop, its event has only a goodbye left.
bool in_thaw_room(const GameLib& app);

}  // namespace seirinki
