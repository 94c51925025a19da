#pragma once

namespace seirinki {
struct GameLib;

/// Whether the bag has no room for another weapon or for more armour, or a piece is already waiting
/// for room (`party/waiting_gear.h`).
bool is_bag_full(const GameLib& app);

/// Opens the engine's item menu, in which the player can look at the party's items, equip them and
/// throw them away. It starts with the kind of gear for which there is no room.
void menu_item_init(GameLib& app);

}  // namespace seirinki
