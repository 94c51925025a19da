#pragma once

namespace seirinki {
struct GameLib;

/// Whether one more weapon or armour would find no room, or already waits for it
/// (`party/waiting_gear.h`).
bool bag_is_full(const GameLib& app);

/// The engine's item menu: what the party has, to look at, to put on and to throw away. It begins
/// where there is no room.
void menu_item_init(GameLib& app);

}  // namespace seirinki
