#pragma once

namespace seirinki {
struct GameLib;

/// Opens the feature that an event has requested (`feature_kind`), such as a battle, a shop, the
/// arena or the review page, and runs it until it ends. Call once per field frame. Returns false if
/// only the messages have to be drawn over the map.
bool msg_game_ctrl(GameLib& app);

/// Whether the party is in the thaw room. As after a shop, only a goodbye is left in its event.
bool in_thaw_room(const GameLib& app);

}  // namespace seirinki
