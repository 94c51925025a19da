#pragma once

namespace seirinki {
struct GameLib;

/// Whether the bag has no room for another weapon or armour, or one already waits for room
/// (`party/waiting_gear.h`).
bool bag_is_full(const GameLib& app);

/// Opens the engine's item menu, in which the player looks at what the party has, puts things on
/// and throws them away. It begins with the kind of gear for which there is no room.
void menu_item_init(GameLib& app);

}  // namespace seirinki
