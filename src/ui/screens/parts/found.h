#pragma once

#include <string>

#include "party/lists.h"

namespace seirinki::XdGUI {

// Names and counts of the items just received from a battle, a quest, missions or a pastime.

/// Returns the items just received. Items with the same text are one entry.
HaveItems found_entries(const GameLib& app);
/// Returns the name of an item, for weapons and armour with the level. If there was no room for the
/// item in the bag, the text says so.
std::string found_name(const GameLib& app, const HaveItem& item);
/// Returns the count of an item, such as "×3"; empty when the name already has it, as in
/// "星晶石１個".
std::string found_count(const HaveItem& item);

}  // namespace seirinki::XdGUI
