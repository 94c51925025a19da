#pragma once

namespace seirinki {
struct GameLib;

/// Opens the feature that an event has requested (`requested_feature`), such as a battle, a shop,
/// the arena or the review page, and runs it until it ends. Call once per field frame. Returns
/// false if only the messages have to be drawn over the map.
bool msg_game_ctrl(GameLib& app);

/// Whether the party is in the thaw room, where the player collects items from melting ice. If the
/// player quits the game there, the event that has opened the room is ended so that the game can be
/// saved. Nothing is lost, because only a goodbye would follow, as in a shop.
bool in_thaw_room(const GameLib& app);

}  // namespace seirinki
