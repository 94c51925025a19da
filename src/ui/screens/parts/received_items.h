#pragma once

#include <string>

#include "party/inventory_lists.h"

namespace seirinki::XdGUI {

// Names and counts of the items just received from a battle, a quest, missions or a pastime.

/// Returns the items just received. Items with the same text are merged into one entry.
HaveItems received_items(const GameLib& app);
/// Returns the name of an item, with the level for weapons and armour. If the bag had no room for
/// the item, the text says so.
std::string received_name(const GameLib& app, const HaveItem& item);
/// Returns the count of an item, such as "×3"; empty if the name already contains it, as in
/// "星晶石１個", or if the bag had no room for the item.
std::string received_count_text(const HaveItem& item);

}  // namespace seirinki::XdGUI
