#pragma once

namespace seirinki {
struct GameLib;

/// Opens what an event has asked for (`feature_kind`): a battle, a shop, the arena, the review
/// page … and runs it until it has told that it is over. Once a field frame; false when nothing but
/// the messages is to be drawn over the map.
bool msg_game_ctrl(GameLib& app);

/// Only a goodbye follows, as behind a shop.
bool in_thaw_room(const GameLib& app);

}  // namespace seirinki
