#pragma once

namespace seirinki {
struct GameLib;

/// The engine's item menu: what the party has, to look at, to put on and to throw away. It begins
/// with the weapons or armour among which something waits for room (`party/waiting_gear.h`).
void menu_item_init(GameLib& app);

}  // namespace seirinki
